import { expect, it } from 'vitest';
import { changedRgbFields, colorOf, normalizeRgbData } from './rgbState';

const orange = { value: 1, red: 255, green: 128, blue: 0, brightness: 70 };

it('reads what is broken as unknown, and what is too much as the most', () => {
  expect(
    normalizeRgbData({ value: true, red: 300, green: '128', blue: '', brightness: -1 }),
  ).toEqual({ value: 1, red: 255, green: 128, blue: null, brightness: 0 });
  expect(normalizeRgbData({}).value).toBeNull();
  expect(colorOf(normalizeRgbData({ ...orange, blue: null }))).toBeNull();
});

it.each([
  ['the opacity alone', orange, { opacity: 40 }, { brightness: 40 }],
  ['the colour', orange, { red: 0, blue: 9 }, { red: 0, blue: 9 }],
  ['nothing', orange, {}, null],
  // The strip's own 300 was shown as 255.
  ['what was out of range', { ...orange, red: 300 }, { blue: 1 }, { red: 255, blue: 1 }],
])('sends %s', (_, data, change, sent) => {
  const picked = colorOf(normalizeRgbData(data));
  expect(picked && changedRgbFields({ ...picked, ...change }, data)).toEqual(sent);
});
