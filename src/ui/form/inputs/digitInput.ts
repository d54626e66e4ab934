import { toAsciiDigits } from '../../../i18n/digits';

/** Digits typed on a Persian or Arabic keyboard, as the service reads them. */
export const numToEN = toAsciiDigits;

/** Local numbers are written with leading zeros that the service does not take. */
export function num0Drop(text: string): string {
  return text.replace(/^0+/, '');
}

/** Without the first zero. */
export const PHONE_NUMBER_LENGTH = 10;

/** What people put between the digits of a phone number, and marks of direction that come with a copy. */
const BETWEEN_DIGITS = /[\s()[\]./\-\u2010-\u2015\u200b-\u200f\u202a-\u202e\u2066-\u2069]/g;

/** The number as it is dialled within its country, also from a text that begins with the code of that country. */
export function localNumber(text: string, countryCode = ''): string {
  const code = countryCode.replace(/\D/g, '');
  const number = numToEN(text).replace(BETWEEN_DIGITS, '');
  if (code && number.startsWith(`+${code}`)) return num0Drop(number.slice(code.length + 1));
  const local = num0Drop(number);
  // Without a plus the code could be the beginning of the number itself.
  const rest = local.startsWith(code) ? num0Drop(local.slice(code.length)) : '';
  return local.length > PHONE_NUMBER_LENGTH && rest.length === PHONE_NUMBER_LENGTH ? rest : local;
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
