import { describe, expect, it } from 'vitest';
import type { RfCommand, SoravelEvent, SoravelRequest } from './soravelModel';
import { curtainColumns, directionRequest, missingCurtains, sweepProgress } from './soravelView';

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

describe('a press on a direction', () => {
  const learned = (...masks: number[]) => [...masks, ...Array<number>(32 - masks.length).fill(0)];
  const toAll = { action: 'send', curtain: 33, command: 'stop' } as const;

  it.each<
    [string, readonly number[], number, RfCommand, SoravelEvent | null, SoravelRequest | null]
  >([
    [
      'moves the chosen curtain',
      learned(7),
      1,
      'up',
      null,
      { ...toAll, curtain: 1, command: 'up' },
    ],
    ['that it has not learned does nothing', learned(4), 1, 'up', null, null],
    ['waits for what runs', learned(7), 1, 'up', sweep({}), null],
    ['stops all that move, whichever is chosen', learned(0, 7), 1, 'stop', sweep({}), toAll],
    [
      'ends a sweep that no "stop" can reach',
      learned(5),
      1,
      'stop',
      sweep({}),
      { action: 'cancel' },
    ],
    ['does not stop a lesson', learned(7), 1, 'stop', sweep({ action: 'learn', curtain: 1 }), null],
  ])('%s', (_, paired, selected, command, running, request) => {
    expect(directionRequest(paired, selected, command, running)).toEqual(request);
  });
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
