/** Milliseconds until something that failed is tried again. */
export interface RetryWaits {
  first: number;
  longest: number;
}

const USUAL_WAITS: RetryWaits = { first: 5_000, longest: 60_000 };

export interface Retry {
  /** Tries again after a while, which grows with every call until the next `reset`. */
  later(): void;
  stop(): void;
  reset(): void;
}

/** Repeats by itself what has failed: a wall panel has nobody to press "Try again". */
export function createRetry(tryAgain: () => void, { first, longest } = USUAL_WAITS): Retry {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wait = first;
  const stop = () => clearTimeout(timer);
  return {
    stop,
    later() {
      stop();
      timer = setTimeout(tryAgain, wait);
      wait = Math.min(2 * wait, longest);
    },
    reset() {
      stop();
      wait = first;
    },
  };
}

/** For something that a person is waiting for. */
export const SHORT_WAITS: RetryWaits = { first: 2_000, longest: 60_000 };

/** Tries until it succeeds: for what comes later and shows no "Try again" while it is missing. */
export function insist<T>(load: () => Promise<T>): Promise<T> {
  return new Promise((resolve) => {
    const attempt = () => void load().then(resolve, () => retry.later());
    const retry = createRetry(attempt, SHORT_WAITS);
    attempt();
  });
}
