import { expect, it } from 'vitest';
import { directionForText } from './textDirection';

it.each([
  ['چراغ hall', 'rtl'],
  ['Hall چراغ', 'ltr'],
  ['23.5 °C', 'ltr'],
  ['۲۳', 'rtl'],
  ['23 — 24', 'auto'],
  ['😀 lamp', 'ltr'],
  ['É', 'ltr'],
  ['× چراغ', 'ltr'],
  ['Ω', 'auto'],
  ['\uFEFF12', 'auto'],
  [42, 'auto'],
  [null, 'auto'],
])('reads %j as %s', (text, direction) => {
  expect(directionForText(text)).toBe(direction);
});
