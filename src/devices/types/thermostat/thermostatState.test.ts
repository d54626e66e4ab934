import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { isStep, mayStep, nextFan, readThermostatState, targetPatch } from './thermostatState';

it.each([
  [15, null, 16],
  [35, 34, null],
  [24, 23, 25],
  [10, null, 15],
  [40, 35, null],
  [null, null, null],
])('from a target of %s the buttons ask for %s and %s', (target, less, more) => {
  const asked = ([-1, 1] as const).map((direction) => targetPatch(target, direction));
  expect(asked).toEqual([less, more].map((dtemp) => dtemp && { dtemp }));
  expect(mayStep(target, -1)).toBe(less !== null);
  expect(mayStep(target, 1)).toBe(more !== null);
});

it.each([
  [25, -1],
  [23, 1],
  [24, 0],
  [null, 0],
])('a command for 24 while %s is reported came from the button %i', (target, direction) => {
  expect(isStep(target, -1, { dtemp: 24 })).toBe(direction === -1);
  expect(isStep(target, 1, { dtemp: 24 })).toBe(direction === 1);
});

it.each<[PlainRecord, boolean, number | null]>([
  [{ temp: '22.5', dtemp: 23, mode: 0, fan: 0 }, true, 22.5],
  [{ dtemp: 23, mode: 0, fan: 0 }, true, null],
  [{ temp: 'hot', dtemp: 23, mode: '1', fan: 0 }, false, null],
  [{ temp: 0, dtemp: 23, mode: 1, fan: 5 }, false, 0],
  [{ temp: 20, mode: 1, fan: 2 }, false, 20],
])('%j can be commanded: %s', (data, isComplete, temperature) => {
  expect(readThermostatState(data)).toMatchObject({ isComplete, temperature });
});

it('goes round the settings of the fan', () => {
  expect([0, 1, 2, 3, 4].map(nextFan)).toEqual([1, 2, 3, 4, 0]);
});
