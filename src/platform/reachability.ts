/** Milliseconds until the service is asked again, after an answer and after none. */
const AFTER_ANSWER = 20_000;
const AFTER_SILENCE = 3_000;
/** The longest wait for an answer. */
const LIMIT = 10_000;

/** Whether the service answers. Null while it is not known. */
export type Reachable = boolean | null;

export interface Reachability {
  current: () => Reachable;
  /** Asks at once, and again and again from then on. Call it whenever the network has changed. */
  follow: (hasNetwork: boolean) => void;
  /** The service has just said something else: that is an answer as well. */
  hear: () => void;
}

/**
 * Asks the service itself whether it can be reached. Android goes by a server of Google instead,
 * which homes without internet and filtered networks never reach.
 */
export function createReachability(
  ask: (signal: AbortSignal) => Promise<boolean>,
  onChange: (reachable: Reachable) => void,
): Reachability {
  let latest: Reachable = null;
  let isFollowed = false;
  let stop = () => {};

  function tell(next: Reachable): void {
    if (next === latest) return;
    latest = next;
    onChange(next);
  }

  function askAgain(): void {
    const question = new AbortController();
    let isWanted = true;
    let timer = setTimeout(() => question.abort(), LIMIT);
    stop = () => {
      isWanted = false;
      clearTimeout(timer);
      question.abort();
    };
    void ask(question.signal)
      .catch(() => false)
      .then((reachable) => {
        if (!isWanted) return;
        clearTimeout(timer);
        timer = setTimeout(askAgain, reachable ? AFTER_ANSWER : AFTER_SILENCE);
        tell(reachable);
      });
  }

  return {
    current: () => latest,
    follow(hasNetwork) {
      stop();
      isFollowed = hasNetwork;
      // Another network may lead to the service: until that is known, requests are sent.
      if (!hasNetwork || latest === false) tell(null);
      if (hasNetwork) askAgain();
    },
    hear() {
      if (!isFollowed) return;
      stop();
      const timer = setTimeout(askAgain, AFTER_ANSWER);
      stop = () => clearTimeout(timer);
      tell(true);
    },
  };
}
