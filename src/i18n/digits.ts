import { i18n, type LanguageCode } from './i18n';

const ZERO = { ascii: 0x30, persian: 0x6f0, arabicIndic: 0x660 };

// The signs that Persian writes numbers with; the mark keeps the minus in front of the digits.
const PERSIAN_SIGNS: Record<string, string> = { ',': '٬', '.': '٫', '-': '\u200e\u2212' };

const toPersianDigits = (text: string) =>
  text.replace(/[0-9]/g, (digit) => String.fromCharCode(ZERO.persian + Number(digit)));

/** The same text in the digits of the language: for times, dates, versions and serial numbers. */
export function localizeDigits(value: string | number, locale: LanguageCode = i18n.locale): string {
  return locale === 'fa' ? toPersianDigits(String(value)) : String(value);
}

/** What people type in Persian or Arabic digits, as the service and `Number` read it. */
export function toAsciiDigits(text: string): string {
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => {
    const code = digit.charCodeAt(0);
    const zero = code >= ZERO.persian ? ZERO.persian : ZERO.arabicIndic;
    return String.fromCharCode(ZERO.ascii + code - zero);
  });
}

// Building a format costs far more than using it, and cards write many numbers.
const formats = new Map<string, Intl.NumberFormat>();

function formatOf(maximumFractionDigits: number, minimumFractionDigits: number) {
  const key = `${minimumFractionDigits}-${maximumFractionDigits}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.NumberFormat('en-US', { minimumFractionDigits, maximumFractionDigits });
    formats.set(key, format);
  }
  return format;
}

/**
 * A quantity with the digits and separators of the language and no trailing zeros. Always formatted
 * in English first, since Persian formats differ between Android versions.
 */
export function localizeNumber(
  value: number,
  maximumFractionDigits = 1,
  locale: LanguageCode = i18n.locale,
): string {
  // Most are small whole numbers: the first screen needs no format for them.
  const isPlain = Number.isInteger(value) && Math.abs(value) < 1000;
  const english = isPlain ? String(value) : formatOf(maximumFractionDigits, 0).format(value);
  return localize(english, locale);
}

/** A reading with exactly so many fraction digits, so that it does not jump while it changes. */
export function localizeReading(
  value: number,
  fractionDigits: number,
  locale: LanguageCode = i18n.locale,
): string {
  return localize(formatOf(fractionDigits, fractionDigits).format(value), locale);
}

function localize(english: string, locale: LanguageCode): string {
  const text = english.replace(/^-(?=[0.]+$)/, '');
  if (locale !== 'fa') return text;
  return toPersianDigits(text.replace(/[,.-]/g, (sign) => PERSIAN_SIGNS[sign] ?? sign));
}

export const percentSign = (locale: LanguageCode = i18n.locale) => (locale === 'fa' ? '٪' : '%');
