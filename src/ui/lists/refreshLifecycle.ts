import { createStore } from '../../core/shapes/store';

/** The longest that a refresh may take. Milliseconds, like all times here. */
export const REFRESH_WATCHDOG_MS = 20_000;
/** Android's refresh control sticks when it is shown for less. */
export const ANDROID_REFRESH_MINIMUM_MS = 350;

export type RefreshCancelReason = 'cancelled' | 'blurred' | 'unmounted' | 'timeout';

export interface RefreshedList<T> {
  /** Reloads the list. */
  onRefresh?: () => Promise<T>;
  /** Stops that reload. */
  onCancel?: (reason: RefreshCancelReason) => void;
  maximumMs?: number;
}

export type UnfinishedRefresh =
  | { ok: false; cancelled: true }
  | { ok: false; timedOut: true }
  | { ok: false; exception: unknown };

const CANCELLED = { ok: false, cancelled: true } as const;

type RefreshResult<T> = T | undefined | UnfinishedRefresh;

interface Run<T> {
  result: Promise<RefreshResult<T>>;
}

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Pulling a list to refresh it: one refresh at a time, neither endless nor too short to be seen. */
export function createRefreshLifecycle<T>(list: RefreshedList<T>) {
  /** A new `refreshKey` replaces the control, which ends a spinner that hangs. */
  const store = createStore({ refreshing: false, refreshKey: 0 });
  let latest = list;
  let running: Run<T> | null = null;

  function end(): void {
    running = null;
    store.publish({ refreshing: false, refreshKey: store.getSnapshot().refreshKey + 1 });
  }

  function stopReload(reason: RefreshCancelReason): void {
    try {
      latest.onCancel?.(reason);
    } catch (error) {
      console.error('A refresh could not be stopped', error);
    }
  }

  async function reload(isCurrent: () => boolean): Promise<RefreshResult<T>> {
    let watchdog: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<UnfinishedRefresh>((resolve) => {
      watchdog = setTimeout(() => {
        if (isCurrent()) stopReload('timeout');
        resolve({ ok: false, timedOut: true });
      }, latest.maximumMs ?? REFRESH_WATCHDOG_MS);
    });
    try {
      return await Promise.race([latest.onRefresh?.(), timeout]);
    } catch (exception) {
      return { ok: false, exception };
    } finally {
      clearTimeout(watchdog);
    }
  }

  async function reloadVisibly(isCurrent: () => boolean): Promise<RefreshResult<T>> {
    const shownUntil = Date.now() + ANDROID_REFRESH_MINIMUM_MS;
    // The spinner shows first, and a cancellation in the same turn sends nothing.
    await wait(0);
    const result = isCurrent() ? await reload(isCurrent) : CANCELLED;
    const left = shownUntil - Date.now();
    if (left > 0) await wait(left);
    if (isCurrent()) end();
    return result;
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Joins the refresh that is under way, if any. */
    refresh(this: void): Promise<RefreshResult<T>> {
      if (running) return running.result;
      const run: Run<T> = { result: reloadVisibly(() => running === run) };
      running = run;
      store.publish({ ...store.getSnapshot(), refreshing: true });
      return run.result;
    },

    /** Frees the list at once. False when nothing was running. */
    cancel(this: void, reason: RefreshCancelReason = 'cancelled'): boolean {
      if (!running) return false;
      end();
      stopReload(reason);
      return true;
    },

    /** A refresh under way is stopped by these from here on. */
    configure(next: RefreshedList<T>): void {
      latest = next;
    },
  };
}
