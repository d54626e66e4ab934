import { expect, it } from 'vitest';
import { localizeDigits, localizeNumber, localizeReading, toAsciiDigits } from './digits';
import { matchesSearchText, normalizeSearchText } from './searchText';

it('swaps nothing but the digits', () => {
  expect(localizeDigits('09:41, 5.7.6', 'fa')).toBe('۰۹:۴۱, ۵.۷.۶');
  expect(localizeDigits(1250, 'en')).toBe('1250');
  expect(toAsciiDigits('۰٩a۱٠5')).toBe('09a105');
});

it.each([
  [1234567.25, 1, '1,234,567.3', '۱٬۲۳۴٬۵۶۷٫۳'],
  [0.125, 2, '0.13', '۰٫۱۳'],
  [3.1, 2, '3.1', '۳٫۱'],
  [1500.5, 0, '1,501', '۱٬۵۰۱'],
  [-5, 1, '-5', '\u200e\u2212۵'],
  [-0.04, 1, '0', '۰'],
])('writes %d with %d fraction digits', (value, digits, english, persian) => {
  expect(localizeNumber(value, digits, 'en')).toBe(english);
  expect(localizeNumber(value, digits, 'fa')).toBe(persian);
});

it('writes short numbers as the long way does', () => {
  for (const value of [0, 7, 22.4, 22.45, 999, 999.96, 1000, -3.5, 1e-7, 0.1 + 0.2]) {
    for (const digits of [0, 1, 2]) {
      const format = { minimumFractionDigits: digits, maximumFractionDigits: digits };
      expect(localizeReading(value, digits, 'en')).toBe(value.toLocaleString('en-US', format));
    }
  }
});

it('keeps the fraction digits of a reading', () => {
  expect(localizeReading(1500, 2, 'en')).toBe('1,500.00');
  expect(localizeReading(21.06, 1, 'fa')).toBe('۲۱٫۱');
  expect(localizeReading(-0.01, 1, 'en')).toBe('0.0');
});

it.each([
  ['Arabic and Persian letters', 'كليد', 'کلید'],
  ['a joiner inside a word', 'خانه\u200cها', 'خانهها'],
  ['a blank in place of the joiner', 'خانه\u200cها', 'خانه ها'],
  ['digits of three keyboards', 'پله ۱۲', '١٢'],
  ['ASCII digits', 'پله 12', '۱۲'],
  ['vowel marks', 'پَذیرایی', 'پذیرایی'],
  ['presentation forms', '\ufef3', '\u06cc'],
  ['full-width and upper-case letters', 'ＬＥＤ lamp', ' led '],
  ['words in another order', 'kitchen lamp', 'lamp kit'],
  ['nothing', 'lamp', '  '],
])('finds %s', (_, text, query) => {
  expect(matchesSearchText(text, query)).toBe(true);
});

it('wants every word of the query', () => {
  expect(matchesSearchText('kitchen lamp', 'lamp hall')).toBe(false);
  expect(matchesSearchText(null, 'lamp')).toBe(false);
  expect(normalizeSearchText(null)).toBe('');
});
