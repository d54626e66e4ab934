import { isPlainRecord, isResourceID } from '../model/records';
import type { PlainRecord, ResourceId } from '../model/types';
import { isRecent } from '../shapes/isRecent';
import { createQueue } from '../shapes/queue';
import { storage } from './storage';

const KEY = 'selected_family';
const KEPT = 'kept_home';
const SETUP = 'begun_setup';
/** Milliseconds. Whoever comes back later than that has given the set-up of a device up. */
const SETUP_LASTS = 10 * 60_000;

/** A new device on its way into the home, with all that its set-up found out. */
export type KeptSetup = PlainRecord & { productPK: ResourceId; familyPK: ResourceId };

const isKeptSetup = (record: unknown): record is KeptSetup =>
  isPlainRecord(record) && isResourceID(record['productPK']) && isResourceID(record['familyPK']);

const queue = createQueue();

async function change(work: () => Promise<void>): Promise<boolean> {
  try {
    await queue.run(work);
    return true;
  } catch (error) {
    console.error('The selected home could not be stored', error);
    return false;
  }
}

/** The home that was chosen last. Readers see every change asked for before them. */
export const selectedFamilyStore = {
  store: (value: unknown): Promise<boolean> =>
    change(() => storage.data.set(KEY, { value, timestamp: Date.now() })),

  /** What was kept of a home goes with the choice of it. */
  remove: (): Promise<boolean> => change(() => storage.data.removeMany([KEY, KEPT, SETUP])),

  keepSetup: (setup: KeptSetup): Promise<boolean> =>
    change(() => storage.data.set(SETUP, { ...setup, keptAt: Date.now() })),

  removeSetup: (): Promise<boolean> => change(() => storage.data.remove(SETUP)),

  /** The set-up in the middle of which the app was ended a moment ago. */
  async getSetup(): Promise<KeptSetup | null> {
    await queue.settled();
    const record = await storage.data.get(SETUP).catch(() => null);
    if (!isKeptSetup(record)) return null;
    return isRecent(Number(record['keptAt']), SETUP_LASTS) ? record : null;
  },

  /** Keeps what the next start can show at once. `make` is asked when the turn has come. */
  keep: (make: () => object | null): Promise<boolean> =>
    change(async () => {
      const record = make();
      if (record) await storage.data.set(KEPT, record);
    }),

  removeKept: (): Promise<boolean> => change(() => storage.data.remove(KEPT)),

  async getKept(): Promise<unknown> {
    await queue.settled();
    return storage.data.get(KEPT).catch(() => null);
  },

  async get(): Promise<unknown> {
    await queue.settled();
    try {
      const record = await storage.data.get(KEY);
      return typeof record === 'object' && record && 'value' in record ? record.value : null;
    } catch (error) {
      console.error('The selected home could not be read', error);
      return null;
    }
  },
};
