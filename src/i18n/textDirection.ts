export type TextDirection = 'rtl' | 'ltr' | 'auto';

// Hebrew to Mandaic with the Persian digits, and the presentation forms.
const RIGHT_TO_LEFT = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;
const LATIN = 'A-Za-z\\u00C0-\\u02AF';
const FIRST_STRONG = new RegExp(`${RIGHT_TO_LEFT.source}|[${LATIN}]`);

export type DirectedText = string | number | null | undefined;

/** The direction of a text, by the first letter that has one of its own. */
export function directionForText(text: DirectedText): TextDirection {
  const [letter] = FIRST_STRONG.exec(String(text ?? '')) ?? [];
  if (!letter) return 'auto';
  return RIGHT_TO_LEFT.test(letter) ? 'rtl' : 'ltr';
}

const PERSIAN = '\\u0620-\\u064A\\u0671-\\u06D3';
const LEFT_TO_RIGHT_MARK = '\u200E';
const RIGHT_TO_LEFT_MARK = '\u200F';

/** Holds words of its own language, but begins with a letter or a mark of the other script. */
const beginsForeign = (own: string, ownMark: string, other: string, otherMark: string) =>
  new RegExp(`^[^${own}${ownMark}]*[${other}${otherMark}][^]*[${own}]`);

const SENTENCES = {
  fa: {
    foreign: beginsForeign(PERSIAN, RIGHT_TO_LEFT_MARK, LATIN, LEFT_TO_RIGHT_MARK),
    mark: RIGHT_TO_LEFT_MARK,
  },
  en: {
    foreign: beginsForeign(LATIN, LEFT_TO_RIGHT_MARK, PERSIAN, RIGHT_TO_LEFT_MARK),
    mark: LEFT_TO_RIGHT_MARK,
  },
};

/**
 * Every text on the screen runs by its first letter, as names must. A sentence of the app runs as its
 * language does, also when it begins with a name in the other script: an invisible mark leads it then.
 */
export function asSentence(text: string, language: keyof typeof SENTENCES): string {
  const { foreign, mark } = SENTENCES[language];
  return foreign.test(text) ? mark + text : text;
}

const IN_BOTH_SCRIPTS = new RegExp(`[${PERSIAN}][^]*[${LATIN}]|[${LATIN}][^]*[${PERSIAN}]`);

/** For a name within a sentence: one in both scripts keeps the order of its own words. */
export const asInserted = (value: string): string =>
  IN_BOTH_SCRIPTS.test(value) ? `\u2068${value}\u2069` : value;
