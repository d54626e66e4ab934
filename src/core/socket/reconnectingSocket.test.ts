import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createFakeConnections } from './fakeConnections';
import { createReconnectingSocket } from './reconnectingSocket';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function start() {
  const network = createFakeConnections();
  const events = { onOpen: vi.fn(), onMessage: vi.fn(), onError: vi.fn(), onClose: vi.fn() };
  const socket = createReconnectingSocket('ws://service', events, network.open);
  return { network, events, socket, latest: () => network.all.at(-1)! };
}

/** Milliseconds until the next connection is opened. */
function waitForNext(all: readonly unknown[]): number {
  const before = all.length;
  const start = Date.now();
  while (all.length === before) vi.advanceTimersByTime(10);
  return Date.now() - start;
}

it('waits longer from try to try, up to 30 s, and starts anew after a stable connection', () => {
  const { network, latest, socket } = start();
  const delays = Array.from({ length: 12 }, () => {
    latest().end(1006);
    return waitForNext(network.all);
  });
  const [first = 0, second = 0] = delays;
  expect(first).toBeGreaterThanOrEqual(1000);
  expect(first).toBeLessThanOrEqual(4010);
  expect(second / first).toBeCloseTo(1.5, 1);
  expect(delays.at(-1)).toBe(30_000);
  expect(socket.retryCount()).toBe(12);
  latest().accept();
  vi.advanceTimersByTime(5000);
  expect(socket.retryCount()).toBe(0);
});

it('gives a silent service up after 10 s', () => {
  const { network, events } = start();
  vi.advanceTimersByTime(10_000);
  expect(events.onClose).toHaveBeenCalledWith(1006);
  expect(network.all[0]?.closed?.reason).toBe('timeout');
  waitForNext(network.all);
});

it('hears nothing more from a connection that it replaced or closed', async () => {
  const { network, events, socket, latest } = start();
  latest().accept();
  socket.renew(1000, 'renewed');
  expect(network.all[0]?.closed).toEqual({ code: 1000, reason: 'renewed' });
  await Promise.resolve();
  network.all[0]?.events.onMessage('late');
  expect(events.onClose).not.toHaveBeenCalled();
  expect(events.onMessage).not.toHaveBeenCalled();
  expect(() => socket.send('too early')).toThrow();
  latest().accept();
  socket.send('now');
  expect(latest().sent).toEqual(['now']);
  socket.close(1000, 'done');
  vi.advanceTimersByTime(100_000);
  expect(network.all).toHaveLength(2);
});

it('leaves nothing running when the platform refuses the address', () => {
  const open = vi.fn(() => {
    throw new SyntaxError('Invalid address');
  });
  const events = { onOpen: vi.fn(), onMessage: vi.fn(), onError: vi.fn(), onClose: vi.fn() };
  expect(() => createReconnectingSocket('ws://service', events, open)).toThrow();
  vi.advanceTimersByTime(100_000);
  expect(open).toHaveBeenCalledOnce();
  expect(events.onClose).not.toHaveBeenCalled();
});
