import { expect, it } from 'vitest';
import { createDeviceCommandLifecycle } from './deviceCommandLifecycle';

it('runs one command a key and refuses a second one', () => {
  const commands = createDeviceCommandLifecycle();
  const first = commands.begin(3, { value: 1 }, {})!;
  expect(commands.begin('3', { value: 0 }, {})).toBeNull();
  expect(commands.begin(4, {}, {})).not.toBeNull();
  expect(commands.active()).toContain(first);
  expect(first.payload).toEqual({ value: 1 });
});

it('keeps the first ending, aborts the send and frees the key', () => {
  const commands = createDeviceCommandLifecycle();
  const operation = commands.begin('a', {}, {})!;
  const result = commands.complete(operation, 'failed', { reason: 'unavailable' });
  expect(result).toMatchObject({ status: 'failed', reason: 'unavailable' });
  expect(operation.controller.signal.aborted).toBe(true);
  expect(commands.complete(operation, 'acknowledged')).toBeNull();
  expect(commands.result('a')).toBe(result);
  commands.begin('a', {}, {});
  expect(commands.result('a')).toBeNull();
});
