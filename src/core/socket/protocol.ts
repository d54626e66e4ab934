import type { RegistrationReport } from '../model/merge';
import { parsePreciseJson } from '../model/preciseJson';
import { idText, isPlainRecord } from '../model/records';
import type { OutgoingMessage, PlainRecord, ResourceId } from '../model/types';

export const USER_WS_STATES = Object.freeze({
  /** Not wanted: before connecting and after disconnecting. */
  IDLE: 'idle',
  CONNECTING: 'connecting',
  CONNECTED: 'connected',
  /** Lost or being renewed; it tries again by itself. */
  RECONNECTING: 'reconnecting',
  /** Wanted, but the network is down. */
  OFFLINE: 'offline',
  /** Wanted, but the app is not in the foreground. */
  PAUSED: 'paused',
  UNAUTHORIZED: 'unauthorized',
  FAILED: 'failed',
} as const);
export type UserWebSocketState = (typeof USER_WS_STATES)[keyof typeof USER_WS_STATES];

/** What listeners receive, by command. */
export interface IncomingPayloads {
  new_state: { command: 'new_state'; registration: RegistrationReport & { pk: ResourceId } };
  /** The scene's state alone; 2 means that it does not run by itself. */
  update_scene: unknown;
  /** `state` is the progress as text; "FINISH" ends the update. */
  firmware_update: { command: 'firmware_update'; pk: ResourceId; state?: string };
  settings_update: { command: 'settings_update'; pk: ResourceId; settings?: unknown };
  error: { command: 'error'; code: string };
}
export type IncomingCommand = keyof IncomingPayloads;

type Routed = {
  [Command in IncomingCommand]: {
    ok: true;
    command: Command;
    entityId: ResourceId;
    payload: IncomingPayloads[Command];
  };
}[IncomingCommand];

export type UserWebSocketMessage =
  | Routed
  | { ok: true; command: 'notification' | 'refresh'; payload: PlainRecord }
  | {
      ok: false;
      reason: 'invalid-json' | 'invalid-message' | 'unknown-command' | 'missing-entity';
    };

/** Codes with which the service ends a socket because it rejects the user. */
export function isUnauthorizedCloseCode(code: unknown): boolean {
  return [4001, 4003, 4401, 4403].includes(Number(code));
}

type Report = IncomingPayloads['new_state']['registration'];

/** Reads one frame. What a listener receives has the form that its type promises. */
export function parseUserWebSocketMessage(frame: unknown): UserWebSocketMessage {
  let message: unknown;
  try {
    message = parsePreciseJson(frame);
  } catch {
    return { ok: false, reason: 'invalid-json' };
  }
  if (!isPlainRecord(message) || typeof message['command'] !== 'string') {
    return { ok: false, reason: 'invalid-message' };
  }
  return readCommand(message, message['command']);
}

function readCommand(message: PlainRecord, command: string): UserWebSocketMessage {
  switch (command) {
    case 'notification':
    case 'refresh':
      return { ok: true, command, payload: message };
    case 'error':
      return readError(message);
    case 'new_state':
      return readReport(message);
    case 'update_scene':
    case 'firmware_update':
    case 'settings_update':
      return readOfEntity(message, command);
    default:
      return { ok: false, reason: 'unknown-command' };
  }
}

function readError(message: PlainRecord): UserWebSocketMessage {
  const { code } = message;
  if (typeof code !== 'string') return { ok: false, reason: 'unknown-command' };
  const payload = { ...message, command: 'error' as const, code };
  return { ok: true, command: 'error', entityId: '*', payload };
}

function readOfEntity(
  message: PlainRecord,
  command: 'update_scene' | 'firmware_update' | 'settings_update',
): UserWebSocketMessage {
  const pk = message['pk'];
  if (!isEntity(pk)) return { ok: false, reason: 'missing-entity' };
  switch (command) {
    case 'update_scene':
      return { ok: true, command, entityId: pk, payload: message['state'] };
    case 'firmware_update': {
      const state = idText(message['state']) ?? undefined;
      return { ok: true, command, entityId: pk, payload: { ...message, command, pk, state } };
    }
    case 'settings_update':
      return { ok: true, command, entityId: pk, payload: { ...message, command, pk } };
  }
}

function readReport(message: PlainRecord): UserWebSocketMessage {
  const registration = message['registration'];
  if (!isPlainRecord(registration) || !isEntity(registration['pk'])) {
    return { ok: false, reason: 'missing-entity' };
  }
  if (!isReport(registration)) return { ok: false, reason: 'invalid-message' };
  const payload = { ...message, command: 'new_state' as const, registration };
  return { ok: true, command: 'new_state', entityId: registration.pk, payload };
}

function isEntity(pk: unknown): pk is ResourceId {
  return idText(pk) !== null;
}

function isReport(registration: PlainRecord): registration is PlainRecord & Report {
  const device = registration['device'] ?? {};
  return isPlainRecord(device) && typeof (device['channels'] ?? []) === 'object';
}

/** Commands that write to a device carry a plain record; older callers put `value` beside it. */
export function normalizeUpdateStateMessage(message: OutgoingMessage): OutgoingMessage {
  if (message.command !== 'update_state') return message;
  const result = { ...message, data: isPlainRecord(message.data) ? { ...message.data } : {} };
  if ('value' in result) delete result.value;
  return result;
}
