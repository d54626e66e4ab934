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

interface Script {
  /** Its letters, as the inside of a class of characters. */
  letters: string;
  /** Invisible, and taken for such a letter. */
  mark: string;
}
const PERSIAN: Script = { letters: '\\u0620-\\u064A\\u0671-\\u06D3', mark: '\u200F' };
const ENGLISH: Script = { letters: LATIN, mark: '\u200E' };

/** Finds texts with words of their own language that begin with a letter, or a mark, of the other script. */
const misleading = (own: Script, other: Script) =>
  new RegExp(`^[^${own.letters}${own.mark}]*[${other.letters}${other.mark}][^]*[${own.letters}]`);

const SENTENCES = {
  fa: { isMisleading: misleading(PERSIAN, ENGLISH), mark: PERSIAN.mark },
  en: { isMisleading: misleading(ENGLISH, PERSIAN), mark: ENGLISH.mark },
};

/**
 * Every text on the screen runs by its first letter, as names must. A sentence of the app runs as its
 * language does, also when it begins with a name in the other script: an invisible mark leads it then.
 */
export function asSentence(text: string, language: keyof typeof SENTENCES): string {
  const { isMisleading, mark } = SENTENCES[language];
  return isMisleading.test(text) ? mark + text : text;
}

const IN_BOTH_SCRIPTS = new RegExp(
  `[${PERSIAN.letters}][^]*[${LATIN}]|[${LATIN}][^]*[${PERSIAN.letters}]`,
);

/** For a name within a sentence: one in both scripts keeps the order of its own words. */
export const asInserted = (value: string): string =>
  IN_BOTH_SCRIPTS.test(value) ? `\u2068${value}\u2069` : value;
