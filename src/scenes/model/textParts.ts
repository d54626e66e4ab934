import { localizeNumber, percentSign } from '../../i18n/digits';

/** Left-to-right mark. */
const LRM = '\u200e';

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
