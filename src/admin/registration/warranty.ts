import type { Device } from '../../core/model/types';
import { gregorian, jalali } from '../../ui/datetime/calendars';

const DATE = /^(\d{4})-(\d{1,2})-(\d{1,2})/;
/** Such as "P24M", "P2Y" or "P1Y6M". */
const DURATION = /^P(?:(\d+)Y)?(?:(\d+)M)?(?:(\d+)W)?(?:(\d+)D)?$/;

/** Days are counted from 1970-01-01. */
export interface Warranty {
  start: number;
  end: number;
  isValid: boolean;
  /** Whole months from today on; the last weeks count as none. */
  monthsLeft: number;
}

/** The same day of a later month, or the last one where that month is shorter. */
function addMonths(day: number, count: number): number {
  const parts = gregorian.fromDay(day);
  const months = parts.year * 12 + parts.month - 1 + count;
  const year = Math.floor(months / 12);
  const month = (months % 12) + 1;
  return gregorian.toDay({
    year,
    month,
    day: Math.min(parts.day, gregorian.monthLength(year, month)),
  });
}

function startOf(date: unknown): number | null {
  const [, year, month, day] = (typeof date === 'string' && DATE.exec(date)) || [];
  if (!year) return null;
  const parts = { year: Number(year), month: Number(month), day: Number(day) };
  const start = gregorian.toDay(parts);
  // There is no 30th of February.
  return gregorian.fromDay(start).day === parts.day && parts.month <= 12 ? start : null;
}

/** Null without a day on which the device was unpacked. */
export function warrantyOf({ unpack_date, company }: Device, today: number): Warranty | null {
  const start = startOf(unpack_date);
  if (start === null) return null;
  const duration = company?.warranty_duration;
  const [, years = 0, months = 0, weeks = 0, days = 0] =
    (typeof duration === 'string' && DURATION.exec(duration)) || [];
  const end =
    addMonths(start, Number(years) * 12 + Number(months)) + Number(weeks) * 7 + Number(days);
  let monthsLeft = 0;
  while (addMonths(today, monthsLeft + 1) <= end) monthsLeft += 1;
  return { start, end, isValid: end > today, monthsLeft };
}

export function jalaliDate(day: number): string {
  const { year, month, day: ofMonth } = jalali.fromDay(day);
  return `${year}/${month}/${ofMonth}`;
}
