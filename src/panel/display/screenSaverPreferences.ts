import { isPlainRecord } from '../../core/model/records';
import { panelKey } from '../../core/panel/panelKey';
import { policyDenied } from '../../core/panel/policy';
import { createQueue, createSingleFlight } from '../../core/shapes/queue';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { withTimeout } from '../../core/shapes/withTimeout';
import { type JsonStore, storage } from '../../core/storage/storage';

export const SCREEN_SAVER_MINUTES = [1, 5, 10, 15] as const;
export type ScreenSaverMinutes = (typeof SCREEN_SAVER_MINUTES)[number];
export const DEFAULT_SCREEN_SAVER_MINUTES = 5;

const VERSION = 1;
/** Milliseconds. */
const READ_PATIENCE = 3000;
/** Milliseconds from the call on, the wait for earlier writes included. */
const WRITE_PATIENCE = 5000;
const STORAGE_ERROR = 'PANEL_SCREEN_SAVER_STORAGE';

export interface ScreenSaverSnapshot {
  /** Idle minutes after which the panel falls asleep. */
  timeoutMinutes: ScreenSaverMinutes;
  /** Whether a read or a save has ended, well or not. */
  loaded: boolean;
  /** Set when the last read gave nothing to go by. */
  error: typeof STORAGE_ERROR | null;
}

export interface ScreenSaverPreferences extends ReadableStore<ScreenSaverSnapshot> {
  /** Never rejects. Once loaded, it reads again only with `retry`. */
  load: (options?: { retry?: boolean }) => Promise<ScreenSaverSnapshot>;
  /** `isCurrent`: whether the one who saves still may. Rejects with a code as the message. */
  save: (minutes: number, options: { isCurrent: () => boolean }) => Promise<ScreenSaverSnapshot>;
}

const isChoice = (minutes: unknown): minutes is ScreenSaverMinutes =>
  SCREEN_SAVER_MINUTES.some((choice) => choice === minutes);

/** Null for a record that this version did not write. */
function storedMinutes(record: unknown): ScreenSaverMinutes | null {
  if (record == null) return DEFAULT_SCREEN_SAVER_MINUTES;
  const isOurs = isPlainRecord(record) && record.version === VERSION;
  return isOurs && isChoice(record.timeoutMinutes) ? record.timeoutMinutes : null;
}

export function createPanelScreenSaverPreferences(
  data: Pick<JsonStore, 'get' | 'set'>,
): ScreenSaverPreferences {
  const key = panelKey('screenSaver');
  const { getSnapshot, subscribe, publish } = createStore<ScreenSaverSnapshot>({
    timeoutMinutes: DEFAULT_SCREEN_SAVER_MINUTES,
    loaded: false,
    error: null,
  });
  const loads = createSingleFlight<ScreenSaverSnapshot>();
  const writes = createQueue();
  let saves = 0;

  async function read(): Promise<ScreenSaverSnapshot> {
    const before = saves;
    const minutes = await withTimeout(data.get(key), READ_PATIENCE).then(storedMinutes, () => null);
    // What was saved meanwhile is newer.
    if (saves === before) {
      publish({
        timeoutMinutes: minutes ?? getSnapshot().timeoutMinutes,
        loaded: true,
        error: minutes ? null : STORAGE_ERROR,
      });
    }
    return getSnapshot();
  }

  return {
    getSnapshot,
    subscribe,
    load: async ({ retry = false } = {}) =>
      getSnapshot().loaded && !retry ? getSnapshot() : loads.run(read),

    async save(minutes, { isCurrent }) {
      if (!isChoice(minutes)) throw new Error('PANEL_SCREEN_SAVER_VALUE');
      let isLate = false;
      const check = () => {
        if (isLate) throw new Error(STORAGE_ERROR);
        if (isCurrent()) return;
        throw Object.assign(new Error('PANEL_POLICY_DENIED'), policyDenied('screen-saver-owner'));
      };
      check();
      const written = writes.run(async () => {
        check();
        await data.set(key, { version: VERSION, timeoutMinutes: minutes });
        check();
        saves += 1;
        publish({ timeoutMinutes: minutes, loaded: true, error: null });
        return getSnapshot();
      });
      try {
        return await withTimeout(written, WRITE_PATIENCE, STORAGE_ERROR);
      } finally {
        isLate = true;
      }
    },
  };
}

export const panelScreenSaverPreferences = createPanelScreenSaverPreferences(storage.data);
