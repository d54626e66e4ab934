import { toAsciiDigits } from './digits';

/**
 * Folds what different keyboards write for the same word: Arabic yeh and kaf, vowel marks, joiners,
 * digits, full-width and upper-case letters.
 */
export function normalizeSearchText(value: string | number | null | undefined): string {
  // NFKC comes first: it turns presentation forms into the letters that the next steps look for.
  const text = String(value ?? '')
    .normalize('NFKC')
    .replace(/[\u064a\u0649]/g, '\u06cc')
    .replaceAll('\u0643', '\u06a9')
    .replace(/[\u064b-\u065f]|\u0670|\u200c|\u200d/g, '');
  return toAsciiDigits(text).toLocaleLowerCase().trim();
}

/** Whether every word of the query occurs somewhere in the text, in any order. */
export function matchesSearchText(
  text: string | number | null | undefined,
  query: string | number | null | undefined,
): boolean {
  const searched = normalizeSearchText(text);
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => searched.includes(word));
}
