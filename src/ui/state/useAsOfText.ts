import { useHomeAsOf } from '../../core/family/useLiveHome';
import { useStore } from '../../core/shapes/useStore';
import { lastHeard } from '../../core/socket/lastHeard';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';

/**
 * From when the devices on the screen are: those that the last run left, or all of them once no reports
 * have arrived for a while. Null while they are as they are shown.
 */
export function useAsOf(): number | null {
  const heard = useStore(lastHeard);
  return useHomeAsOf() ?? heard;
}

/** The same in words. Whatever shows devices says this. */
export function useAsOfText(): string | null {
  const asOf = useAsOf();
  return asOf === null ? null : describe(asOf);
}

function describe(asOf: number): string {
  const then = new Date(asOf);
  if (then.toDateString() !== new Date().toDateString()) return i18n.t('home.shownAsOfBefore');
  const clock = [then.getHours(), then.getMinutes()].map((part) => String(part).padStart(2, '0'));
  return i18n.t('home.shownAsOf', { time: localizeDigits(clock.join(':')) });
}
