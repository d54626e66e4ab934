import { expect, it } from 'vitest';
import { hotelTargetPatch, readHotelState } from './hotelState';

it.each<[unknown, string[], number]>([
  [0, ['1', '2', 'bed 1'], 1],
  [1, ['1', '2', 'bed 1', 'bed 2'], 1],
  ['2', ['1', '2', '3', '4', 'bed 1', 'bed 2'], 2],
  [3, ['1', '2'], 1],
  [undefined, ['1', '2'], 1],
])('a room of type %j has the lights %j and %i thermostats', (room_type, names, climates) => {
  const state = readHotelState({ room_type });
  expect(
    state.lights.map(({ isBedside, number }) => `${isBedside ? 'bed ' : ''}${number}`),
  ).toEqual(names);
  expect(state.lights.map(({ key }) => key)).toEqual(names.map((_, at) => `switch_ch${at + 1}`));
  expect(state.climates).toHaveLength(climates);
});

it('reads flags in every form, and no temperature that is missing', () => {
  const state = readHotelState({ switch_ch1: 1, switch_ch2: 'x', term1_fan: 2, term1_mode: false });
  expect(state.lights.map(({ active }) => active)).toEqual([true, false]);
  expect(state.climates).toEqual([
    { index: 1, temperature: null, target: null, fan: true, heating: false },
  ]);
});

it.each([
  [36, 35],
  [9, 10],
  [41, 35],
  [23.4, 23],
])('asks for %s °C with %i', (target, sent) => {
  expect(hotelTargetPatch(2, target)).toEqual({ term2_dtemp: sent });
});
