import { describe, expect, it } from 'vitest';
import { gregorian, jalali } from './calendars';

const parts = (year: number, month: number, day: number) => ({ year, month, day });

describe('Jalali calendar', () => {
  it('counts every day of the years 1 to 9999 once, there and back', () => {
    let day = jalali.toDay(parts(1, 1, 1));
    for (let year = 1; year <= 9999; year += 1) {
      for (let month = 1; month <= 12; month += 1) {
        const length = jalali.monthLength(year, month);
        const last = parts(year, month, length);
        const ends = [jalali.fromDay(day), jalali.fromDay(day + length - 1), jalali.toDay(last)];
        if (
          JSON.stringify(ends) !== JSON.stringify([parts(year, month, 1), last, day + length - 1])
        )
          expect.fail(`${year}/${month} is ${JSON.stringify(ends)}`);
        day += length;
      }
    }
  });

  it.each([
    [parts(1300, 1, 1), parts(1921, 3, 21)],
    [parts(1403, 12, 30), parts(2025, 3, 20)],
    // One of the years that the simple rule of 33 years gets wrong.
    [parts(1503, 1, 1), parts(2124, 3, 20)],
  ])('%j is %j', (persian, western) =>
    expect(gregorian.fromDay(jalali.toDay(persian))).toEqual(western),
  );
});
