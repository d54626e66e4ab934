import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createClock } from './clock.ts';

const START = Date.parse('2026-01-01T00:00:00Z');
const DAY_MS = 86_400_000;

beforeEach(() => {
  vi.useFakeTimers({ now: START });
});
afterEach(() => {
  vi.useRealTimers();
});

function start() {
  const clock = createClock();
  const log: [name: string, at: number][] = [];
  const note = (name: string) => () => {
    log.push([name, clock.now() - START]);
  };
  return { clock, log, note };
}

test('by itself it runs everything in its order, past a failure', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { clock, log, note } = start();
  clock.after(200, note('late'));
  clock.after(100, () => {
    throw new Error('broken');
  });
  clock.after(100, note('same time'));
  clock.after(50, note('early'));
  clock.after(150, note('cancelled')).cancel();
  vi.advanceTimersByTime(1000);
  expect(log).toEqual([
    ['early', 50],
    ['same time', 100],
    ['late', 200],
  ]);
});

test('waits longer than a timer of the platform can', () => {
  const { clock, log, note } = start();
  clock.after(60 * DAY_MS, note('in March'));
  vi.advanceTimersByTime(59 * DAY_MS);
  expect(log).toEqual([]);
  vi.advanceTimersByTime(DAY_MS);
  expect(log).toEqual([['in March', 60 * DAY_MS]]);
});

test('moved on, it runs what falls due on the way at its own time, and goes on from there', () => {
  const { clock, log, note } = start();
  clock.after(300, () => {
    note('first')();
    clock.after(300, note('second'));
    clock.after(900, note('third'));
  });
  clock.advance(1000);
  vi.advanceTimersByTime(200);
  expect(log).toEqual([
    ['first', 300],
    ['second', 600],
    ['third', 1200],
  ]);
  clock.after(10, note('forgotten'));
  clock.reset();
  vi.advanceTimersByTime(1000);
  expect(log).toHaveLength(3);
  expect(clock.now()).toBe(Date.now());
});
