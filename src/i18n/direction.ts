import { i18n } from './i18n';

/*
 * The toolkit itself always lays out from left to right; whatever depends on the reading direction
 * asks here. Each answer holds for the language at the time of the call.
 */

export function isRTL(): boolean {
  return (i18n.locale || 'fa').startsWith('fa');
}

/** The right-to-left choice comes first. */
export function select<Rtl, Ltr>(rtlValue: Rtl, ltrValue: Ltr): Rtl | Ltr {
  return isRTL() ? rtlValue : ltrValue;
}

export const row = () => select('row-reverse', 'row');
export const rowReverse = () => select('row', 'row-reverse');

export const textStart = () => select('right', 'left');
export const textEnd = () => select('left', 'right');

/** For `alignItems` of a column and `alignSelf` of its children. */
export const alignStart = () => select('flex-end', 'flex-start');
export const alignEnd = () => select('flex-start', 'flex-end');

export const marginStart = (n: number) => select({ marginRight: n }, { marginLeft: n });
export const marginEnd = (n: number) => select({ marginLeft: n }, { marginRight: n });
export const paddingStart = (n: number) => select({ paddingRight: n }, { paddingLeft: n });
export const paddingEnd = (n: number) => select({ paddingLeft: n }, { paddingRight: n });

export const direction = {
  isRTL,
  row,
  rowReverse,
  textStart,
  textEnd,
  alignStart,
  alignEnd,
  select,
  marginStart,
  marginEnd,
  paddingStart,
  paddingEnd,
};

/** For a row whose order means something in itself: a value and its unit, minus and plus. */
export const ltrLayout = Object.freeze({ direction: 'ltr' } as const);
