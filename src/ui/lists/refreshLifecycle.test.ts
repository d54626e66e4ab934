import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createRefreshLifecycle } from './refreshLifecycle';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function startedWith(onRefresh: () => Promise<unknown>) {
  const onCancel = vi.fn();
  const lifecycle = createRefreshLifecycle({ onRefresh, onCancel });
  const result = lifecycle.refresh();
  return { lifecycle, result, onCancel, state: lifecycle.getSnapshot };
}

const taking = (milliseconds: number) => () =>
  new Promise((resolve) => setTimeout(() => resolve('done'), milliseconds));
const never = () => new Promise(() => {});

it('shows the spinner long enough to be seen, and lets a second pull join the first', async () => {
  const onRefresh = vi.fn(taking(100));
  const { lifecycle, result, state } = startedWith(onRefresh);
  expect(lifecycle.refresh()).toBe(result);
  await vi.advanceTimersByTimeAsync(349);
  expect(state()).toEqual({ refreshing: true, refreshKey: 0 });
  await vi.advanceTimersByTimeAsync(1);
  expect(state()).toEqual({ refreshing: false, refreshKey: 1 });
  await expect(result).resolves.toBe('done');
  expect(onRefresh).toHaveBeenCalledOnce();
});

it('gives up a reload that never ends', async () => {
  const { result, onCancel, state } = startedWith(never);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onCancel.mock.calls).toEqual([['timeout']]);
  expect(state()).toEqual({ refreshing: false, refreshKey: 1 });
  await expect(result).resolves.toEqual({ ok: false, timedOut: true });
});

it('ends at once when cancelled, and the late end of the old reload changes nothing', async () => {
  const { lifecycle, onCancel, state } = startedWith(taking(1000));
  await vi.advanceTimersByTimeAsync(500);
  expect(lifecycle.cancel('blurred')).toBe(true);
  expect(lifecycle.cancel()).toBe(false);
  expect(onCancel.mock.calls).toEqual([['blurred']]);
  expect(state().refreshing).toBe(false);

  void lifecycle.refresh();
  await vi.advanceTimersByTimeAsync(700);
  expect(state()).toEqual({ refreshing: true, refreshKey: 1 });
});

it('sends nothing when cancelled in the same turn', async () => {
  const onRefresh = vi.fn(taking(10));
  const { lifecycle, result } = startedWith(onRefresh);
  lifecycle.cancel();
  await vi.runAllTimersAsync();
  await expect(result).resolves.toEqual({ ok: false, cancelled: true });
  expect(onRefresh).not.toHaveBeenCalled();
});

it('hands on an exception as a result', async () => {
  const exception = new Error('broken');
  const { result, state } = startedWith(() => Promise.reject(exception));
  await vi.runAllTimersAsync();
  await expect(result).resolves.toEqual({ ok: false, exception });
  expect(state().refreshing).toBe(false);
});
