import { localizeDigits } from './digits';
import { i18n } from './i18n';

/** "The third": the day of a month, in words where the language writes it so. */
export function localizeOrdinal(day: number): string {
  if (i18n.locale === 'en') return englishOrdinal(day);
  return PERSIAN_ORDINALS[day - 1] ?? localizeDigits(day);
}

const ENGLISH_ENDINGS: Readonly<Partial<Record<number, string>>> = { 1: 'st', 2: 'nd', 3: 'rd' };

function englishOrdinal(day: number): string {
  const isTeen = day > 10 && day < 14;
  return `${day}${(!isTeen && ENGLISH_ENDINGS[day % 10]) || 'th'}`;
}

const PERSIAN_ORDINALS = [
  'اول',
  'دوم',
  'سوم',
  'چهارم',
  'پنجم',
  'ششم',
  'هفتم',
  'هشتم',
  'نهم',
  'دهم',
  'یازدهم',
  'دوازدهم',
  'سیزدهم',
  'چهاردهم',
  'پانزدهم',
  'شانزدهم',
  'هفدهم',
  'هجدهم',
  'نوزدهم',
  'بیستم',
  'بیست و یکم',
  'بیست و دوم',
  'بیست و سوم',
  'بیست و چهارم',
  'بیست و پنجم',
  'بیست و ششم',
  'بیست و هفتم',
  'بیست و هشتم',
  'بیست و نهم',
  'سی‌ام',
  'سی و یکم',
];
