export interface Timer {
  cancel(): void;
}

/** The one clock of everything timed. Tests move it on instead of waiting. */
export interface Clock {
  /** Milliseconds since 1970. */
  now(): number;
  after(delayMs: number, run: () => void): Timer;
  /** Runs what falls due on the way, in its order and each at its own time. */
  advance(ms: number): void;
  /** Forgets every timer and returns to the real time. */
  reset(): void;
}

interface Entry {
  due: number;
  run: () => void;
}

// The longest wait that setTimeout takes; longer ones are armed again on the way.
const LONGEST_WAIT_MS = 2 ** 31 - 1;

export function createClock(): Clock {
  // Latest first, so that the next one is popped from the end.
  let entries: Entry[] = [];
  let offset = 0;
  let travelling: number | null = null;
  let armed: NodeJS.Timeout | undefined;

  const now = () => travelling ?? Date.now() + offset;

  function arm() {
    clearTimeout(armed);
    const next = entries.at(-1);
    if (!next || travelling !== null) return;
    armed = setTimeout(wake, Math.min(Math.max(next.due - now(), 0), LONGEST_WAIT_MS));
    armed.unref();
  }

  function wake() {
    runUntil(now());
    arm();
  }

  function runUntil(limit: number) {
    for (let next = entries.at(-1); next && next.due <= limit; next = entries.at(-1)) {
      entries.pop();
      if (travelling !== null) travelling = Math.max(travelling, next.due);
      try {
        next.run();
      } catch (error) {
        console.error('A timed step failed', error);
      }
    }
  }

  function after(delayMs: number, run: () => void): Timer {
    const entry = { due: now() + delayMs, run };
    entries.splice(firstNotLater(entries, entry.due), 0, entry);
    if (entries.at(-1) === entry) arm();
    return {
      cancel() {
        const place = entries.indexOf(entry);
        if (place >= 0) entries.splice(place, 1);
      },
    };
  }

  return {
    now,
    after,
    advance(ms) {
      const target = now() + ms;
      travelling = now();
      runUntil(target);
      travelling = null;
      offset = target - Date.now();
      arm();
    },
    reset() {
      entries = [];
      offset = 0;
      clearTimeout(armed);
    },
  };
}

// Equal times run in the order in which they were asked for.
function firstNotLater(entries: readonly Entry[], due: number): number {
  let low = 0;
  let high = entries.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (entries[middle]!.due > due) low = middle + 1;
    else high = middle;
  }
  return low;
}
