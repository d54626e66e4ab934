/** The six or eight digits of a hex colour; null for any other notation. */
function hexDigits(value: string): string | null {
  const digits = value.trim().replace(/^#/, '');
  if (!/^(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.test(digits)) return null;
  return digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
}

/**
 * Brand colours come with 3, 6 or 8 digits and blanks around them. The result has six digits, or
 * eight where the colour has an alpha of its own; other notations only lose the blanks.
 */
export function normalizeColor(value: string): string {
  const digits = hexDigits(value);
  return digits ? `#${digits}` : value.trim();
}

/**
 * The hex colour with this alpha, 0 to 255, in place of its own. Never append an alpha as text: the
 * colour may already have one.
 */
export function withAlpha(color: string, alpha: number): string {
  const digits = hexDigits(color);
  return digits ? `#${digits.slice(0, 6)}${toHex(alpha)}` : color.trim();
}

const toHex = (byte: number) => Math.round(byte).toString(16).padStart(2, '0').toUpperCase();

type Rgb = readonly [red: number, green: number, blue: number];
type Hsl = readonly [hue: number, saturation: number, lightness: number];

// All parts of a colour are fractions from 0 to 1.
function parseRgb(value: string): Rgb | null {
  const digits = hexDigits(value);
  if (!digits) return null;
  const channel = (at: number) => parseInt(digits.slice(at, at + 2), 16) / 255;
  return [channel(0), channel(2), channel(4)];
}

function rgbToHsl([red, green, blue]: Rgb): Hsl {
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const delta = max - min;
  const lightness = (max + min) / 2;
  if (delta === 0) return [0, 0, lightness];
  const saturation = delta / (lightness > 0.5 ? 2 - max - min : max + min);
  if (max === red) {
    return [((green - blue) / delta + (green < blue ? 6 : 0)) / 6, saturation, lightness];
  }
  const sector = max === green ? (blue - red) / delta + 2 : (red - green) / delta + 4;
  return [sector / 6, saturation, lightness];
}

function hslToRgb([hue, saturation, lightness]: Hsl): Rgb {
  const high =
    lightness < 0.5
      ? lightness * (1 + saturation)
      : lightness + saturation - lightness * saturation;
  const low = 2 * lightness - high;
  const channel = (turn: number) => {
    const at = (turn + 1) % 1;
    if (at < 1 / 6) return low + (high - low) * 6 * at;
    if (at < 1 / 2) return high;
    if (at < 2 / 3) return low + (high - low) * (2 / 3 - at) * 6;
    return low;
  };
  return [channel(hue + 1 / 3), channel(hue), channel(hue - 1 / 3)];
}

function luminance(color: Rgb): number {
  // The threshold of WCAG 2.0; later editions say 0.04045.
  const linear = (channel: number) =>
    channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  const [red, green, blue] = color;
  return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
}

function contrast(one: Rgb, other: Rgb): number {
  const [a, b] = [luminance(one), luminance(other)];
  return (Math.max(a, b) + 0.05) / (Math.min(a, b) + 0.05);
}

/** `color` as long as large text in it can be read on the background, else `otherwise`. */
export function readableOn(background: string, color: string, otherwise: string): string {
  const [behind, text] = [parseRgb(background), parseRgb(color)];
  return behind && text && contrast(behind, text) < 3 ? otherwise : color;
}

/** What small text needs, and a little more for a tinted ground behind it. */
const TEXT_CONTRAST = 5;

/** The colour, as far darker or lighter as small text in it must be to be read on the background. */
export function textTone(background: string, color: string): string {
  const [behind, own] = [parseRgb(background), parseRgb(color)];
  if (!behind || !own || contrast(behind, own) >= TEXT_CONTRAST) return color;
  const [hue, saturation, start] = rgbToHsl(own);
  const step = luminance(behind) > 0.18 ? -LIGHTNESS_STEP : LIGHTNESS_STEP;
  let text = own;
  for (
    let lightness = start + step;
    lightness > 0 && lightness < 1 && contrast(behind, text) < TEXT_CONTRAST;
    lightness += step
  ) {
    text = hslToRgb([hue, saturation, lightness]);
  }
  return toColor(text);
}

const toColor = (color: Rgb) => `#${color.map((channel) => toHex(channel * 255)).join('')}`;

/** Whichever of two text colours stands out more from the background. */
export function clearerOn(background: string, one: string, other: string): string {
  const [behind, a, b] = [parseRgb(background), parseRgb(one), parseRgb(other)];
  return behind && a && b && contrast(behind, a) < contrast(behind, b) ? other : one;
}

const DARK_BACKGROUND = '#0b0f14';
const LIGHTNESS_STEP = 0.02;
const MAX_LIGHTNESS = 0.98;
const MAX_STEPS = 40;

export interface DarkColorOptions {
  background?: string;
  /** Percent. */
  targetLightness?: number;
  /** How far the lightness moves towards the target, 0 to 1. */
  lightnessBlend?: number;
  /** Percent. */
  maxSaturation?: number;
  /** Contrast ratio with the background. */
  minContrast?: number;
}

/**
 * Lightens and desaturates a colour until it reads well on a dark background. What is no hex colour
 * comes back as it is.
 */
export function adjustColorForDark(value: string, options: DarkColorOptions = {}): string {
  const {
    background = DARK_BACKGROUND,
    targetLightness = 62,
    lightnessBlend = 0.75,
    maxSaturation = 70,
    minContrast = 4.5,
  } = options;
  const color = parseRgb(value);
  if (!color) return value;
  const behind = parseRgb(background) ?? parseRgb(DARK_BACKGROUND)!;

  const [hue, ownSaturation, ownLightness] = rgbToHsl(color);
  const saturation = Math.min(ownSaturation, maxSaturation / 100);
  let lightness = ownLightness + (targetLightness / 100 - ownLightness) * lightnessBlend;
  let adjusted = hslToRgb([hue, saturation, lightness]);
  for (
    let step = 0;
    step < MAX_STEPS && lightness < MAX_LIGHTNESS && contrast(adjusted, behind) < minContrast;
    step += 1
  ) {
    lightness = Math.min(lightness + LIGHTNESS_STEP, MAX_LIGHTNESS);
    adjusted = hslToRgb([hue, saturation, lightness]);
  }
  return toColor(adjusted);
}
