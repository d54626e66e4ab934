/** A day by its numbers in some calendar; months and days count from 1. */
export interface CalendarParts {
  year: number;
  month: number;
  day: number;
}

/** Days are counted from 1970-01-01, without hours or time zones. */
export interface Calendar {
  toDay: (parts: CalendarParts) => number;
  fromDay: (day: number) => CalendarParts;
  monthLength: (year: number, month: number) => number;
  /** Sunday is 0, Saturday 6. */
  firstWeekday: number;
}

const DAY_MS = 86_400_000;

/** Sunday is 0, Saturday 6. 1970-01-01 was a Thursday. */
export function weekdayOf(day: number): number {
  return (((day + 4) % 7) + 7) % 7;
}

/** The day that the clock shows here. */
export function dayOfDate(date: Date): number {
  return gregorianToDay({
    year: date.getFullYear(),
    month: date.getMonth() + 1,
    day: date.getDate(),
  });
}

function gregorianToDay({ year, month, day }: CalendarParts): number {
  const date = new Date(0);
  // `Date.UTC` would read the years 0 to 99 as 1900 to 1999.
  date.setUTCFullYear(year, month - 1, day);
  return date.getTime() / DAY_MS;
}

export const gregorian: Calendar = {
  toDay: gregorianToDay,
  fromDay(day) {
    const date = new Date(day * DAY_MS);
    return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1, day: date.getUTCDate() };
  },
  monthLength: (year, month) =>
    gregorianToDay({ year, month: month + 1, day: 1 }) - gregorianToDay({ year, month, day: 1 }),
  firstWeekday: 0,
};

/** 1 Farvardin of the year 1. */
const JALALI_START = -492_268;

/*
 * Leap years follow each other in a pattern of 33 years, except that the new year of these comes a
 * day earlier. `Intl` knows the same table, but the one of older phones does not, so dates would
 * differ between two phones of a home.
 */
const EARLY_YEARS = new Set([
  1503, 1602, 1635, 1668, 1701, 1734, 1767, 1800, 1833, 1866, 1899, 1932, 1965, 1998, 2031, 2060,
  2064, 2097, 2130, 2159, 2163, 2192, 2196, 2225, 2229, 2258, 2262, 2291, 2295, 2324, 2328, 2357,
  2361, 2390, 2394, 2423, 2427, 2456, 2460, 2489, 2493, 2522, 2526, 2555, 2559, 2588, 2592, 2621,
  2625, 2654, 2658, 2687, 2691, 2720, 2724, 2749, 2753, 2757, 2782, 2786, 2790, 2819, 2823, 2848,
  2852, 2856, 2881, 2885, 2889, 2914, 2918, 2922, 2947, 2951, 2955, 2980, 2984, 2988,
]);

function jalaliNewYear(year: number): number {
  const leapDays = Math.floor((8 * year + 21) / 33);
  return JALALI_START + 365 * (year - 1) + leapDays - (EARLY_YEARS.has(year) ? 1 : 0);
}

/** Six months of 31 days, then months of 30. */
function jalaliDaysBefore(month: number): number {
  return month <= 7 ? 31 * (month - 1) : 30 * (month - 1) + 6;
}

export const jalali: Calendar = {
  toDay: ({ year, month, day }) => jalaliNewYear(year) + jalaliDaysBefore(month) + day - 1,
  fromDay(day) {
    // 33 years have 12053 days; the estimate is off by one year at most.
    let year = Math.floor((33 * (day - JALALI_START) + 3) / 12_053) + 1;
    if (day < jalaliNewYear(year)) year -= 1;
    else if (day >= jalaliNewYear(year + 1)) year += 1;
    const rest = day - jalaliNewYear(year);
    const month = rest < 186 ? Math.floor(rest / 31) + 1 : Math.floor((rest - 6) / 30) + 1;
    return { year, month, day: rest - jalaliDaysBefore(month) + 1 };
  },
  monthLength(year, month) {
    const start = jalaliNewYear(year) + jalaliDaysBefore(month);
    const next =
      month === 12 ? jalaliNewYear(year + 1) : jalaliNewYear(year) + jalaliDaysBefore(month + 1);
    return next - start;
  },
  firstWeekday: 6,
};
