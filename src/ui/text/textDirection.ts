import type { TextStyle } from 'react-native';

export type TextDirection = 'rtl' | 'ltr' | 'auto';

// Hebrew to Mandaic with the Persian digits, and the presentation forms.
const RIGHT_TO_LEFT = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;
const LATIN = /[A-Za-z\u00C0-\u02AF]/;
const FIRST_STRONG = new RegExp(`${RIGHT_TO_LEFT.source}|${LATIN.source}`);

export type DirectedText = string | number | null | undefined;

/** The direction of a text, by the first letter that has one of its own. */
export function directionForText(text: DirectedText): TextDirection {
  const [letter] = FIRST_STRONG.exec(String(text ?? '')) ?? [];
  if (!letter) return 'auto';
  return RIGHT_TO_LEFT.test(letter) ? 'rtl' : 'ltr';
}

const STYLES: Record<TextDirection, TextStyle> = {
  rtl: { writingDirection: 'rtl', textAlign: 'right' },
  ltr: { writingDirection: 'ltr', textAlign: 'left' },
  auto: { writingDirection: 'auto' },
};

/** For names and values from outside, which may be in either script whatever the app's language. */
export const autoDirectionStyle = (text: DirectedText) => STYLES[directionForText(text)];

const PERSIAN_LETTER = /[\u0620-\u064A\u0671-\u06D3]/;

/**
 * A sentence of the app runs in the app's direction even when it begins with a name in the other
 * script. What holds no word of the app's language, such as a value with its unit, decides itself.
 */
export function directionOfSentence(text: string, rightToLeft: boolean): TextDirection {
  if (!(rightToLeft ? PERSIAN_LETTER : LATIN).test(text)) return 'auto';
  return rightToLeft ? 'rtl' : 'ltr';
}
