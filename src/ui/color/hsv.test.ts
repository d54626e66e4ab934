import { expect, it } from 'vitest';
import { hsvToRgb, rgbToHsv } from './hsv';

it.each([
  [
    { red: 255, green: 170, blue: 80 },
    { hue: 31, saturation: 69, value: 100 },
  ],
  [
    { red: 0, green: 128, blue: 128 },
    { hue: 180, saturation: 100, value: 50 },
  ],
  [
    { red: 255, green: 0, blue: 64 },
    { hue: 345, saturation: 100, value: 100 },
  ],
  [
    { red: 90, green: 90, blue: 90 },
    { hue: 0, saturation: 0, value: 35 },
  ],
  [
    { red: 0, green: 0, blue: 0 },
    { hue: 0, saturation: 0, value: 0 },
  ],
])('sees %j as %j', (rgb, hsv) => {
  const found = rgbToHsv(rgb);
  expect(Object.values(found).map(Math.round)).toEqual(Object.values(hsv));
  expect(hsvToRgb(found)).toEqual(rgb);
});

it('brings every colour back as it was', () => {
  for (let at = 0; at < 256 ** 3; at += 4099) {
    const rgb = { red: at >> 16, green: (at >> 8) & 255, blue: at & 255 };
    expect(hsvToRgb(rgbToHsv(rgb))).toEqual(rgb);
  }
});
