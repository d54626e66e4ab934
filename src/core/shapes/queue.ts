export interface Queue {
  /** Starts `task` when the one before it has settled, whether that succeeded or failed. */
  run<T>(task: () => T | Promise<T>): Promise<T>;
  /** Resolves when everything asked for so far has settled. Never rejects. */
  settled(): Promise<void>;
}

export function createQueue(): Queue {
  let last: Promise<unknown> = Promise.resolve();
  return {
    run<T>(task: () => T | Promise<T>) {
      const result = last.then(task);
      last = result.catch(() => undefined);
      return result;
    },
    settled: () => last.then(() => undefined),
  };
}

/** One task at a time under each key. It starts at once when nothing under its key is under way. */
export function createTurns() {
  const last = new Map<string, Promise<unknown>>();
  return {
    run<T>(key: string, task: () => Promise<T>): Promise<T> {
      const result = last.get(key)?.then(task) ?? task();
      const end = () => {
        if (last.get(key) === settled) last.delete(key);
      };
      const settled: Promise<unknown> = result.then(end, end);
      last.set(key, settled);
      return result;
    },
  };
}

/** A call while one is under way joins it, whatever it asked for. */
export function createSingleFlight<T>(): {
  run(task: () => Promise<T>): Promise<T>;
  pending(): Promise<T> | null;
} {
  let flight: Promise<T> | null = null;
  return {
    pending: () => flight,
    run(task) {
      if (flight) return flight;
      const started = task().finally(() => {
        if (flight === started) flight = null;
      });
      flight = started;
      return started;
    },
  };
}
