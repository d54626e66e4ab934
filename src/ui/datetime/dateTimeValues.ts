import { localizeDigits } from '../../i18n/digits';
import { type CalendarParts, gregorian, jalali, weekdayOf } from './calendars';

/*
 * Dates are kept as "YYYY-MM-DD", always Gregorian, so that they compare as texts. Times are kept
 * as "HH:MM:SS" with an offset that is carried along and never applied. What people see follows
 * their language: the Jalali calendar and Persian digits, or the Gregorian one.
 */

type Text = string | null | undefined;

export type { CalendarParts };

export interface CalendarCell {
  /** The day's number in the calendar of the language. */
  day: number;
  canonical: string;
}

export interface TimeParts {
  hour: number;
  minute: number;
}

export interface ParsedTime extends TimeParts {
  /** False: the text held no time, and these are the hour and minute of now. */
  valid: boolean;
}

export function isPersianLocale(locale: Text): boolean {
  return (locale ?? '').toLowerCase().startsWith('fa');
}

const calendarOf = (locale: Text) => (isPersianLocale(locale) ? jalali : gregorian);

export function localizeDateTimeDigits(
  value: string | number | null | undefined,
  locale: Text,
): string {
  return localizeDigits(value ?? '', isPersianLocale(locale) ? 'fa' : 'en');
}

const two = (value: number) => String(value).padStart(2, '0');

const dateText = ({ year, month, day }: CalendarParts, separator: string) =>
  [String(year).padStart(4, '0'), two(month), two(day)].join(separator);

const exists = ({ year, month, day }: CalendarParts, calendar: typeof gregorian) =>
  [year, month, day].every(Number.isInteger) &&
  month >= 1 &&
  month <= 12 &&
  day >= 1 &&
  day <= calendar.monthLength(year, month);

function parseDate(value: Text): CalendarParts | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(value ?? '');
  if (!match) return null;
  const parts = { year: Number(match[1]), month: Number(match[2]), day: Number(match[3]) };
  return exists(parts, gregorian) ? parts : null;
}

export function isCanonicalDate(value: Text): value is string {
  return parseDate(value) !== null;
}

/** The day of a moment in the time zone of the phone. */
export function localDate(time: Date): string {
  const parts = { year: time.getFullYear(), month: time.getMonth() + 1, day: time.getDate() };
  return dateText(parts, '-');
}

/** Today by the clock and the time zone of the phone. */
export const todayDate = () => localDate(new Date());

const partsOf = (canonical: CalendarParts, locale: Text) =>
  calendarOf(locale).fromDay(gregorian.toDay(canonical));

/** Empty when there is no date. */
export function formatPickerDate(date: Text, locale: Text): string {
  const parsed = parseDate(date);
  return parsed ? localizeDateTimeDigits(dateText(partsOf(parsed, locale), '/'), locale) : '';
}

/** Today's parts when there is no date. */
export function calendarPartsForDate(date: Text, locale: Text): CalendarParts {
  return partsOf(parseDate(date) ?? parseDate(todayDate())!, locale);
}

/** Null for days that do not exist and for years that do not have four digits. */
export function canonicalDateFromParts(parts: CalendarParts, locale: Text): string | null {
  const calendar = calendarOf(locale);
  if (parts.year < 1000 || parts.year > 9999 || !exists(parts, calendar)) return null;
  const date = dateText(gregorian.fromDay(calendar.toDay(parts)), '-');
  // The last Jalali years reach beyond the Gregorian year 9999.
  return isCanonicalDate(date) ? date : null;
}

export function daysInCalendarMonth(year: number, month: number, locale: Text): number {
  return calendarOf(locale).monthLength(year, month);
}

/** Keeps the day where the new month has it. */
export function shiftCalendarMonth(
  { year, month, day }: CalendarParts,
  delta: number,
  locale: Text,
): CalendarParts {
  const index = year * 12 + month - 1 + delta;
  const shifted = { year: Math.floor(index / 12), month: (((index % 12) + 12) % 12) + 1 };
  const length = daysInCalendarMonth(shifted.year, shifted.month, locale);
  return { ...shifted, day: Math.max(1, Math.min(day || 1, length)) };
}

/** Whole weeks; null stands for the places before the first and after the last day. */
export function calendarMonthGrid(
  { year, month }: Pick<CalendarParts, 'year' | 'month'>,
  locale: Text,
): (CalendarCell | null)[] {
  const calendar = calendarOf(locale);
  if (!canonicalDateFromParts({ year, month, day: 1 }, locale)) return [];
  const before =
    (weekdayOf(calendar.toDay({ year, month, day: 1 })) - calendar.firstWeekday + 7) % 7;
  const length = calendar.monthLength(year, month);
  return Array.from({ length: Math.ceil((before + length) / 7) * 7 }, (_, place) => {
    const day = place - before + 1;
    const canonical = canonicalDateFromParts({ year, month, day }, locale);
    return canonical ? { day, canonical } : null;
  });
}

/** A bound that is no date is no bound; both ends belong to the range. */
export function dateWithinBounds(date: Text, minimum?: Text, maximum?: Text): boolean {
  return (
    isCanonicalDate(date) &&
    !(isCanonicalDate(minimum) && date < minimum) &&
    !(isCanonicalDate(maximum) && date > maximum)
  );
}

/** Today stands in for a missing date. */
export function clampCanonicalDate(date: Text, minimum?: Text, maximum?: Text): string {
  let clamped = isCanonicalDate(date) ? date : todayDate();
  if (isCanonicalDate(minimum) && clamped < minimum) clamped = minimum;
  if (isCanonicalDate(maximum) && clamped > maximum) clamped = maximum;
  return clamped;
}

const OFFSET = /(?:Z|[+-]\d{2}:\d{2})$/;
const TIME = /^(\d{2}):(\d{2})(?::\d{2})?(?:Z|[+-]\d{2}:\d{2})?$/;

export function parseTimeValue(value: Text): ParsedTime {
  const match = TIME.exec(value ?? '');
  const [hour, minute] = [Number(match?.[1]), Number(match?.[2])];
  if (match && hour < 24 && minute < 60) return { hour, minute, valid: true };
  const now = new Date();
  return { hour: now.getHours(), minute: now.getMinutes(), valid: false };
}

/** Keeps the offset with which `previous` ends; without one the phone's own is written. */
export function buildTimeValue(hour: number, minute: number, previous?: Text): string | null {
  const inRange = (value: number, end: number) =>
    Number.isInteger(value) && value >= 0 && value < end;
  if (!inRange(hour, 24) || !inRange(minute, 60)) return null;
  return `${two(hour)}:${two(minute)}:00${OFFSET.exec(previous ?? '')?.[0] ?? localOffset()}`;
}

function localOffset(): string {
  // `getTimezoneOffset` counts the minutes back to UTC.
  const minutes = -new Date().getTimezoneOffset();
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${two(Math.floor(size / 60))}:${two(size % 60)}`;
}

/** Empty when there is no time. */
export function formatPickerTime(value: Text, locale: Text): string {
  const { hour, minute, valid } = parseTimeValue(value);
  return valid ? localizeDateTimeDigits(`${two(hour)}:${two(minute)}`, locale) : '';
}

const MINUTES_OF_DAY = 24 * 60;

/** Goes round at midnight; minutes carry into the hour. */
export function stepTimeParts(
  hour: number,
  minute: number,
  unit: 'hour' | 'minute',
  delta: number,
): TimeParts {
  const moved = hour * 60 + minute + delta * (unit === 'hour' ? 60 : 1);
  const ofDay = ((moved % MINUTES_OF_DAY) + MINUTES_OF_DAY) % MINUTES_OF_DAY;
  return { hour: Math.floor(ofDay / 60), minute: ofDay % 60 };
}
