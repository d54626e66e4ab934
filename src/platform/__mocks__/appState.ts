import type * as appState from '../appState';

/** Tests that call `vi.mock` on the application state change it themselves. */
let current: string = 'active';
const listeners = new Set<(state: string) => void>();

export function change(state: string): void {
  current = state;
  listeners.forEach((listener) => listener(state));
}

export const currentAppState: typeof appState.currentAppState = () => current;

export const isAppActive: typeof appState.isAppActive = (state = current) => state === 'active';

export const isAppInFront: typeof appState.isAppInFront = (state = current) =>
  state !== 'background' && state !== 'inactive';

export const subscribe: typeof appState.subscribe = (listener) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};
