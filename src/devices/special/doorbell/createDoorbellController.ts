import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import { channelZero } from '../channelZero';
import { awaitRights, type SpecialDevicePorts, watchDevice } from '../watchDevice';
import {
  buildDoorbellUpdate,
  DOORBELL_CONFIG_KEYS,
  type DoorbellConfig,
  type DoorbellConfigKey,
  type DoorbellPatch,
  isConfigKey,
  normalizeDoorbellInteger,
  readDoorbellConfig,
} from './doorbellModel';

/** Milliseconds that the device has to show the saved values. */
const SAVE_TIMEOUT = 10_000;

/** Changed fields with their new values, as typed; the first one that was changed comes first. */
export type DoorbellChanges = Partial<Record<DoorbellConfigKey, number | string>>;

export interface DoorbellPendingSave {
  readonly payload: DoorbellPatch;
  /** What the device had when the save began. */
  readonly baselineConfig: DoorbellConfig;
  /** Its signal travels with the message. */
  readonly controller: AbortController;
}

export type DoorbellSaveStatus = 'success' | 'rejected' | 'timeout' | 'connection' | 'invalid';

export interface DoorbellSaveResult {
  readonly status: DoorbellSaveStatus;
}

export type DoorbellTab = 'status' | 'configuration';

/** What someone does with the configuration. The configuration itself stands in the live home. */
export interface DoorbellEditing {
  readonly changes: DoorbellChanges;
  readonly pending: DoorbellPendingSave | null;
  readonly result: DoorbellSaveResult | null;
  /** What the dialog shows. A turn of the screen leaves it, closing does not. */
  readonly tab: DoorbellTab;
}

const UNTOUCHED = { changes: {}, pending: null, result: null };

/** Lets the configuration of a doorbell be edited, and follows its way to the device. */
export function createDoorbellController(ports: SpecialDevicePorts) {
  const { pk, home, send, firmware, connection, owner, panelOwner } = ports;
  const store = createStore<DoorbellEditing>({ ...UNTOUCHED, tab: 'status' });
  let timeout: ReturnType<typeof setTimeout> | undefined;
  /** What the last save wanted, when it was given up. The answer may still come. */
  let unanswered: DoorbellPatch | null = null;

  const configuration = () => readDoorbellConfig(channelZero(home.device(pk)));

  function publish(change: Partial<DoorbellEditing>): void {
    store.publish({ ...store.getSnapshot(), ...change });
  }

  function settle(status: DoorbellSaveStatus | null, change: Partial<DoorbellEditing> = {}): void {
    const { pending } = store.getSnapshot();
    clearTimeout(timeout);
    pending?.controller.abort();
    unanswered = (status === 'timeout' && pending?.payload) || null;
    publish({ pending: null, result: status && { status }, ...change });
  }

  function takeNews(isLive: boolean): void {
    const config = configuration();
    const { pending, changes, result } = store.getSnapshot();
    if (!config) return;
    if (pending) {
      const outcome = isLive ? judge(pending, unanswered, config) : null;
      if (outcome) settle(outcome, { changes: {} });
      return;
    }
    // What the device took over meanwhile is no longer unsaved, and late is not too late.
    const unsaved = withoutSaved(changes, config);
    const hasAnswered = unanswered !== null && holds(config, unanswered);
    if (hasAnswered) unanswered = null;
    if (hasAnswered && result?.status === 'timeout') {
      publish({ changes: unsaved, result: { status: 'success' } });
    } else if (Object.keys(unsaved).length < Object.keys(changes).length) {
      publish({ changes: unsaved });
    }
  }

  const mayEdit = () => home.access(pk).canEdit && !firmware.isBlocked(pk);

  function edit(key: DoorbellConfigKey, value: number | string): void {
    const { changes, pending } = store.getSnapshot();
    if (!isConfigKey(key) || pending || !mayEdit()) return;
    const config = configuration();
    const next = { ...changes, [key]: value };
    publish({ changes: config ? withoutSaved(next, config) : next, result: null });
  }

  /** Whether the changes went out. Whether the device takes them shows in `result`. */
  async function save(): Promise<boolean> {
    const { changes, pending } = store.getSnapshot();
    const config = configuration();
    const isReachable = Boolean(home.device(pk)?.device.is_online) && owner.getSnapshot();
    if (!config || pending || !isReachable || !mayEdit()) return false;
    let payload: DoorbellPatch;
    try {
      payload = buildDoorbellUpdate(config, { ...config, ...changes }, Object.keys(changes));
    } catch {
      publish({ result: { status: 'invalid' } });
      return false;
    }
    const own: DoorbellPendingSave = {
      payload,
      baselineConfig: config,
      controller: new AbortController(),
    };
    const isCurrent = () => store.getSnapshot().pending === own;
    publish({ pending: own, result: null });
    const began = performance.now();
    timeout = setTimeout(() => {
      settle('timeout');
      takeNews(false);
      // The silence may be the connection's, which then begins anew.
      void connection.isAnswering(pk, began);
    }, SAVE_TIMEOUT);

    const isAllowed = await awaitRights(home, own.controller);
    if (!isCurrent()) return false;
    const message = { command: 'update_state', pk, index: 0, data: { ...payload } } as const;
    const result = isAllowed
      ? await send(message, { signal: own.controller.signal, panelOwner }).catch(() => null)
      : null;
    if (!isCurrent()) return false;
    if (result?.type === 'WS') return true;
    // The notice of the missing update says enough.
    settle(result?.type === 'FirmwareUpdateRequired' ? null : 'connection');
    return false;
  }

  /** The answer is a report like any other. */
  async function syncState(): Promise<boolean> {
    if (!owner.getSnapshot()) return false;
    const result = await send({ command: 'get_state', pk }, { panelOwner }).catch(() => null);
    return result?.type === 'WS';
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    edit,
    save,
    showTab: (tab: DoorbellTab) => publish({ tab }),
    syncState,

    discard(): void {
      if (!store.getSnapshot().pending && configuration()) publish(UNTOUCHED);
    },

    /** A save is under way. */
    isBusy: () => store.getSnapshot().pending !== null,

    /** Runs while the device is shown. Returns the function that ends it. */
    start: (): Unsubscribe =>
      watchDevice(ports, {
        onNews: takeNews,
        onReplaced: () => settle(null, UNTOUCHED),
        onRights: ({ canEdit }) => canEdit || settle(null),
        onBlocked: () => settle(null),
        onClosed: () => publish({ tab: 'status' }),
        ask: () => void syncState(),
      }),
  };
}

function judge(
  { payload, baselineConfig }: DoorbellPendingSave,
  unanswered: DoorbellPatch | null,
  config: DoorbellConfig,
): 'success' | 'rejected' | null {
  if (holds(config, payload)) return 'success';
  const isOldNews =
    holds(config, baselineConfig) ||
    // The late answer to the save before this one.
    (unanswered && holds(config, { ...baselineConfig, ...unanswered }));
  return isOldNews ? null : 'rejected';
}

function holds(config: DoorbellConfig, patch: DoorbellPatch): boolean {
  return DOORBELL_CONFIG_KEYS.every((key) => (patch[key] ?? config[key]) === config[key]);
}

function withoutSaved(changes: DoorbellChanges, config: DoorbellConfig): DoorbellChanges {
  const unsaved = { ...changes };
  for (const key of DOORBELL_CONFIG_KEYS) {
    if (normalizeDoorbellInteger(unsaved[key]) === config[key]) delete unsaved[key];
  }
  return unsaved;
}
