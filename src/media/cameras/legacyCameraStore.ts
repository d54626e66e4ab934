import { isPlainRecord } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { createQueue } from '../../core/shapes/queue';
import { type JsonStore, storage } from '../../core/storage/storage';

export interface LegacyCamera {
  id: ResourceId;
  name: string;
  /** May carry a user name and password: it lies in the secure store alone, and in no log. */
  url: string;
}

const PREFIX = 'ip-camera';
const keyOf = (id: ResourceId) => `${PREFIX}${id}`;

/** 50 years of 365 days. */
const MAX_AGE_HOURS = 438_000;
const HOUR = 3_600_000;

const HIGHEST_DRAWN_ID = 10_000;

const { data, secure } = storage;
const queue = createQueue();

/** What lies under the key, unchecked; null when there is no camera. */
export async function readLegacyCamera(
  records: Pick<JsonStore, 'get'>,
  secrets: Pick<JsonStore, 'get'>,
  key: string,
): Promise<Record<keyof LegacyCamera | 'timestamp', unknown> | null> {
  const record = await records.get(key);
  if (!isPlainRecord(record) || !isPlainRecord(record['value'])) return null;
  const { id, name, url } = record['value'];
  // Early versions kept the address beside the name.
  return { id, name, url: url ?? (await secrets.get(key)), timestamp: record['timestamp'] };
}

async function read(key: string): Promise<(LegacyCamera & { isExpired: boolean }) | null> {
  const camera = await readLegacyCamera(data, secure, key);
  if (!camera) return null;
  const { id, name, url, timestamp } = camera;
  return {
    id: typeof id === 'number' ? id : key.slice(PREFIX.length),
    name: typeof name === 'string' ? name : '',
    url: typeof url === 'string' ? url : '',
    isExpired:
      typeof timestamp === 'number' && Math.floor((Date.now() - timestamp) / HOUR) > MAX_AGE_HOURS,
  };
}

async function write(id: ResourceId, { name, url }: Omit<LegacyCamera, 'id'>): Promise<void> {
  const key = keyOf(id);
  const before = await secure.get(key);
  await secure.set(key, url);
  try {
    await data.set(key, { value: { id, name }, timestamp: Date.now() });
  } catch (error) {
    // The record still stands as it was, or not at all: so must its address.
    await (before === null ? secure.remove(key) : secure.set(key, before)).catch(() => undefined);
    throw error;
  }
}

async function erase(id: ResourceId): Promise<void> {
  await data.remove(keyOf(id));
  await secure.remove(keyOf(id));
}

/** Null, beside a line in the log, when the storage fails. */
async function readOrNull<T>(task: () => Promise<T>): Promise<T | null> {
  try {
    return await queue.run(task);
  } catch (error) {
    console.error('The cameras on this device could not be read', error);
    return null;
  }
}

/** The cameras of the phone edition, which belong to no home. A wall panel takes them over. */
export const legacyCameraStore = {
  store: (id: ResourceId, camera: Omit<LegacyCamera, 'id'>): Promise<void> =>
    queue.run(() => write(id, camera)),

  /** Stores a new camera under an id that no other has. */
  add: (camera: Omit<LegacyCamera, 'id'>): Promise<void> =>
    queue.run(async () => {
      const taken = new Set(await data.keys());
      let id = Math.floor(Math.random() * (HIGHEST_DRAWN_ID + 1));
      while (taken.has(keyOf(id))) id += 1;
      await write(id, camera);
    }),

  get: (id: ResourceId): Promise<LegacyCamera | null> =>
    readOrNull(async () => {
      const found = await read(keyOf(id));
      if (!found?.isExpired) return found;
      await erase(id);
      return null;
    }),

  getList: (): Promise<LegacyCamera[] | null> =>
    readOrNull(async () => {
      const keys = (await data.keys()).filter((key) => key.startsWith(PREFIX));
      return (await Promise.all(keys.map(read))).filter((camera) => camera !== null);
    }),

  remove: (id: ResourceId): Promise<void> => queue.run(() => erase(id)),
};
