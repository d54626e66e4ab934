import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey, type TextKey } from '../../i18n/i18n';
import { localizeOrdinal } from '../../i18n/ordinal';
import { MONTHS, weekdayNames } from '../../ui/datetime/calendarPage';
import { gregorian, weekdayOf } from '../../ui/datetime/calendars';
import { formatPickerDate } from '../../ui/datetime/dateTimeValues';
import type { IconName } from '../../ui/text/AppIcon';
import { dateOf, dayOf, timeOf, type ZonedTime } from './moment';
import { REPEAT } from './scene';

/** How often a time trigger can run. */
export interface RepeatOption {
  readonly repeat: number;
  readonly icon: IconName;
  readonly label: PlainTextKey;
  readonly description: Extract<TextKey, `scenes.trigger${string}Desc`>;
}

const DAILY: RepeatOption = {
  repeat: REPEAT.DAILY,
  icon: 'replay',
  label: 'scenes.daily',
  description: 'scenes.triggerDailyDesc',
};

export const REPEAT_OPTIONS: readonly RepeatOption[] = [
  {
    repeat: REPEAT.ONCE,
    icon: 'event',
    label: 'scenes.triggerOnce',
    description: 'scenes.triggerOnceDesc',
  },
  DAILY,
  {
    repeat: REPEAT.WEEKLY,
    icon: 'date-range',
    label: 'scenes.weekly',
    description: 'scenes.triggerWeeklyDesc',
  },
  {
    repeat: REPEAT.MONTHLY,
    icon: 'calendar-today',
    label: 'scenes.monthly',
    description: 'scenes.triggerMonthlyDesc',
  },
  {
    repeat: REPEAT.YEARLY,
    icon: 'cake',
    label: 'scenes.yearly',
    description: 'scenes.triggerYearlyDesc',
  },
];

/** A repeat that this app does not know yet counts as a daily one. */
export const repeatOptionOf = (repeat: number): RepeatOption =>
  REPEAT_OPTIONS.find((option) => option.repeat === repeat) ?? DAILY;

/**
 * In a sentence, when it runs. The service repeats by the months and years of the Gregorian calendar,
 * so Persian names the day of that one, too. Later runs keep to the day of the next one.
 */
export function describeRepeat(
  { repeat, description }: RepeatOption,
  start: ZonedTime,
  next = start,
): string {
  const { month, day } = gregorian.fromDay(dayOf(dateOf(next)));
  const sentence = i18n.t(description, {
    date: formatPickerDate(dateOf(start), i18n.locale),
    time: localizeDigits(timeOf(start).slice(0, 5)),
    weekday: i18n.t(`calendar.weekday.${weekdayNames('en')[weekdayOf(dayOf(dateOf(start)))]!}`),
    dayOrdinal: localizeOrdinal(day),
    monthDay: i18n.t('calendar.monthDayFormat', {
      month: i18n.t(`calendar.gregorianMonth.${MONTHS[month - 1]!}`),
      day: localizeDigits(day),
    }),
  });
  const isMissedSometimes =
    repeat === REPEAT.MONTHLY ? day > 28 : repeat === REPEAT.YEARLY && month === 2 && day > 28;
  return isMissedSometimes ? `${sentence} ${i18n.t('scenes.triggerShortMonth')}` : sentence;
}
