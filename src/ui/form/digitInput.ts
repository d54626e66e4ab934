/** Digits typed on a Persian or Arabic keyboard, as the service reads them. */
export { toAsciiDigits as numToEN } from '../../i18n/digits';

/** Local numbers are written with leading zeros that the service does not take. */
export function num0Drop(text: string): string {
  return text.replace(/^0+/, '');
}
