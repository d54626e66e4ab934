/*
 * Keeps one id in secure storage and creates it when none is stored. Reading, creating and
 * removing share one queue, so callers that ask at the same moment get the same id instead of
 * making one each. After the first success the id is answered from memory.
 */
import { randomUUID } from '../../platform/randomId';
import { createQueue } from '../shapes/queue';
import { type JsonStore, storage } from '../storage/storage';

const KEY = 'appId';

const isId = (value: unknown): value is string => typeof value === 'string' && !!value.trim();

export function createAppIdStore(secure: JsonStore, createId: () => string) {
  const queue = createQueue();
  let cached: string | null = null;

  async function readOrCreate(): Promise<string> {
    if (cached) return cached;
    const stored = await secure.get(KEY);
    if (isId(stored)) return (cached = stored);
    const created = createId();
    if (!isId(created)) throw new Error('INVALID_APP_ID');
    // Remembered only once this write succeeds: after a failure the next call reads again and
    // creates a fresh id.
    await secure.set(KEY, created);
    return (cached = created);
  }

  const ensureAppId = () => queue.run(readOrCreate);
  return {
    ensureAppId,
    getAppId: ensureAppId,
    createAppId: ensureAppId,
    removeAppId: () =>
      queue.run(async () => {
        await secure.remove(KEY);
        cached = null;
      }),
  };
}

/** One random id for this installation; the service tells sessions apart by it. */
export const appIdStore = createAppIdStore(
  { ...storage.secure, get: storage.secure.getOrDrop },
  randomUUID,
);
