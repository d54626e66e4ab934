import { expect, it } from 'vitest';
import { gregorian } from '../../ui/datetime/calendars';
import { jalaliDate, warrantyOf } from './warranty';

const today = gregorian.toDay({ year: 2027, month: 1, day: 1 });
const device = (unpack_date: string | null, warranty_duration?: string) => ({
  pk: 1,
  device_id: 'a',
  channels: [],
  unpack_date,
  company: { warranty_duration },
});

it.each([
  ['2025-2-15', 'P24M', '1403/11/27', '1405/11/26', true, 1],
  ['2025-01-21', 'P2Y', '1403/11/2', '1405/11/1', true, 0],
  ['2025-01-01', 'P24M', '1403/10/12', '1405/10/11', false, 0],
  ['2020-01-31', 'P1M', '1398/11/11', '1398/12/10', false, 0],
  ['2026-12-31', undefined, '1405/10/10', '1405/10/10', false, 0],
  ['2025-03-21', 'P1Y6M', '1404/1/1', '1405/6/30', false, 0],
])('unpacked %s with %s: from %s to %s, valid %s, %i months', (date, duration, ...expected) => {
  const warranty = warrantyOf(device(date, duration), today);
  expect(
    warranty && [
      jalaliDate(warranty.start),
      jalaliDate(warranty.end),
      warranty.isValid,
      warranty.monthsLeft,
    ],
  ).toEqual(expected);
});

it.each([null, 'soon', '2025-02-30', '2025-13-01'])('has no warranty from %s on', (date) => {
  expect(warrantyOf(device(date, 'P24M'), today)).toBeNull();
});
