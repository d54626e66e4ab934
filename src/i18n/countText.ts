import { localizeNumber } from './digits';
import { i18n, type TextKey } from './i18n';

/** Keys that have a text for a single thing beside them, under the same name with "One". */
type CountedKey = { [Key in TextKey]: `${Key}One` extends TextKey ? Key : never }[TextKey];

/** "1 device", but "2 devices". */
export const countText = (key: CountedKey, count: number): string =>
  count === 1 ? i18n.t(`${key}One`) : i18n.t(key, { count: localizeNumber(count, 0) });
