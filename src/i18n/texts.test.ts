import { describe, expect, it } from 'vitest';
import { en } from './texts/en';
import { fa } from './texts/fa';
import { panelTexts } from './texts/panel';

type Table = { readonly [name: string]: string | boolean | Table };

function textsOf(table: Table, path = ''): [key: string, text: string][] {
  return Object.entries(table).flatMap(([name, value]): [string, string][] => {
    if (typeof value === 'boolean') return [];
    if (typeof value === 'string') return [[path + name, value]];
    return textsOf(value, `${path}${name}.`);
  });
}

const english = new Map(textsOf(en));
const persian = new Map(textsOf(fa));
for (const [key, [inEnglish, inPersian]] of Object.entries(panelTexts)) {
  english.set(`panel.${key}`, inEnglish);
  persian.set(`panel.${key}`, inPersian);
}

const parametersOf = (text: string | undefined) => text?.match(/%\{\w+\}/g)?.toSorted() ?? [];

/** The texts, as "key: text", in which the pattern is found. */
const textsWith = (texts: Map<string, string>, pattern: RegExp) =>
  [...texts].filter(([, text]) => pattern.test(text)).map(([key, text]) => `${key}: ${text}`);

describe('both tables', () => {
  it('take the same parameters', () => {
    for (const [key, text] of english) {
      expect([key, parametersOf(persian.get(key))]).toEqual([key, parametersOf(text)]);
    }
  });

  it('leave no text empty but the end of the English agreement sentence', () => {
    expect(textsWith(english, /^\s*$/)).toEqual(['auth.agreementOf: ']);
    expect(textsWith(persian, /^\s*$/)).toEqual([]);
  });

  it('end in a blank only where something is appended', () => {
    for (const texts of [english, persian]) {
      const keys = [...texts].filter(([, text]) => text !== text.trim()).map(([key]) => key);
      expect(keys.toSorted()).toEqual(['app.version', 'soravel.numberSeparator']);
    }
  });

  it.each([
    'home.deviceCountOne',
    'home.registration.about.warrantyMonthsLeftOne',
    'products.categoriesCountOne',
    'products.productsCountOne',
    'calendar.nextInMinute',
    'calendar.nextInHour',
    'calendar.nextInDay',
  ])('%s names the one thing itself', (key) => {
    expect(english.get(key)).toMatch(/^[^%]*\b1\b[^%]*$/);
    expect(persian.get(key)).toMatch(/^[^%]*۱[^%]*$/);
  });
});

// Fixed texts, which people know. A new one says "home".
const SAY_FAMILY = [
  'account.qrCodeHint',
  'confirm.deleteFamily',
  'confirm.deleteFamilyTitle',
  'confirm.leaveFamily',
  'confirm.leaveFamilyTitle',
  'confirm.makeAdmin',
  'confirm.removeMember',
  'confirm.removeMemberTitle',
  'home.familyCreate',
  'home.familyPickerHint',
  'home.familySetting',
  'home.noFamiliesCTA',
  'home.noFamiliesTitle',
  'home.registration.about.family',
];

it('speaks of a home, not of a family', () => {
  const keys = [...english]
    .filter(([, text]) => /\bfamil/i.test(text.replace(/%\{\w+\}/g, '')))
    .map(([key]) => key);
  expect(keys.toSorted()).toEqual(SAY_FAMILY);
});

describe('Persian writing', () => {
  // What is left once parameters and the names of audio formats are out of the way.
  const written = new Map(
    [...persian].map(([key, text]) => [key, text.replace(/%\{\w+\}|MP3|M4A/g, '·')]),
  );

  it.each([
    ['digits', /[0-9٠-٩]/],
    ['Arabic yeh or kaf', /[يىك]/],
    ['English punctuation', /[%?,;"]/],
    ['three dots for an ellipsis', /\.\.\./],
    // Within a sentence it would jump to the left of the number: a mark in front keeps it.
    ['percent sign on the left', /(?<![\u200e۰-۹·])[۰-۹·]+٪/],
    ['stray blanks', / {2}| [،؛؟.:!»]|« |\u200c[\s.،؛:]|\s\u200c/],
  ])('has no foreign %s', (_, pattern) => {
    expect(textsWith(written, pattern)).toEqual([]);
  });

  it.each([
    ['a blank before a plural', / ها(ی|یی|یم|یتان|یشان)?(?![\p{L}\u200c])/u],
    [
      'a plural joined on',
      /(?<!\p{L})(?!تنها|انتها|نهایی)\p{L}*[بپتجچحخسشصضطعغفقکگلمنهی]ها(ی|یی)?(?!\p{L})/u,
    ],
    ['a blank after می or نمی', /(?<!\p{L})ن?می /u],
    ['a verb joined to می', /(?<!\p{L})ن?می(شو|کن|توان|باش|ده|گیر|خواه|مان|رو|رس|بین|زن|آی)/u],
    ['a blank in a comparison', / تر(ین)?(?!\p{L})/u],
    ['به روز for به‌روز', /به روز|بروزرسانی/],
    ['a blank before an ending', /ه (ای|ام|اند|ایم|اید)(?!\p{L})/u],
    [
      'a compound with a blank',
      /وای فای|گیت وی|نرم افزار|پیش فرض|(?<!\p{L})(دست کم|به (طور|موقع|صورت)) /u,
    ],
  ])('misses no half-space: %s', (_, pattern) => {
    expect(textsWith(written, pattern)).toEqual([]);
  });
});
