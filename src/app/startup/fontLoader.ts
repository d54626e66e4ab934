/*
 * Runs a font load under a time limit and publishes its outcome to subscribers. A load by hand and
 * a retry share one attempt routine, in which a newer attempt overrules an older one. A failure
 * leads to another attempt later, a success to none.
 */
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { withTimeout } from '../../core/shapes/withTimeout';
import { createRetry } from '../../core/shapes/retry';
import { STARTUP_TIMEOUTS } from './states';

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
  /** After a failure it is tried again by itself. */
  load(): Promise<void>;
}

export function createFontLoader(loadFont: () => Promise<unknown>): FontLoader {
  const store = createStore<FontState>({ status: FONT_STATES.LOADING, error: null });
  const loads = createGeneration();
  const retry = createRetry(() => void attempt());

  async function attempt(): Promise<void> {
    const load = loads.next();
    const result = await withTimeout(loadFont(), STARTUP_TIMEOUTS.FONT_MS, 'FONT_TIMEOUT').then(
      (): FontState => ({ status: FONT_STATES.READY, error: null }),
      (error: unknown): FontState => ({ status: FONT_STATES.ERROR, error }),
    );
    // An overtaken attempt neither publishes nor plans a retry, so its late failure cannot replace
    // a newer result.
    if (!loads.isCurrent(load)) return;
    store.publish(result);
    if (result.status === FONT_STATES.ERROR) retry.later();
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    async load() {
      retry.reset();
      // A retry skips this step, so the error stays visible until an attempt succeeds. The first
      // load finds the state at loading already and publishes nothing here.
      if (store.getSnapshot().status !== FONT_STATES.LOADING) {
        store.publish({ status: FONT_STATES.LOADING, error: null });
      }
      await attempt();
    },
  };
}
