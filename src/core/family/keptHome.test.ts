import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Family } from '../model/types';
import { createKeptHome } from './keptHome';
import { createLiveHome } from './liveHome';

const home = (pk: number): Family => ({ pk, name: `Home ${pk}`, zones: [] });

let live = createLiveHome();
let token: string | null;
let chosen: unknown;
let kept: unknown;
let leave: () => void;

/** One run of the app: they share the storage. */
const run = () =>
  createKeptHome({
    madeBy: 'ORIVAN 5.7.6',
    home: live,
    token: () => token,
    brand: () => ({ brand_en: 'Orivan' }),
    onLeave: (listener) => {
      leave = listener;
      return () => undefined;
    },
    storage: {
      get: async () => chosen,
      getKept: async () => kept,
      keep: async (make) => void (kept = JSON.parse(JSON.stringify(make())) ?? kept),
      removeKept: async () => void (kept = null),
    },
  });

const nextStart = () => run().read(Promise.resolve(token));

function show(family: Family): void {
  live.takeHome(family, live.moment());
  live.show({ isShown: true, isConfirmed: true });
}

beforeEach(() => {
  vi.useFakeTimers();
  live = createLiveHome();
  token = 'token-of-owner';
  chosen = { pk: 1, name: 'Home 1' };
  kept = null;
});
afterEach(() => void vi.useRealTimers());

describe('the home that is kept for the next start', () => {
  it('is the one on the screen, a while after it was read', async () => {
    run().start();
    show(home(1));
    expect(kept).toBeNull();
    vi.advanceTimersByTime(5000);
    expect(await nextStart()).toMatchObject({ family: home(1), brand: { brand_en: 'Orivan' } });
  });

  it.each<[string, () => void]>([
    ['to somebody else', () => (token = 'token-of-guest')],
    ['to nobody', () => (token = null)],
    ['when another home was chosen since', () => (chosen = { pk: 2 })],
    ['when no home is chosen', () => (chosen = null)],
    ['from another version', () => (kept = { ...Object(kept), madeBy: 'ORIVAN 1.0.0' })],
    ['when its rooms are broken', () => (kept = { ...Object(kept), family: { pk: 1, name: 'A' } })],
    ['when it is no record', () => (kept = '{"family":')],
  ])('is not shown %s', async (_, change) => {
    run().start();
    show(home(1));
    leave();
    expect(await nextStart()).not.toBeNull();
    change();
    expect(await nextStart()).toBeNull();
  });

  it('goes when the home is lost or given up, and is no longer written then', () => {
    run().start();
    show(home(1));
    leave();
    live.clear();
    leave();
    vi.advanceTimersByTime(60_000);
    expect(kept).toBeNull();
  });

  it('never passes from one account to the next', () => {
    run().start();
    show(home(1));
    token = 'token-of-guest';
    leave();
    vi.advanceTimersByTime(60_000);
    expect(kept).toBeNull();
  });

  it('is not replaced by what an earlier run left', () => {
    run().start();
    live.takeEarlier(home(1), 1);
    live.show({ isShown: true, isConfirmed: true });
    leave();
    expect(kept).toBeNull();
  });
});
