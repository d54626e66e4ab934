import { useSyncExternalStore } from 'react';

/** The least that a component needs to follow a store. */
interface ObservableStore<T> {
  getSnapshot: () => T;
  subscribe: (listener: () => void) => () => void;
}

export function useStore<T>(store: ObservableStore<T>): T;
export function useStore<T, S>(store: ObservableStore<T>, select: (snapshot: T) => S): S;
/**
 * Redraws only when the selected value changes. `select` must return a part of the snapshot or a
 * plain value: a record built anew at each call would redraw for ever.
 */
export function useStore<T, S>(store: ObservableStore<T>, select?: (snapshot: T) => S): T | S {
  const read = () => (select ? select(store.getSnapshot()) : store.getSnapshot());
  return useSyncExternalStore(store.subscribe, read, read);
}
