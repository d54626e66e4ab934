import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import type { DeviceLine } from '../../commands/createDeviceLine';
import { isUncertain, isVoid, type LineProblem } from '../../commands/lineAnswer';
import { channelZero } from '../channelZero';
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
  /** What the device had when the save left. Until then no report can be an answer. */
  readonly baselineConfig: DoorbellConfig | null;
  /** Its signal travels with the message. */
  readonly controller: AbortController;
}

export type DoorbellSaveStatus = 'success' | 'rejected' | 'invalid' | LineProblem;

export interface DoorbellSaveResult {
  readonly status: DoorbellSaveStatus;
}

/** What someone does with the configuration. The configuration itself stands in the live home. */
export interface DoorbellEditing {
  readonly changes: DoorbellChanges;
  readonly pending: DoorbellPendingSave | null;
  readonly result: DoorbellSaveResult | null;
}

const UNTOUCHED = { changes: {}, pending: null, result: null };

/** Lets the configuration of a doorbell be edited, and follows its way to the device. */
export function createDoorbellController(line: DeviceLine) {
  const { pk } = line;
  const store = createStore<DoorbellEditing>(UNTOUCHED);
  /** What the last save wanted, when it was given up. The answer may still come. */
  let unanswered: DoorbellPatch | null = null;

  const configuration = () => readDoorbellConfig(channelZero(line.device()));

  function publish(change: Partial<DoorbellEditing>): void {
    store.publish({ ...store.getSnapshot(), ...change });
  }

  function settle(status: DoorbellSaveStatus | null, change: Partial<DoorbellEditing> = {}): void {
    const { pending } = store.getSnapshot();
    pending?.controller.abort();
    unanswered = (mayYetSucceed(status) && pending?.payload) || null;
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
    // What the device has taken over is no longer unsaved, even if it answers after the save was given up.
    const unsaved = withoutSaved(changes, config);
    const hasAnswered = unanswered !== null && holds(config, unanswered);
    if (hasAnswered) unanswered = null;
    if (hasAnswered && mayYetSucceed(result?.status)) {
      publish({ changes: unsaved, result: { status: 'success' } });
    } else if (Object.keys(unsaved).length < Object.keys(changes).length) {
      publish({ changes: unsaved });
    }
  }

  function edit(key: DoorbellConfigKey, value: number | string): void {
    const { changes, pending } = store.getSnapshot();
    if (!isConfigKey(key) || pending || !line.rights().canEdit) return;
    const config = configuration();
    const next = { ...changes, [key]: value };
    publish({ changes: config ? withoutSaved(next, config) : next, result: null });
  }

  /** False when there is nothing to save now. Whether the device takes it shows in `result`. */
  function save(): boolean {
    const { changes, pending } = store.getSnapshot();
    const config = configuration();
    if (!config || pending || !line.isReady('canEdit')) return false;
    try {
      const draft = { ...config, ...changes };
      void send(buildDoorbellUpdate(config, draft, Object.keys(changes)));
      return true;
    } catch {
      publish({ result: { status: 'invalid' } });
      return false;
    }
  }

  async function send(payload: DoorbellPatch): Promise<void> {
    const controller = new AbortController();
    const own = { payload, baselineConfig: null, controller };
    publish({ pending: own, result: null });
    const answer = await line.command(
      () => {
        publish({ pending: { ...own, baselineConfig: configuration() } });
        return { command: 'update_state', pk, index: 0, data: { ...payload } };
      },
      {
        signal: controller.signal,
        patience: SAVE_TIMEOUT,
        right: 'canEdit',
        pretend: () => payload,
      },
    );
    if (store.getSnapshot().pending?.controller !== controller || answer === 'sent') return;
    settle(isVoid(answer) ? null : answer);
    if (isUncertain(answer)) void line.ask();
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    edit,
    save,
    syncState: () => void line.ask(),

    discard(): void {
      if (!store.getSnapshot().pending && configuration()) publish(UNTOUCHED);
    },

    /** A save is under way. */
    isBusy: () => store.getSnapshot().pending !== null,

    /** Runs while the device is shown. Returns the function that ends it. */
    start: (): Unsubscribe =>
      line.follow({
        onNews: (_, told) => takeNews(told.has(0)),
        onReplaced: () => settle(null, UNTOUCHED),
        onRights: ({ canEdit }) => canEdit || publish({ result: null }),
      }),
  };
}

/** Another value may be somebody else's, who changed it before the save came. */
const mayYetSucceed = (status: DoorbellSaveStatus | null | undefined) =>
  status === 'rejected' || isUncertain(status);

/** Null while the device has not answered. Somebody else may change the other fields meanwhile. */
function judge(
  { payload, baselineConfig }: DoorbellPendingSave,
  unanswered: DoorbellPatch | null,
  config: DoorbellConfig,
): 'success' | 'rejected' | null {
  if (!baselineConfig) return null;
  if (holds(config, payload)) return 'success';
  const isAsIn = (earlier: DoorbellConfig) =>
    DOORBELL_CONFIG_KEYS.every((key) => !(key in payload) || earlier[key] === config[key]);
  // The second case is a late answer to the save before this one.
  const isOldNews = isAsIn(baselineConfig) || isAsIn({ ...baselineConfig, ...unanswered });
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
