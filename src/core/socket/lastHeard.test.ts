import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStore } from '../shapes/store';
import { createLastHeard } from './lastHeard';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

const NO_HOME = { family: null, isConfirmed: false, asOf: null };
const LINE = { state: 'connected', connected: true, retryCount: 0, reason: null } as const;

beforeEach(() => vi.useFakeTimers({ now: 1_000_000 }));
afterEach(() => vi.useRealTimers());

function setUp() {
  const home = createStore(0);
  let hear = (_: { connected: boolean }) => {};
  const heard = createLastHeard({
    line: {
      subscribeConnection(listener) {
        hear = ({ connected }) => listener({ ...LINE, connected });
        hear({ connected: true });
        return () => undefined;
      },
    },
    home: {
      subscribe: (listener) => home.subscribe(() => listener(NO_HOME)),
      toldAt: home.getSnapshot,
    },
  });
  return {
    asOf: heard.getSnapshot,
    connect: (connected: boolean) => hear({ connected }),
    tell: () => home.publish(Date.now()),
  };
}

it('calls nothing old for ten seconds, then everything, until reports arrive again', () => {
  const { asOf, connect } = setUp();
  connect(false);
  vi.advanceTimersByTime(9_999);
  // An attempt that failed does not begin the ten seconds anew.
  connect(false);
  expect(asOf()).toBeNull();
  vi.advanceTimersByTime(1);
  expect(asOf()).toBe(1_000_000);
  connect(true);
  expect(asOf()).toBeNull();
  vi.advanceTimersByTime(60_000);
  expect(asOf()).toBeNull();
});

it('takes a home that was read meanwhile for as new as it is', () => {
  const { asOf, connect, tell } = setUp();
  connect(false);
  vi.advanceTimersByTime(30_000);
  tell();
  expect(asOf()).toBeNull();
  vi.advanceTimersByTime(10_000);
  expect(asOf()).toBe(1_030_000);
});

it('is not kept waiting by a clock that is set back', () => {
  const { asOf, connect } = setUp();
  connect(false);
  vi.setSystemTime(0);
  connect(false);
  vi.advanceTimersByTime(10_000);
  expect(asOf()).toBe(1_000_000);
});
