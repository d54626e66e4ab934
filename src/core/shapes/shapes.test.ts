import { describe, expect, it, vi } from 'vitest';
import { createGeneration } from './generation';
import { createQueue, createSingleFlight } from './queue';
import { insist } from './retry';
import { createShared } from './shared';
import { createStore } from './store';
import { until } from './until';

describe('store', () => {
  it('keeps telling the others when a listener fails, and ignores changes of the list meanwhile', () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const store = createStore(1);
    const late = vi.fn();
    store.subscribe(() => {
      store.subscribe(late);
      throw new Error('broken');
    });
    const heard = vi.fn();
    const stop = store.subscribe(heard);
    store.publish(2);
    stop();
    store.publish(3);
    expect(heard.mock.calls).toEqual([[2]]);
    expect(late.mock.calls).toEqual([[3]]);
    expect(store.getSnapshot()).toBe(3);
  });
});

describe('waiting for a store', () => {
  it.each([
    ['what was hoped for', {}, 0, [2, 3]],
    ['the time is over', { patience: 500 }, 500, [2]],
    ['nobody waits any longer', { signal: AbortSignal.abort() }, 0, []],
  ])('ends with %s, and leaves no listener', async (_, limits, after, news) => {
    vi.useFakeTimers();
    const store = createStore(1);
    const hear = vi.fn((value: number) => value === 3);
    const started = Date.now();
    const waiting = until(store, hear, limits).then(() => Date.now() - started);
    news.forEach(store.publish);
    await vi.runAllTimersAsync();
    expect(await waiting).toBe(after);
    hear.mockClear();
    store.publish(4);
    expect(hear).not.toHaveBeenCalled();
    vi.useRealTimers();
  });
});

it('what several share begins with the first of them and ends with the last', () => {
  const steps: string[] = [];
  const share = createShared(() => {
    steps.push('begin');
    return () => steps.push('end');
  });
  const endOld = share();
  const endNew = share();
  endOld();
  expect(steps).toEqual(['begin']);
  endNew();
  share();
  expect(steps).toEqual(['begin', 'end', 'begin']);
});

describe('queue', () => {
  it('runs one task after another, past a failure', async () => {
    const queue = createQueue();
    const order: string[] = [];
    const slow = queue.run(async () => {
      await Promise.resolve();
      order.push('slow');
      throw new Error('no space');
    });
    const next = queue.run(() => order.push('next'));
    await expect(slow).rejects.toThrow('no space');
    await next;
    await queue.settled();
    expect(order).toEqual(['slow', 'next']);
  });
});

describe('single flight', () => {
  it('joins the call under way and is free again after it, failed or not', async () => {
    const flight = createSingleFlight<string>();
    let fail = (_: Error) => {};
    const first = flight.run(() => new Promise((_, reject) => (fail = reject)));
    const second = vi.fn(() => Promise.resolve('second'));
    expect(flight.run(second)).toBe(first);
    fail(new Error('offline'));
    await expect(first).rejects.toThrow('offline');
    await expect(flight.run(second)).resolves.toBe('second');
    expect(second).toHaveBeenCalledTimes(1);
  });
});

describe('generation', () => {
  it('lets only the latest token hold', () => {
    const generation = createGeneration();
    const first = generation.next();
    const second = generation.next();
    expect([generation.isCurrent(first), generation.isCurrent(second)]).toEqual([false, true]);
  });
});

describe('insist', () => {
  it('tries with growing pauses until there is something', async () => {
    vi.useFakeTimers();
    const load = vi.fn<() => Promise<string>>().mockRejectedValue(new Error('lost'));
    const outcome = insist(load);
    await vi.advanceTimersByTimeAsync(2000 + 4000);
    expect(load).toHaveBeenCalledTimes(3);
    load.mockResolvedValue('texts');
    await vi.advanceTimersByTimeAsync(7999);
    expect(load).toHaveBeenCalledTimes(3);
    await vi.advanceTimersByTimeAsync(1);
    await expect(outcome).resolves.toBe('texts');
    vi.useRealTimers();
  });
});
