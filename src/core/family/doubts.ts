import { createStore, type Unsubscribe } from '../shapes/store';

/** Milliseconds between two readings of the home for want of an answer, or after a refusal. */
const INTERVAL = 30_000;

/** Whether what is on the screen may be gone: tells at once, or a while after the last time. */
export function createDoubts() {
  const told = createStore(0);
  let nextAt = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function tell(): void {
    nextAt = performance.now() + INTERVAL;
    told.publish(told.getSnapshot() + 1);
  }

  return {
    subscribe: (listener: () => void): Unsubscribe => told.subscribe(listener),

    raise(): void {
      const wait = nextAt - performance.now();
      clearTimeout(timer);
      if (wait <= 0) tell();
      else timer = setTimeout(tell, wait);
    },

    /** Another home is on the screen. */
    reset(): void {
      clearTimeout(timer);
      nextAt = 0;
    },
  };
}
