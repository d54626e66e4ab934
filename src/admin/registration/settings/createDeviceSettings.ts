import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import type { LiveHome } from '../../../core/family/liveHome';
import type { SettingField } from '../../../core/model/deviceKinds';
import { readSettingsFeedback, registrationSettingsSpec } from '../../../core/model/settings';
import type { ResourceId } from '../../../core/model/types';
import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import type { OutgoingMessage } from '../../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../../core/socket/sending';
import type { FirmwarePolicy } from '../../../devices/firmware/policy/createFirmwarePolicy';
import { deviceMenuPermission } from '../../../devices/menu/deviceMenuPermission';
import { buildSettingsChange, type LinkBit, reportedSettings } from './settingsChange';

/** Milliseconds for a fresh reading, and again for the device's report of a change. */
export const SETTINGS_TIMEOUT = 15_000;

export type SettingsResult = 'confirmed' | 'unchanged' | 'timeout' | 'incomplete' | 'failed';

export interface DeviceSettingsState {
  /** After an error only another reading admits changes. */
  status: 'loading' | 'ready' | 'error' | 'permission';
  pending: { field: SettingField; phase: 'checking' | 'waiting' } | null;
  /** How the last change ended; null also where the firmware notice says it. */
  result: SettingsResult | null;
}

interface Ports {
  pk: ResourceId;
  home: Pick<LiveHome, 'confirmed' | 'device' | 'access' | 'follow'>;
  /** Its reply reaches the live home by itself. */
  requestDetail: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;
  send: (message: OutgoingMessage, options: SendOptions) => Promise<UserWebSocketSendResult>;
  connection: { isOpen: () => boolean; subscribe: (listener: () => void) => Unsubscribe };
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
}

type Outcome = Partial<Pick<DeviceSettingsState, 'status'>> & Pick<DeviceSettingsState, 'result'>;
const LOST: Outcome = { status: 'error', result: 'failed' };

const LOADING: DeviceSettingsState = { status: 'loading', pending: null, result: null };

/**
 * Changes the settings of a device, one at a time: reads it afresh, sends, and waits for the device's
 * own report. The settings themselves are in the live home.
 */
export function createDeviceSettings(ports: Ports) {
  const { pk, home, requestDetail, send, connection, firmware } = ports;
  const store = createStore(LOADING);
  let current: AbortController | null = null;

  const publish = (fields: Partial<DeviceSettingsState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  function begin(): AbortController {
    current?.abort();
    current = new AbortController();
    return current;
  }

  async function read({ signal }: AbortController): Promise<DeviceSettingsState['status']> {
    const limit = new AbortController();
    const end = () => limit.abort();
    const timer = setTimeout(end, SETTINGS_TIMEOUT);
    signal.addEventListener('abort', end, { once: true });
    const isRead = await home.confirmed(limit.signal);
    const reply = isRead ? await requestDetail(pk, { signal: limit.signal }) : null;
    clearTimeout(timer);
    if (!reply?.ok) return reply?.status === 403 ? 'permission' : 'error';
    const registration = home.device(pk);
    const isValid =
      !limit.signal.aborted &&
      registration &&
      readSettingsFeedback(registration, registration.device.settings).ok;
    return isValid ? 'ready' : 'error';
  }

  /** Why nothing may be sent now; null where the firmware notice says it. */
  function refusal(): Outcome | null {
    if (firmware.isBlocked(pk)) return { result: null };
    if (!connection.isOpen()) return LOST;
    const registration = home.device(pk);
    const isAllowed =
      registration && deviceMenuPermission(registration, home.access(pk), 'settings').ok;
    return isAllowed ? null : { result: 'failed' };
  }

  function isReported(field: SettingField, value: number): boolean {
    const registration = home.device(pk);
    if (!registration) return false;
    const { partial, required } = registrationSettingsSpec(registration);
    const settings = reportedSettings(registration);
    const isWhole = !partial || required.every((each) => each in settings);
    return isWhole && settings[field] === value;
  }

  /** Ends with the device's report, or with whatever makes one unlikely. */
  function reportOf(
    field: SettingField,
    value: number,
    signal: AbortSignal,
    sent: Promise<UserWebSocketSendResult>,
  ): Promise<Outcome> {
    return new Promise((resolve) => {
      const stops: Unsubscribe[] = [];
      const end = (outcome: Outcome) => {
        clearTimeout(timer);
        stops.forEach((stop) => stop());
        resolve(outcome);
      };
      const timer = setTimeout(() => end({ status: 'error', result: 'timeout' }), SETTINGS_TIMEOUT);
      const check = () => {
        const reason = refusal();
        if (isReported(field, value)) end({ result: 'confirmed' });
        else if (reason) end(reason);
      };
      const lose = () => end(LOST);
      signal.addEventListener('abort', lose, { once: true });
      stops.push(
        home.follow(pk, check),
        connection.subscribe(check),
        firmware.subscribe(pk, check),
        () => signal.removeEventListener('abort', lose),
      );
      sent.then(({ type }) => type === 'WS' || lose(), lose);
    });
  }

  async function attempt(
    operation: AbortController,
    field: SettingField,
    wanted: number | boolean,
    bit?: LinkBit,
  ): Promise<Outcome> {
    const status = await read(operation);
    if (status !== 'ready') return { status, result: 'failed' };
    const reason = refusal();
    const registration = home.device(pk);
    if (reason || !registration) return reason ?? LOST;
    const change = buildSettingsChange(registration, field, wanted, bit);
    if (!change.ok) return { result: change.reason === 'incomplete' ? 'incomplete' : 'failed' };
    if (change.unchanged) return { result: 'unchanged' };
    publish({ pending: { field, phase: 'waiting' } });
    const { signal } = operation;
    const { settings, value } = change;
    return reportOf(
      field,
      value,
      signal,
      send({ command: 'settings_update', pk, settings }, { signal }),
    );
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    async refresh(): Promise<void> {
      if (store.getSnapshot().pending) return;
      const operation = begin();
      publish({ status: 'loading', result: null });
      const status = await read(operation);
      if (current !== operation) return;
      current = null;
      publish({ status });
    },

    /** True once the device has the value. */
    change: async (
      field: SettingField,
      wanted: number | boolean,
      bit?: LinkBit,
    ): Promise<boolean> => {
      if (current || store.getSnapshot().status !== 'ready' || refusal()) return false;
      const operation = begin();
      publish({ pending: { field, phase: 'checking' }, result: null });
      const outcome = await attempt(operation, field, wanted, bit);
      if (current !== operation) return false;
      current = null;
      publish({ ...outcome, pending: null });
      return outcome.result === 'confirmed' || outcome.result === 'unchanged';
    },

    /** Nobody looks any more: what was sent may still apply, and is read when somebody comes back. */
    stop: (): void => {
      current?.abort();
      current = null;
      store.publish(LOADING);
    },
  };
}

export type DeviceSettingsController = ReturnType<typeof createDeviceSettings>;
