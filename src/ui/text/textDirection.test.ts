import { expect, it } from 'vitest';
import { directionForText, directionOfSentence } from './textDirection';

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

it('keeps a sentence in the direction of the app, whatever name it begins with', () => {
  expect(directionOfSentence('Villa بارگذاری نشد.', true)).toBe('rtl');
  expect(directionOfSentence('ویلا could not be loaded.', false)).toBe('ltr');
  const values = ['۲۳ °C', '−۵', 'Villa'];
  expect(values.map((value) => directionOfSentence(value, true))).toEqual(['auto', 'auto', 'auto']);
});
