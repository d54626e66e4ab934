import { expect, it } from 'vitest';
import type { SoravelEvent } from './soravelModel';
import { curtainColumns, missingCurtains, sweepProgress } from './soravelView';

const sweep = (fields: Partial<SoravelEvent>): SoravelEvent => ({
  action: 'send',
  status: 'sending',
  curtain: 33,
  command: 'up',
  missing: [],
  version: 1,
  ...fields,
});

it('gives the curtains as many columns as the window has room for', () => {
  const columns = [389, 390, 759, 760, 999, 1000].map(curtainColumns);
  expect(columns).toEqual([3, 4, 4, 6, 6, 8]);
});

it.each([
  ['half way', { loop: 2, loops: 3, processed: 16, total: 32 }, '2/3 16/32 0.5'],
  ['before the first report', {}, '1/3 0/32 0'],
  ['beyond the end', { loop: 9, loops: 3, processed: 99, total: 32 }, '9/3 32/32 1'],
  ['of nothing', { total: 0 }, '1/3 0/0 0'],
])('a sweep %s', (_, fields, expected) => {
  const { loop, loops, processed, total, fraction } = sweepProgress(sweep(fields))!;
  expect(`${loop}/${loops} ${processed}/${total} ${fraction}`).toBe(expected);
});

it('shows progress only while all curtains move', () => {
  expect(sweepProgress(sweep({ curtain: 3 }))).toBeNull();
  expect(sweepProgress(sweep({ status: 'success' }))).toBeNull();
});

it('names the curtains that were missed, where such are', () => {
  const missing = [3, 40, 7];
  expect(missingCurtains(sweep({ status: 'partial_success', missing }))).toEqual([3, 7]);
  expect(missingCurtains(sweep({ status: 'success', missing }))).toEqual([]);
});
