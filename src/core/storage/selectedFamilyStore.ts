import { createQueue } from '../shapes/queue';
import { storage } from './storage';

const KEY = 'selected_family';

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

  remove: (): Promise<boolean> => change(() => storage.data.remove(KEY)),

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
