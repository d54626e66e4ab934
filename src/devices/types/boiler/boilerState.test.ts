import { expect, it } from 'vitest';
import { boilerTargetPatch, readBoilerState } from './boilerState';

it.each<[unknown, number[]]>([
  [8, [4]],
  [1, [0]],
  [64, [3]],
  [16, [16]],
  [3, [0, 1]],
  [68, [9, 3]],
  [true, [0]],
  ['128', [8]],
  [0, []],
  [undefined, []],
  ['none', []],
])('reads the report %j as the faults %j', (fault, codes) => {
  expect(readBoilerState({ fault }).faults).toEqual(codes);
});

it.each<[unknown, boolean]>([
  [1, true],
  ['1', true],
  [true, true],
  [2, true],
  [0, false],
  ['0', false],
  [undefined, false],
  ['on', false],
])('reads %j as on: %s', (reported, isOn) => {
  const { power, winter } = readBoilerState({ power: reported, summer_winter: reported });
  expect([power, winter]).toEqual([isOn, isOn]);
});

it('knows no temperature that was not reported', () => {
  expect(readBoilerState({ temp_water: null, pressure: 'low', dtemp_water: 0 })).toMatchObject({
    waterTemperature: null,
    pressure: null,
    radiatorTarget: null,
    waterTarget: 0,
  });
});

it.each([
  ['water', 61, { dtemp_water: 60 }],
  ['water', 34, { dtemp_water: 35 }],
  ['water', 47.5, { dtemp_water: 48 }],
  ['radiator', 80, { dtemp_radiator: 80 }],
  ['radiator', 12, { dtemp_radiator: 30 }],
] as const)('asks for a %s target of %s with %j', (target, value, patch) => {
  expect(boilerTargetPatch(target, value)).toEqual(patch);
});
