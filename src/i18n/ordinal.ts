import { localizeDigits } from './digits';
import { i18n } from './i18n';

/** The day of a month as a sentence names it: "3rd" in English, the bare number in Persian. */
export const localizeOrdinal = (day: number): string =>
  i18n.locale === 'en' ? englishOrdinal(day) : localizeDigits(day);

const ENGLISH_ENDINGS: Readonly<Partial<Record<number, string>>> = { 1: 'st', 2: 'nd', 3: 'rd' };

function englishOrdinal(day: number): string {
  const isTeen = day > 10 && day < 14;
  return `${day}${(!isTeen && ENGLISH_ENDINGS[day % 10]) || 'th'}`;
}
