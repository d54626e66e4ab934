import { expect, it } from 'vitest';
import { snapToStep, valueAfterKey } from './sliderValue';

const heating = { minimumValue: 5.5, maximumValue: 30, step: 0.1 };

it('stops only at steps of the range', () => {
  const odd = { minimumValue: 5, maximumValue: 30, step: 10 };
  expect([5.84, 5.86, 0, 99].map((value) => snapToStep(value, heating))).toEqual([
    5.8, 5.9, 5.5, 30,
  ]);
  expect([9, 11, 29].map((value) => snapToStep(value, odd))).toEqual([5, 15, 25]);
});

it('follows the keyboard within the range', () => {
  const after = (key: string) => valueAfterKey(key, 29.5, heating);
  expect(['ArrowUp', 'ArrowLeft', 'PageUp', 'PageDown', 'Home', 'End', 'a'].map(after)).toEqual([
    29.6,
    29.4,
    30,
    27,
    5.5,
    30,
    null,
  ]);
});

it('lets a screen reader get through a long range and never stand still in a short one', () => {
  const level = { minimumValue: 0, maximumValue: 100, step: 1 };
  const fan = { minimumValue: 0, maximumValue: 4, step: 1 };
  expect([valueAfterKey('increment', 43, level), valueAfterKey('decrement', 3, fan)]).toEqual([
    48, 2,
  ]);
});
