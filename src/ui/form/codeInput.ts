import { numToEN } from './digitInput';

/** What a code field keeps of typed, pasted or autofilled text. */
export function codeDigits(text: string, length: number): string {
  return numToEN(text)
    .replace(/[^0-9]/g, '')
    .slice(0, length);
}
