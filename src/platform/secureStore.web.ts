import type * as native from './secureStore';

// Values lie in IndexedDB, encrypted with an AES key whose bytes no script can read.
const STORE = 'secrets';
const KEY = '#key';

interface Secret {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

let opened: Promise<IDBDatabase> | undefined;

function database(): Promise<IDBDatabase> {
  opened ??= open().catch((error: unknown) => {
    // The next caller tries anew.
    opened = undefined;
    throw error;
  });
  return opened;
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('secure-store', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      // A browser may close an idle database under memory pressure.
      opening.result.onclose = () => (opened = undefined);
      resolve(opening.result);
    };
  });
}

async function run<T>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const transaction = (await database()).transaction(STORE, mode);
  const request = work(transaction.objectStore(STORE));
  await ended(transaction);
  return request.result;
}

function ended(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

/** Reads the value and the key at once: during a start every answer waits behind what is being drawn. */
async function readWithKey(name: string) {
  const transaction = (await database()).transaction(STORE, 'readonly');
  const store = transaction.objectStore(STORE);
  const secret: IDBRequest<Secret | undefined> = store.get(name);
  const key: IDBRequest<CryptoKey | undefined> = store.get(KEY);
  await ended(transaction);
  return { secret: secret.result, key: key.result };
}

/** Browsers offer encryption on https and localhost only. Elsewhere nothing is kept, least of all in the clear. */
function cipher(): SubtleCrypto {
  if (!globalThis.isSecureContext) throw new Error('SECURE_STORE_NEEDS_HTTPS');
  return crypto.subtle;
}

async function encryptionKey(): Promise<CryptoKey> {
  const readKey = () => run<CryptoKey | undefined>('readonly', (store) => store.get(KEY));
  const kept = await readKey();
  if (kept) return kept;
  const made = await cipher().generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // add() fails when another tab was faster: then its key is the one to use.
  await run('readwrite', (store) => store.add(made, KEY)).catch(() => undefined);
  const stored = await readKey();
  if (!stored) throw new Error('SECURE_STORE_NO_KEY');
  return stored;
}

export const writeSecret: typeof native.writeSecret = async (name, value) => {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await cipher().encrypt(
    { name: 'AES-GCM', iv },
    await encryptionKey(),
    new TextEncoder().encode(value),
  );
  const secret: Secret = { iv, data };
  await run('readwrite', (store) => store.put(secret, name));
};

export const readSecret: typeof native.readSecret = async (name) => {
  const { secret, key } = await readWithKey(name);
  if (!secret) return null;
  const plain = await cipher()
    .decrypt({ name: 'AES-GCM', iv: secret.iv }, key ?? (await encryptionKey()), secret.data)
    .catch((cause: unknown) => {
      throw new Error('SECURE_STORE_UNREADABLE', { cause });
    });
  return new TextDecoder().decode(plain);
};

export const removeSecret: typeof native.removeSecret = async (name) => {
  await run('readwrite', (store) => store.delete(name));
};
