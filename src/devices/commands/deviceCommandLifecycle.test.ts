import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createDeviceCommandLifecycle } from './deviceCommandLifecycle';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('runs one command a key and refuses a second one', () => {
  const commands = createDeviceCommandLifecycle();
  const first = commands.begin(3, { value: 1 }, {})!;
  expect(commands.begin('3', { value: 0 }, {})).toBeNull();
  expect(commands.begin(4, {}, {})).not.toBeNull();
  expect(commands.current(3)).toBe(first);
  expect(first.payload).toEqual({ value: 1 });
});

it('keeps the first ending, aborts the send and frees the key', () => {
  const commands = createDeviceCommandLifecycle();
  const operation = commands.begin('a', {}, {})!;
  const result = commands.complete(operation, 'failed', { reason: 'unavailable' });
  expect(result).toMatchObject({ status: 'failed', reason: 'unavailable' });
  expect(operation.controller.signal.aborted).toBe(true);
  expect(commands.complete(operation, 'acknowledged')).toBeNull();
  expect(commands.transition(operation, 'sent')).toBe(false);
  expect(commands.result('a')).toBe(result);
  commands.begin('a', {}, {});
  expect(commands.result('a')).toBeNull();
});

it('lets only the last timer of a running command fire', () => {
  const commands = createDeviceCommandLifecycle();
  const operation = commands.begin('a', {}, {})!;
  const replaced = vi.fn();
  const last = vi.fn();
  commands.schedule(operation, 10, replaced);
  commands.schedule(operation, 5000, last);
  vi.advanceTimersByTime(4999);
  expect(last).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(last).toHaveBeenCalledExactlyOnceWith(operation);
  expect(replaced).not.toHaveBeenCalled();

  commands.schedule(operation, 10, replaced);
  expect(commands.cancelAll()).toMatchObject([
    { status: 'cancelled', reason: 'ownership-changed' },
  ]);
  vi.runAllTimers();
  expect(replaced).not.toHaveBeenCalled();
});
