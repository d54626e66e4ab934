import { firmwareGate, type FirmwareRefusal } from '../firmwareGate';
import { isMockRegistrationPk } from '../flags';
import type { OutgoingMessage } from '../model/types';
import { panelRuntime } from '../panel/panelRuntime';
import type { PanelRefusal } from '../panel/policy';
import type { PanelOwner } from '../panel/types';
import { normalizeUpdateStateMessage } from './protocol';

export interface SendOptions {
  signal?: AbortSignal;
  /** On a wall panel: who asked, and under which policy. */
  panelOwner?: PanelOwner;
}

export type UserWebSocketSendResult =
  /** Sent. Whether the device acts shows in its next report alone. */
  | { type: 'WS'; ok: true }
  /** A demo device: there is nothing to send. */
  | { type: 'Mock'; ok: true }
  | { type: 'Cancelled'; ok: false; cancelled: true; reason: 'aborted' }
  | {
      type: 'Unavailable';
      ok: false;
      reason: 'invalid-message' | 'not-connected' | 'send-failed';
      /** The message may have left all the same. */
      uncertain?: true;
    }
  | PanelRefusal
  | FirmwareRefusal;

/** The connection as a sender sees it. */
export interface Line {
  isOpen: () => boolean;
  write: (text: string) => void;
  /** The last write failed. */
  onBroken: () => void;
}

/** Sends now or never: a command that comes later would surprise whoever is in the room. */
export function sendMessage(
  message: OutgoingMessage,
  { signal = new AbortController().signal, panelOwner }: SendOptions,
  line: Line,
): UserWebSocketSendResult {
  const panel = panelRuntime.getSnapshot();
  // A panel's rules refuse then too, but neither the device nor the right to use it is at fault.
  if (panel.enabled && panel.network === false) {
    return { type: 'Unavailable', ok: false, reason: 'not-connected' };
  }
  const firmware = panel.enabled ? null : firmwareGate();
  const refusal = panelRuntime.sendCheck(message, panelOwner) ?? firmware?.check(message);
  if (refusal) return refusal;
  if (signal.aborted) return { type: 'Cancelled', ok: false, cancelled: true, reason: 'aborted' };
  const normal = normalizeUpdateStateMessage(message);
  const text = encode(normal);
  if (text === null) return { type: 'Unavailable', ok: false, reason: 'invalid-message' };
  if (isMockRegistrationPk(message.pk)) return { type: 'Mock', ok: true };
  if (!line.isOpen()) return { type: 'Unavailable', ok: false, reason: 'not-connected' };
  const attempt = firmware?.track(normal, signal) ?? null;
  try {
    line.write(text);
    return { type: 'WS', ok: true };
  } catch {
    firmware?.forgetAttempt(attempt);
    line.onBroken();
    return message.command === 'firmware_update'
      ? { type: 'Unavailable', ok: false, reason: 'send-failed', uncertain: true }
      : { type: 'Unavailable', ok: false, reason: 'not-connected' };
  }
}

function encode(message: OutgoingMessage): string | null {
  try {
    return JSON.stringify(message);
  } catch {
    return null;
  }
}
