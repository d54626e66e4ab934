import { useHomeAsOf } from '../../core/family/useLiveHome';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';

/**
 * From when the home on the screen is, while it is the one that the last run left; null once the service
 * has told of it. Whatever shows its devices says this.
 */
export function useAsOfText(): string | null {
  const asOf = useHomeAsOf();
  return asOf === null ? null : describe(asOf);
}

function describe(asOf: number): string {
  const then = new Date(asOf);
  if (then.toDateString() !== new Date().toDateString()) return i18n.t('home.shownAsOfBefore');
  const clock = [then.getHours(), then.getMinutes()].map((part) => String(part).padStart(2, '0'));
  return i18n.t('home.shownAsOf', { time: localizeDigits(clock.join(':')) });
}
