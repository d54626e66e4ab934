import { isAccessRefused } from '../../../core/api/http';
import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import type { SettingField } from '../../../core/model/deviceKinds';
import { readSettingsFeedback, registrationSettingsSpec } from '../../../core/model/settings';
import type { Registration, ResourceId } from '../../../core/model/types';
import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import type { DeviceLine } from '../../../devices/commands/createDeviceLine';
import {
  isUncertain,
  isVoid,
  type LineAnswer,
  type LineProblem,
} from '../../../devices/commands/lineAnswer';
import { deviceMenuOnline, deviceMenuPermission } from '../../../devices/menu/deviceMenuPermission';
import { buildSettingsChange, type LinkBit, reportedSettings } from './settingsChange';

/** Milliseconds for a fresh reading, and again for the device's report of a change. */
export const SETTINGS_TIMEOUT = 15_000;

export type SettingsResult = 'confirmed' | 'unchanged' | 'incomplete' | 'failed' | LineProblem;

export interface DeviceSettingsState {
  /** After an error only another reading admits changes. */
  status: 'loading' | 'ready' | 'error' | 'permission';
  pending: { field: SettingField; phase: 'checking' | 'waiting' } | null;
  /** How the last change ended; null also where the screen says it already. */
  result: SettingsResult | null;
}

type Outcome = Partial<Pick<DeviceSettingsState, 'status'>> & Pick<DeviceSettingsState, 'result'>;

const LOADING: DeviceSettingsState = { status: 'loading', pending: null, result: null };

/**
 * Changes the settings of a device, one at a time: reads it afresh, sends, and waits for the device's
 * own report. The settings themselves are in the live home.
 */
export function createDeviceSettings(
  line: DeviceLine,
  /** Its reply reaches the live home by itself. */
  requestDetail: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>,
) {
  const { pk } = line;
  const store = createStore(LOADING);
  let current: AbortController | null = null;
  /** What the device must report for the change under way to hold. */
  let awaited: { field: SettingField; value: number } | null = null;
  /** How that change ended, where a report told it before the line did. */
  let ending: Outcome | null = null;

  const publish = (fields: Partial<DeviceSettingsState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  function begin(): AbortController {
    current?.abort();
    current = new AbortController();
    awaited = null;
    ending = null;
    return current;
  }

  async function read({ signal }: AbortController): Promise<DeviceSettingsState['status']> {
    const limit = new AbortController();
    const end = () => limit.abort();
    const timer = setTimeout(end, SETTINGS_TIMEOUT);
    signal.addEventListener('abort', end, { once: true });
    const isRead = await line.confirmed(limit.signal);
    const reply = isRead ? await requestDetail(pk, { signal: limit.signal }) : null;
    clearTimeout(timer);
    if (!reply?.ok) return reply && isAccessRefused(reply) ? 'permission' : 'error';
    const registration = line.device();
    const isValid =
      !limit.signal.aborted &&
      registration &&
      readSettingsFeedback(registration, registration.device.settings).ok;
    return isValid ? 'ready' : 'error';
  }

  const mayChange = (registration: Registration | null): registration is Registration =>
    registration !== null && deviceMenuPermission(registration, line.rights(), 'settings').ok;

  async function attempt(
    operation: AbortController,
    field: SettingField,
    wanted: number | boolean,
    bit?: LinkBit,
  ): Promise<Outcome> {
    const { signal } = operation;
    const refusal = await line.awaitRight('canEdit', signal);
    if (refusal) return outcomeOf(refusal);
    const status = await read(operation);
    if (status !== 'ready') return { status, result: 'failed' };
    const registration = line.device();
    if (!mayChange(registration)) return { result: 'failed' };
    const change = buildSettingsChange(registration, field, wanted, bit);
    if (!change.ok) return { result: change.reason === 'incomplete' ? 'incomplete' : 'failed' };
    if (change.unchanged) return { result: 'unchanged' };
    const { settings, value } = change;
    publish({ pending: { field, phase: 'waiting' } });
    const answer = await line.command(
      () => {
        // Called when the command leaves: no report from before is an answer to it.
        awaited = { field, value };
        return { command: 'settings_update', pk, settings };
      },
      { signal, patience: SETTINGS_TIMEOUT, right: 'canEdit' },
    );
    return ending ?? outcomeOf(answer);
  }

  function end(outcome: Outcome): void {
    if (!awaited) return;
    ending = outcome;
    current?.abort();
  }

  function takeNews(registration: Registration): void {
    if (awaited && isReported(registration, awaited)) end({ result: 'confirmed' });
    else if (!deviceMenuOnline(registration)) end({ result: 'failed' });
  }

  async function refresh(): Promise<void> {
    if (store.getSnapshot().pending) return;
    const operation = begin();
    publish({ status: 'loading', result: null });
    const status = await read(operation);
    if (current !== operation) return;
    current = null;
    publish({ status });
  }

  /** Nobody looks any more: what was sent may still apply, and is read when somebody comes back. */
  function stop(): void {
    current?.abort();
    current = null;
    store.publish(LOADING);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    refresh,

    /** True once the device has the value. */
    async change(
      this: void,
      field: SettingField,
      wanted: number | boolean,
      bit?: LinkBit,
    ): Promise<boolean> {
      if (current || store.getSnapshot().status !== 'ready' || !line.isReady('canEdit'))
        return false;
      const operation = begin();
      publish({ pending: { field, phase: 'checking' }, result: null });
      const outcome = await attempt(operation, field, wanted, bit);
      if (current !== operation) return false;
      current = null;
      publish({ ...outcome, pending: null });
      return outcome.result === 'confirmed' || outcome.result === 'unchanged';
    },

    /** Runs while somebody looks at the settings. Returns the function that ends it. */
    start(): Unsubscribe {
      const unfollow = line.follow({
        onNews: takeNews,
        onReplaced: stop,
        onRights: ({ canEdit }) => canEdit || publish({ result: null }),
        onConnection: (isOpen) => isOpen || end(outcomeOf('line_dead')),
        onLeave: stop,
        catchUp: () => void refresh(),
      });
      return () => {
        unfollow();
        stop();
      };
    },
  };
}

export type DeviceSettingsController = ReturnType<typeof createDeviceSettings>;

function isReported(
  registration: Registration,
  { field, value }: { field: SettingField; value: number },
): boolean {
  const { partial, required } = registrationSettingsSpec(registration);
  const settings = reportedSettings(registration);
  const isWhole = !partial || required.every((each) => each in settings);
  return isWhole && settings[field] === value;
}

function outcomeOf(answer: LineAnswer): Outcome {
  if (answer === 'sent' || isVoid(answer)) return { result: null };
  // Nobody knows what the device has now: another reading has to tell.
  const isUnknown = isUncertain(answer) || answer === 'not_connected';
  return isUnknown ? { status: 'error', result: answer } : { result: answer };
}
