import * as appState from '../../platform/appState';
import { keepAwake, letSleep } from '../../platform/keepAwake';
import { createQueue } from '../../core/shapes/queue';

/**
 * Keeps the screen on while somebody holds it and the app is in front. All holders share one queue:
 * the start-up view lets go just when the running app takes over.
 */
export function createWakeLock() {
  const calls = createQueue();
  let holders = 0;
  /** What the system was asked for last; null when it failed, which leaves open what holds now. */
  let asked: boolean | null = false;

  function follow(): void {
    const turn = calls.run(async () => {
      const wanted = holders > 0 && appState.isAppInFront();
      if (wanted === asked) return;
      asked = null;
      await (wanted ? keepAwake() : letSleep());
      asked = wanted;
    });
    // It is asked again at the next change. A panel without it works all the same.
    turn.catch(() => undefined);
  }

  return {
    /** Keeps the screen on until the returned function is called. */
    hold(this: void): () => void {
      holders += 1;
      follow();
      const stop = appState.subscribe(follow);
      return () => {
        stop();
        holders -= 1;
        follow();
      };
    },
  };
}
