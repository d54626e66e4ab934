import {
  listKeys,
  readEntry,
  removeEntries,
  removeEntry,
  writeEntry,
} from '../../platform/dataStore';
import { readSecret, removeSecret, writeSecret } from '../../platform/secureStore';

export interface JsonStore {
  set: (key: string, value: unknown) => Promise<void>;
  /** Null when nothing is stored; text that is no JSON comes back as it is. */
  get: (key: string) => Promise<unknown>;
  remove: (key: string) => Promise<void>;
}

function parseStored(text: string | null): unknown {
  if (text === null) return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** Everything that outlives the app: `secure` for secrets and identity, `data` for the rest. */
export const storage = {
  secure: {
    set: async (key, value) => writeSecret(key, JSON.stringify(value)),
    get: async (key) => parseStored(await readSecret(key)),
    remove: async (key) => removeSecret(key),

    /** Like `get`, for what can be had anew: a value that can no longer be decrypted is dropped. */
    async getOrDrop(this: void, key: string): Promise<unknown> {
      try {
        return parseStored(await readSecret(key));
      } catch (error) {
        if (!(error instanceof Error) || error.message !== 'SECURE_STORE_UNREADABLE') throw error;
        await removeSecret(key);
        return null;
      }
    },
  } satisfies JsonStore & Record<string, unknown>,

  data: {
    set: async (key: string, value: unknown) => writeEntry(key, JSON.stringify(value)),
    get: async (key: string) => parseStored(await readEntry(key)),
    remove: async (key: string) => removeEntry(key),
    async removeMany(keys: readonly string[]) {
      if (keys.length) await removeEntries(keys);
    },
    keys: async () => listKeys(),
  } satisfies JsonStore & Record<string, unknown>,
};
