import { expect, it } from 'vitest';
import { dimmerBrightnessPatch, readDimmerState } from './dimmerState';

it.each<[unknown, number | null, number]>([
  [55.5, 56, 56],
  [140, 100, 100],
  ['30', 30, 30],
  [undefined, null, 0],
  ['', null, 0],
])('reads a brightness of %j', (brightness, shown, sliderValue) => {
  expect(readDimmerState({ brightness })).toMatchObject({ brightness: shown, sliderValue });
});

it('is on for any number but 0', () => {
  const on = [1, true, '1', 2, 0, false, '', null, 'on'].map(
    (value) => readDimmerState({ value }).active,
  );
  expect(on).toEqual([true, true, true, true, false, false, false, false, false]);
});

it('sends whole percents', () => {
  expect([42.6, -1, 101].map(dimmerBrightnessPatch)).toEqual(
    [43, 0, 100].map((brightness) => ({ brightness })),
  );
});
