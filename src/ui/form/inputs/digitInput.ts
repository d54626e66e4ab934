import { toAsciiDigits } from '../../../i18n/digits';

/** Digits typed on a Persian or Arabic keyboard, as the service reads them. */
export const numToEN = toAsciiDigits;

/** Local numbers are written with leading zeros that the service does not take. */
export function num0Drop(text: string): string {
  return text.replace(/^0+/, '');
}

/** What a field for digits keeps of typed, pasted or autofilled text. */
export function codeDigits(text: string, length: number): string {
  return numToEN(text)
    .replace(/[^0-9]/g, '')
    .slice(0, length);
}

/** What was put into a text that someone wrote over without deleting it first. */
export function addedText(text: string, before: string): string {
  let start = 0;
  while (start < before.length && text[start] === before[start]) start++;
  return text.slice(start, start + text.length - before.length);
}
