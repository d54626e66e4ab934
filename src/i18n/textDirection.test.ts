import { expect, it } from 'vitest';
import { i18n } from './i18n';
import { joinParts } from './joinParts';
import { localeStore } from './localeStore';
import { asSentence, directionForText } from './textDirection';

it.each([
  ['چراغ hall', 'rtl'],
  ['Hall چراغ', 'ltr'],
  ['23.5 °C', 'ltr'],
  ['۲۳', 'rtl'],
  ['23 — 24', 'auto'],
  ['😀 lamp', 'ltr'],
  ['É', 'ltr'],
  ['× چراغ', 'ltr'],
  ['Ω', 'auto'],
  ['\uFEFF12', 'auto'],
  [42, 'auto'],
  [null, 'auto'],
])('reads %j as %s', (text, direction) => {
  expect(directionForText(text)).toBe(direction);
});

const RTL = '\u200F';
const LTR = '\u200E';

it.each([
  ['fa', 'Villa بارگذاری نشد.', RTL],
  ['fa', '\u200E−۵ درجه', RTL],
  ['fa', 'خانهٔ Villa', ''],
  ['en', 'ویلا could not be loaded.', LTR],
  ['en', 'Loading ویلا', ''],
  // No word of the language: a name, or a value with its unit.
  ['fa', 'Villa', ''],
  ['fa', '۲۳ °C', ''],
  ['en', 'اتاق', ''],
] as const)(
  'leads a sentence in %s by a mark where its first letter misleads: %s',
  (to, text, mark) => {
    expect(asSentence(text, to)).toBe(mark + text);
  },
);

it('keeps the words of a name in both scripts in their order, inside a sentence too', () => {
  localeStore.setLocale('fa');
  expect(i18n.t('home.familySwitchingMessage', { family: 'ویلای TV' })).toContain(
    ' \u2068ویلای TV\u2069…',
  );
  localeStore.setLocale('en');
  expect(joinParts('آباژور', 'اتاق TV بچه‌ها')).toBe(`${LTR}آباژور · \u2068اتاق TV بچه‌ها\u2069`);
});
