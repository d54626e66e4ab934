import { i18n } from '../../i18n/i18n';
import {
  calendarPartsForDate,
  canonicalDateFromParts,
  clampCanonicalDate,
  daysInCalendarMonth,
  isPersianLocale,
  type CalendarParts,
} from './dateTimeValues';

export interface DateBounds {
  minimumDate?: string | null;
  maximumDate?: string | null;
}

/** Whether a month has dates that can be kept, and at least one of them within the bounds. */
export function isMonthShowable(
  { year, month }: Pick<CalendarParts, 'year' | 'month'>,
  { minimumDate, maximumDate }: DateBounds,
  locale: string,
): boolean {
  const lastDay = daysInCalendarMonth(year, month, locale);
  const first = canonicalDateFromParts({ year, month, day: 1 }, locale);
  const last = canonicalDateFromParts({ year, month, day: lastDay }, locale);
  if (!first || !last) return false;
  // Moving a date into the bounds leaves it alone unless they exclude it.
  return (
    clampCanonicalDate(last, minimumDate, null) === last &&
    clampCanonicalDate(first, null, maximumDate) === first
  );
}

/** The day, cut to its month and moved into the bounds. */
function nearestDate(
  { year, month, day }: CalendarParts,
  { minimumDate, maximumDate }: DateBounds,
  locale: string,
): string | null {
  const within = Math.min(day, daysInCalendarMonth(year, month, locale));
  const date = canonicalDateFromParts({ year, month, day: within }, locale);
  return date && clampCanonicalDate(date, minimumDate, maximumDate);
}

/** The date that choosing a month picks: null where none of its days may be chosen. */
export const dateInMonth = (parts: CalendarParts, bounds: DateBounds, locale: string) =>
  isMonthShowable(parts, bounds, locale) ? nearestDate(parts, bounds, locale) : null;

/** The date that typing a year picks: null where none of its days may be chosen. */
export function dateInYear(parts: CalendarParts, bounds: DateBounds, locale: string) {
  const date = nearestDate(parts, bounds, locale);
  return date && calendarPartsForDate(date, locale).year === parts.year ? date : null;
}

/** The typed year; null unless it is one from 1 to 9999. */
export function typedYear(text: string): number | null {
  const year = Number(text);
  return /^\d{1,4}$/.test(text) && year > 0 ? year : null;
}

export const MONTHS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12] as const;

/** Names a month of the calendar that belongs to the language. */
export function monthName(month: number): string {
  return i18n.t(`calendar.month.${MONTHS[month - 1]!}`);
}

const SUNDAY_TO_SATURDAY = [
  'Sunday',
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
] as const;

/** Names the weekdays, from the one on which a week begins. */
export function weekdayNames(locale: string) {
  const first = isPersianLocale(locale) ? 6 : 0;
  return [...SUNDAY_TO_SATURDAY.slice(first), ...SUNDAY_TO_SATURDAY.slice(0, first)];
}
