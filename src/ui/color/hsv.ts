/** Whole numbers from 0 to 255. */
export interface Rgb {
  red: number;
  green: number;
  blue: number;
}

/** How people look for a colour: which one (0 to 360), how pure and how bright (0 to 100). */
export interface Hsv {
  hue: number;
  saturation: number;
  value: number;
}

export function rgbToHsv({ red, green, blue }: Rgb): Hsv {
  const high = Math.max(red, green, blue);
  const range = high - Math.min(red, green, blue);
  return {
    hue: range === 0 ? 0 : (60 * sector(high, range, { red, green, blue }) + 360) % 360,
    saturation: high === 0 ? 0 : (100 * range) / high,
    value: (100 * high) / 255,
  };
}

function sector(high: number, range: number, { red, green, blue }: Rgb): number {
  if (high === red) return (green - blue) / range;
  return high === green ? 2 + (blue - red) / range : 4 + (red - green) / range;
}

export function hsvToRgb({ hue, saturation, value }: Hsv): Rgb {
  const part = (offset: number) => {
    const turn = (offset + hue / 60) % 6;
    const fall = Math.max(0, Math.min(turn, 4 - turn, 1));
    return Math.round(2.55 * value * (1 - (saturation / 100) * fall));
  };
  return { red: part(5), green: part(3), blue: part(1) };
}

export const rgbText = ({ red, green, blue }: Rgb) => `rgb(${red}, ${green}, ${blue})`;
