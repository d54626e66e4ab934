import { localizeNumber, percentSign } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { asSentence } from '../../i18n/textDirection';

/** Left-to-right mark. */
const LRM = '\u200e';

export const joinParts = (...parts: readonly (string | false | null | undefined)[]): string =>
  asSentence(parts.filter(Boolean).join(' · '), i18n.locale);

/** A value with its sign and unit, which a Persian sentence would put on the wrong sides. */
export const keepOrder = (value: string): string => LRM + value + LRM;

/** A number with the unit that follows it, which brings its own blank where it needs one. */
export const withUnit = (value: number, unit: string): string =>
  keepOrder(localizeNumber(value, 2) + (unit === '%' ? percentSign() : unit));

/** What an element of a scene does or waits for, in one line. */
export interface Description {
  readonly text: string;
  /** It will do nothing, or not what it was made for, unless someone sees to it. */
  readonly hasWarning: boolean;
}
