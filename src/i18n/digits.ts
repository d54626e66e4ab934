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

const formats = new Map<string, Intl.NumberFormat>();

/** Writes a number in English, with a comma for thousands. */
function write(value: number, maximumFractionDigits: number, minimumFractionDigits: number) {
  const plain = String(value);
  const fraction = /^-?\d{1,3}(?:\.(\d+))?$/.exec(plain);
  const digits = fraction?.[1]?.length ?? 0;
  // Building a format takes longer than drawing the card that shows the number, and few need one.
  if (fraction && digits >= minimumFractionDigits && digits <= maximumFractionDigits) return plain;
  const key = `${minimumFractionDigits}-${maximumFractionDigits}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.NumberFormat('en-US', { minimumFractionDigits, maximumFractionDigits });
    formats.set(key, format);
  }
  return format.format(value);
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
  return localize(write(value, maximumFractionDigits, 0), locale);
}

/** A reading with exactly so many fraction digits, so that it does not jump while it changes. */
export function localizeReading(
  value: number,
  fractionDigits: number,
  locale: LanguageCode = i18n.locale,
): string {
  return localize(write(value, fractionDigits, fractionDigits), locale);
}

function localize(english: string, locale: LanguageCode): string {
  const text = english.replace(/^-(?=[0.]+$)/, '');
  if (locale !== 'fa') return text;
  return toPersianDigits(text.replace(/[,.-]/g, (sign) => PERSIAN_SIGNS[sign] ?? sign));
}

export const percentSign = (locale: LanguageCode = i18n.locale) => (locale === 'fa' ? '٪' : '%');
