import { panelKey } from '../../core/panel/panelKey';
import type { PanelPolicy } from '../../core/panel/types';
import { storage } from '../../core/storage/storage';
import type { PanelPinRecord } from '../pin/pinRecord';

const POLICY = panelKey('policy');
const PIN = panelKey('pin');
/** Stands from the first change of the PIN on. */
const PRIVATE_PIN = panelKey('privatePin');
const LOST_HOME = panelKey('lostHome');

/** A home that the account had, and no longer has. */
export interface LostHome {
  pk: string;
  name: string;
  /** Nobody need be told any more. */
  isRead: boolean;
}

/** One record that a wall panel keeps. */
export interface Kept<T> {
  read: () => Promise<unknown>;
  /** Rejects when the storage does not take it: for what people must be able to rely on. */
  write: (value: T) => Promise<void>;
  /** Never rejects. What the storage does not take counts until the panel starts anew. */
  keep: (value: T) => Promise<void>;
}

function createKept<T>(
  readStored: () => Promise<unknown>,
  writeStored: (value: T) => Promise<void>,
): Kept<T> {
  let unwritten: { value: T } | null = null;
  const write = async (value: T) => {
    await writeStored(value);
    unwritten = null;
  };
  return {
    read: async () => (unwritten ? unwritten.value : readStored()),
    write,
    async keep(value) {
      unwritten = { value };
      await write(value).catch(() => undefined);
    },
  };
}

/** Android can lose what its secure store held: a private PIN must not give way to the preset one. */
async function readPIN(): Promise<unknown> {
  if (!(await storage.data.get(PRIVATE_PIN))) return storage.secure.getOrDrop(PIN);
  const record = await storage.secure.get(PIN);
  if (record === null) throw new Error('PIN_STORAGE');
  return record;
}

async function writePIN(record: PanelPinRecord): Promise<void> {
  if (!record.preset) await storage.data.set(PRIVATE_PIN, true);
  await storage.secure.set(PIN, record);
}

const inData = <T>(key: string) =>
  createKept<T>(
    () => storage.data.get(key),
    (value) => storage.data.set(key, value),
  );

/** What a wall panel keeps of its administrator's choices, and of the home that it showed. */
export const createPanelStorage = () => ({
  policy: inData<PanelPolicy>(POLICY),
  pin: createKept(readPIN, writePIN),
  lostHome: inData<LostHome | null>(LOST_HOME),
});
