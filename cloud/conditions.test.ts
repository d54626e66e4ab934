import type { Predicate } from './records.ts';
import { expect, test } from 'vitest';
import { fires } from './conditions.ts';

const large = 12345678901234567890n;

test.each<[op: Predicate['op'], val: Predicate['val'], before: unknown, after: unknown, boolean]>([
  ['==', 1, 0, 1, true],
  ['==', true, 0, 1, true],
  ['==', 1, false, true, true],
  ['!=', 1, 1, 2, true],
  ['!=', 'day', 'day', 'night', true],
  ['!=', 1, 1, 'unknown', true],
  ['>', 20, 20, 20.5, true],
  ['>', 20, 19, 20, false],
  ['>=', 20, 19, 20, true],
  ['<', 17, 17, 16.9, true],
  ['<', 17, 18, 17, false],
  ['<=', 17, 18, 17, true],
  ['>', 20, 21, 22, false],
  ['>', String(large), large, large + 1n, true],
  ['>', String(large), large - 1n, large, false],
  ['>', 'b', 1, 2, false],
])('%s %j from %s to %s: %s', (op, val, before, after, expected) => {
  const predicate = { key: 'value', op, val };
  expect(fires(predicate, { value: before }, { value: after })).toBe(expected);
});
