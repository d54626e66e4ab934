import type { ReadableStore } from './store';

interface Limits {
  /** Milliseconds. */
  patience?: number;
  signal?: AbortSignal;
}

/** Waits until a store says what was hoped for, or nobody waits any longer: ask the store again then. */
export function until<T>(
  store: ReadableStore<T>,
  isReached: (snapshot: T) => boolean,
  { patience, signal }: Limits = {},
): Promise<void> {
  if (signal?.aborted || isReached(store.getSnapshot())) return Promise.resolve();
  return new Promise((resolve) => {
    const finish = () => {
      stop();
      clearTimeout(timer);
      signal?.removeEventListener('abort', finish);
      resolve();
    };
    const stop = store.subscribe((snapshot) => isReached(snapshot) && finish());
    const timer = patience === undefined ? undefined : setTimeout(finish, patience);
    signal?.addEventListener('abort', finish);
  });
}
