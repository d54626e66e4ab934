import type { PlainTextKey } from '../../i18n/i18n';
import { type Rgb, rgbToHsv } from './hsv';

/** Where each name ends, around the circle of colours. */
const HUES: readonly (readonly [end: number, name: PlainTextKey])[] = [
  [15, 'color.red'],
  [42, 'color.orange'],
  [68, 'color.yellow'],
  [160, 'color.green'],
  [195, 'color.turquoise'],
  [255, 'color.blue'],
  [290, 'color.purple'],
  [345, 'color.pink'],
];

export function hueNameKey(hue: number): PlainTextKey {
  return HUES.find(([end]) => hue <= end)?.[1] ?? 'color.red';
}

/** Purity in percent under which people call a light white. */
const WHITE = 15;

export function colorNameKey(color: Rgb): PlainTextKey {
  const { hue, saturation } = rgbToHsv(color);
  return saturation < WHITE ? 'color.white' : hueNameKey(hue);
}
