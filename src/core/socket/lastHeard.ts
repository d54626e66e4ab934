import { liveHome, type LiveHome } from '../family/liveHome';
import { createStore, type ReadableStore } from '../shapes/store';
import { UserWebsocket } from './userWebsocket';

/** Milliseconds without the line after which what the screen shows may be wrong. */
const PATIENCE = 10_000;

interface Needs {
  line: Pick<UserWebsocket, 'subscribeConnection'>;
  home: Pick<LiveHome, 'subscribe' | 'toldAt'>;
}

/**
 * When the devices on the screen were last sure to be as they are shown. Null while their reports arrive,
 * and during a short gap; a home that was read meanwhile is as new as that.
 */
export function createLastHeard({ line, home }: Needs): ReadableStore<number | null> {
  const store = createStore<number | null>(null);
  let lostAt: number | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function show(asOf: number | null): void {
    if (asOf !== store.getSnapshot()) store.publish(asOf);
  }

  function look(): void {
    clearTimeout(timer);
    if (lostAt === null) return show(null);
    const asOf = Math.max(lostAt, home.toldAt());
    const left = asOf + PATIENCE - Date.now();
    if (left <= 0) return show(asOf);
    show(null);
    // The clock may be set back meanwhile.
    timer = setTimeout(() => show(asOf), Math.min(left, PATIENCE));
  }

  line.subscribeConnection(({ connected }) => {
    lostAt = connected ? null : (lostAt ?? Date.now());
    look();
  });
  home.subscribe(look);
  return { getSnapshot: store.getSnapshot, subscribe: store.subscribe };
}

export const lastHeard = createLastHeard({ line: UserWebsocket.getInstance(), home: liveHome });
