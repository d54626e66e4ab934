import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  buildTimeValue,
  calendarMonthGrid,
  calendarPartsForDate,
  canonicalDateFromParts,
  clampCanonicalDate,
  dateWithinBounds,
  formatPickerDate,
  formatPickerTime,
  isCanonicalDate,
  isPersianLocale,
  parseTimeValue,
  shiftCalendarMonth,
  stepTimeParts,
  todayDate,
} from './dateTimeValues';

const parts = (year: number, month: number, day: number) => ({ year, month, day });

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Tehran');
  vi.useFakeTimers({ now: new Date('2026-02-10T21:45:00Z') });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('dates', () => {
  it.each([
    ['2024-02-29', true],
    ['2023-02-29', false],
    ['2024-13-01', false],
    ['2024-00-10', false],
    ['2024-2-9', false],
    ['2024-02-09 ', false],
    ['2024-02-09\n', false],
    ['۲۰۲۴-۰۲-۰۹', false],
    ['0000-01-01', true],
    ['', false],
    [undefined, false],
  ])('takes %j as a date: %s', (text, valid) => expect(isCanonicalDate(text)).toBe(valid));

  it.each([
    ['2024-03-24', 'fa', '۱۴۰۳/۰۱/۰۵'],
    ['2024-03-24', 'en', '2024/03/24'],
    ['2024-03-24', '', '2024/03/24'],
    ['soon', 'fa', ''],
  ])('writes %s in "%s" as %s', (date, locale, text) =>
    expect(formatPickerDate(date, locale)).toBe(text),
  );

  it.each([
    [parts(1403, 12, 30), 'fa', '2025-03-20'],
    [parts(1402, 12, 30), 'fa', null],
    [parts(2024, 2, 29), 'en', '2024-02-29'],
    [parts(2024, 13, 1), 'en', null],
    [parts(2024, 1, 0), 'en', null],
    [parts(2024, 1, 1.5), 'en', null],
    [parts(999, 1, 1), 'en', null],
    [parts(999, 1, 1), 'fa', null],
    [parts(9999, 1, 1), 'fa', null],
  ])('keeps %j in %s as %s', (day, locale, date) =>
    expect(canonicalDateFromParts(day, locale)).toBe(date),
  );

  it('reads today from the clock and time zone of the phone', () => {
    expect(todayDate()).toBe('2026-02-11');
    expect(calendarPartsForDate('', 'fa-IR')).toEqual(parts(1404, 11, 22));
    expect(isPersianLocale('FA')).toBe(true);
  });

  it.each([
    [parts(2024, 1, 31), 1, 'en', parts(2024, 2, 29)],
    [parts(1403, 1, 31), -1, 'fa', parts(1402, 12, 29)],
    [parts(2024, 12, 5), 1, 'en', parts(2025, 1, 5)],
    [parts(2024, 1, 5), -25, 'en', parts(2021, 12, 5)],
  ])('moves %j by %i months in %s to %j', (from, months, locale, to) =>
    expect(shiftCalendarMonth(from, months, locale)).toEqual(to),
  );

  it.each([
    [1403, 1, 'fa', 4, 31, 35, '2024-03-20'],
    [2024, 3, 'en', 5, 31, 42, '2024-03-01'],
    [2026, 2, 'en', 0, 28, 28, '2026-02-01'],
  ])('lays out %i/%i in %s', (year, month, locale, before, days, places, first) => {
    const grid = calendarMonthGrid({ year, month }, locale);
    expect(grid).toHaveLength(places);
    expect(grid.findIndex((cell) => cell !== null)).toBe(before);
    expect(grid.filter((cell) => cell !== null)).toHaveLength(days);
    expect(grid[before]).toEqual({ day: 1, canonical: first });
  });

  it('has no days for a month that has no dates', () =>
    expect(calendarMonthGrid({ year: 999, month: 12 }, 'en')).toEqual([]));

  it.each([
    ['2024-01-01', '2024-01-01', '2024-01-01', true, '2024-01-01'],
    ['2024-01-01', '2024-01-02', '', false, '2024-01-02'],
    ['2024-01-03', 'soon', '2024-01-02', false, '2024-01-02'],
    ['2024-01-01', '2024-02-01', '2023-12-01', false, '2023-12-01'],
    ['', '2020-01-01', '2024-01-01', false, '2024-01-01'],
    ['', undefined, undefined, false, '2026-02-11'],
  ])('holds %j between %j and %j: %s, %s', (date, minimum, maximum, within, clamped) => {
    expect(dateWithinBounds(date, minimum, maximum)).toBe(within);
    expect(clampCanonicalDate(date, minimum, maximum)).toBe(clamped);
  });
});

describe('times', () => {
  it.each([
    ['07:05', true],
    ['07:05:99', true],
    ['07:05+03:30', true],
    ['07:05:00Z', true],
    ['7:05', false],
    ['24:00', false],
    ['12:60', false],
    ['07:05:00.000Z', false],
    [null, false],
  ])('takes %j as a time: %s', (text, valid) =>
    expect(parseTimeValue(text)).toEqual(
      valid ? { hour: 7, minute: 5, valid } : { hour: 1, minute: 15, valid },
    ),
  );

  it.each([
    [7, 5, '10:00:00Z', '07:05:00Z'],
    [7, 5, '2024-03-24T07:30:00-05:00', '07:05:00-05:00'],
    [7, 5, '', '07:05:00+03:30'],
    [24, 0, '', null],
    [0, 60, '', null],
    [7.5, 0, '', null],
  ])('builds %d:%d after %j: %s', (hour, minute, previous, value) =>
    expect(buildTimeValue(hour, minute, previous)).toBe(value),
  );

  it('writes the offset of a phone west of Greenwich', () => {
    vi.stubEnv('TZ', 'America/St_Johns');
    expect(buildTimeValue(1, 2)).toBe('01:02:00-03:30');
  });

  it.each([
    [10, 59, 'minute', 1, 11, 0],
    [0, 0, 'minute', -1, 23, 59],
    [23, 30, 'hour', 1, 0, 30],
  ] as const)('%i:%i and a step of one %s', (hour, minute, unit, delta, newHour, newMinute) =>
    expect(stepTimeParts(hour, minute, unit, delta)).toEqual({ hour: newHour, minute: newMinute }),
  );

  it('shows a time in the digits of the language', () => {
    expect(formatPickerTime('07:05:30Z', 'fa')).toBe('۰۷:۰۵');
    expect(formatPickerTime('7 am', 'en')).toBe('');
  });
});
