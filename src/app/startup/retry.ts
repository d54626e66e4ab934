/** Milliseconds until something that failed is tried again: at first, and at the longest. */
const FIRST_WAIT = 5_000;
const LONGEST_WAIT = 60_000;

export interface Retry {
  /** Tries again after a while, which grows with every call until the next `reset`. */
  later(): void;
  stop(): void;
  reset(): void;
}

/** A wall panel has nobody to press "Try again". */
export function createRetry(tryAgain: () => void): Retry {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wait = FIRST_WAIT;
  const stop = () => clearTimeout(timer);
  return {
    stop,
    later() {
      stop();
      timer = setTimeout(tryAgain, wait);
      wait = Math.min(2 * wait, LONGEST_WAIT);
    },
    reset() {
      stop();
      wait = FIRST_WAIT;
    },
  };
}
