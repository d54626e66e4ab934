import { describe, expect, it } from 'vitest';
import { dateInMonth, dateInYear, isMonthShowable, typedYear } from './calendarPage';

const parts = (year: number, month: number, day: number) => ({ year, month, day });

describe('calendar page', () => {
  const bounds = { minimumDate: '1921-03-21', maximumDate: '2026-02-11' };

  it.each([
    [1404, 11, 'fa', bounds, true],
    [1404, 12, 'fa', bounds, false],
    [1300, 1, 'fa', bounds, true],
    [1299, 12, 'fa', bounds, false],
    [1921, 3, 'en', bounds, true],
    [1000, 1, 'en', {}, true],
    // No date can be kept there: choosing such a month would pick today.
    [999, 12, 'en', {}, false],
    [50, 1, 'fa', {}, false],
  ])('shows %i/%i in %s within %j: %s', (year, month, locale, limits, shown) => {
    expect(isMonthShowable({ year, month }, limits, locale)).toBe(shown);
    expect(dateInMonth(parts(year, month, 1), limits, locale) !== null).toBe(shown);
  });

  it.each([
    [parts(2023, 2, 31), 'en', {}, '2023-02-28'],
    [parts(1402, 12, 30), 'fa', {}, '2024-03-19'],
    [parts(2026, 2, 28), 'en', bounds, '2026-02-11'],
  ])('choosing the month of %j in %s picks its day within %j: %s', (day, locale, limits, date) =>
    expect(dateInMonth(day, limits, locale)).toBe(date),
  );

  it.each([
    [parts(1363, 10, 12), 'fa', '1985-01-02'],
    [parts(1984, 2, 29), 'en', '1984-02-29'],
    [parts(1985, 2, 29), 'en', '1985-02-28'],
    // Of this year only the days until today may be chosen.
    [parts(2026, 11, 5), 'en', '2026-02-11'],
    [parts(2027, 1, 1), 'en', null],
    [parts(1900, 1, 1), 'en', null],
    [parts(63, 10, 12), 'fa', null],
  ])('typing the year of %j in %s picks %s', (day, locale, date) =>
    expect(dateInYear(day, bounds, locale)).toBe(date),
  );

  it('reads a typed year', () => {
    expect(['', '0', '0050', '9999'].map(typedYear)).toEqual([null, null, 50, 9999]);
  });
});
