export type Unsubscribe = () => void;

/** What a reader sees of a store: an immutable snapshot that stays the same record until it changes. */
export interface ReadableStore<T> {
  getSnapshot: () => T;
  subscribe: (listener: (snapshot: T) => void) => Unsubscribe;
}

export interface Store<T> extends ReadableStore<T> {
  /** Replaces the snapshot and calls every listener before it returns. Skip the call when nothing changed. */
  publish: (next: T) => void;
}

/** Whoever makes a store keeps `publish` to itself and hands out the rest. */
export function createStore<T>(initial: T): Store<T> {
  let snapshot = initial;
  const listeners = new Set<(snapshot: T) => void>();
  return {
    getSnapshot: () => snapshot,
    subscribe(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    publish(next) {
      snapshot = next;
      // Over a copy: a listener added or removed meanwhile does not change this round.
      [...listeners].forEach((listener) => {
        try {
          listener(next);
        } catch (error) {
          // One broken listener must not keep the others from the news.
          console.error('A store listener failed', error);
        }
      });
    },
  };
}
