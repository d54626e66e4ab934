import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { STARTUP_TIMEOUTS } from './states';
import { withTimeout } from './withTimeout';

export const FONT_STATES = Object.freeze({
  LOADING: 'loading',
  READY: 'ready',
  ERROR: 'error',
} as const);

export interface FontState {
  status: (typeof FONT_STATES)[keyof typeof FONT_STATES];
  /** Why the last load failed. */
  error: unknown;
}

export interface FontLoader extends ReadableStore<FontState> {
  load(): Promise<void>;
  /** A load still under way changes nothing any more. */
  stop(): void;
}

export function createFontLoader(loadFont: () => Promise<unknown>): FontLoader {
  const store = createStore<FontState>({ status: FONT_STATES.LOADING, error: null });
  const loads = createGeneration();
  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    stop: () => void loads.next(),
    async load() {
      const load = loads.next();
      if (store.getSnapshot().status !== FONT_STATES.LOADING) {
        store.publish({ status: FONT_STATES.LOADING, error: null });
      }
      const result = await withTimeout(loadFont(), STARTUP_TIMEOUTS.FONT_MS, 'FONT_TIMEOUT').then(
        (): FontState => ({ status: FONT_STATES.READY, error: null }),
        (error: unknown): FontState => ({ status: FONT_STATES.ERROR, error }),
      );
      if (loads.isCurrent(load)) store.publish(result);
    },
  };
}
