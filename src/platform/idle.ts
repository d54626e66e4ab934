/** Milliseconds after which the moment is taken for a quiet one. */
const PATIENCE = 2000;

/** Waits until nothing is drawn or answered just then. */
export const whenIdle = (): Promise<void> =>
  new Promise((resolve) => {
    // Safari has no such call.
    if (typeof requestIdleCallback === 'function') {
      requestIdleCallback(() => resolve(), { timeout: PATIENCE });
    } else setTimeout(resolve, PATIENCE / 10);
  });
