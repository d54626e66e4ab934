import { afterEach, describe, expect, it, vi } from 'vitest';
import { localeStore } from '../../i18n/localeStore';
import { dateOf, localMomentOf, parseMoment, timeOf, writeMoment, type ZonedTime } from './moment';
import { formatNextRun, formatRelativeFromNow, getNextRunMoment, getNextSceneRun } from './nextRun';
import { describeRepeat, repeatOptionOf } from './repeats';
import { REPEAT } from './scene';

afterEach(() => void vi.unstubAllEnvs());

const moment = (text: string): ZonedTime => {
  const parsed = parseMoment(text);
  if (!parsed) throw new Error(text);
  return parsed;
};
const { ONCE, DAILY, WEEKLY, MONTHLY, YEARLY } = REPEAT;

describe('the next run', () => {
  it.each([
    ['lies ahead', ONCE, '2026-05-01T08:00:00+03:30', '2026-05-01T04:29:59Z', '2026-05-01T08:00'],
    ['is over', ONCE, '2026-05-01T08:00:00+03:30', '2026-05-01T04:30:00Z', null],
    ['today', DAILY, '2026-04-24T08:00:00+00:00', '2026-05-01T07:59:00Z', '2026-05-01T08:00'],
    ['just began', DAILY, '2026-04-24T08:00:00+00:00', '2026-05-01T08:00:00Z', '2026-05-02T08:00'],
    ['a week on', WEEKLY, '2026-01-01T09:00:00-02:00', '2026-01-09T00:00:00Z', '2026-01-15T09:00'],
    ['short month', MONTHLY, '2026-01-31T09:00:00Z', '2026-02-01T00:00:00Z', '2026-02-28T09:00'],
    ['stays short', MONTHLY, '2026-01-31T09:00:00Z', '2026-03-01T00:00:00Z', '2026-03-28T09:00'],
    ['leap February', MONTHLY, '2023-12-31T09:00:00Z', '2024-03-01T00:00:00Z', '2024-03-29T09:00'],
    ['29 February', YEARLY, '2024-02-29T09:00:00Z', '2027-12-01T00:00:00Z', '2028-02-28T09:00'],
    ['unknown is daily', 9, '2026-04-24T08:00:00Z', '2026-05-01T09:00:00Z', '2026-05-02T08:00'],
  ])('%s', (_what, repeat, start, now, expected) => {
    const run = getNextRunMoment(moment(start), repeat, Date.parse(now));
    expect(run && `${dateOf(run)}T${timeOf(run).slice(0, 5)}`).toBe(expected);
  });

  it('of a scene is the earliest of all its triggers', () => {
    const now = Date.parse('2026-05-01T10:00:00Z');
    const moments = [
      { time: '2026-04-24T08:00:00Z', repeat: WEEKLY },
      { time: '2026-05-01T09:00:00Z', repeat: ONCE },
      { time: '2026-04-24T18:30:00Z', repeat: DAILY },
    ];
    const run = getNextSceneRun(moments, now);
    expect(run && writeMoment(run)).toBe('2026-05-01T18:30:00+00:00');
    expect(getNextSceneRun(moments.slice(1, 2), now)).toBeNull();
  });

  it('is found at once when the first one was in the year 1, on the day that counting step by step finds', () => {
    const now = Date.parse('2026-05-15T12:00:00Z');
    const began = performance.now();
    const runs = [DAILY, WEEKLY, MONTHLY, YEARLY].map((repeat) =>
      getNextRunMoment(moment('0001-01-31T08:00:00+00:00'), repeat, now),
    );
    expect(performance.now() - began).toBeLessThan(20);
    expect(runs.map((run) => run && dateOf(run))).toEqual([
      '2026-05-16',
      '2026-05-20',
      '2026-05-28',
      '2027-01-31',
    ]);
  });

  it.each([
    [0.5, 'any moment now'],
    [1.5, 'in 1 minute'],
    [59.9, 'in 59 minutes'],
    [60.5, 'in 1 hour'],
    [23 * 60 + 59, 'in 23 hours'],
    [47 * 60, 'in 1 day'],
    [48 * 60, 'in 2 days'],
  ])('in %d minutes reads "%s"', (minutes, text) => {
    localeStore.setLocale('en');
    expect(formatRelativeFromNow({ at: minutes * 60_000, offset: 0 }, 0)).toBe(text);
  });
});

describe('a repeat in words', () => {
  const start = moment('2026-08-22T09:05:00+03:30');

  it('names the day by which the service counts, also in Persian', () => {
    localeStore.setLocale('fa');
    expect(describeRepeat(repeatOptionOf(MONTHLY), start)).toBe(
      'از ۱۴۰۵/۰۵/۳۱، روز ۲۲ هر ماه میلادی ساعت ۰۹:۰۵ اجرا می‌شود.',
    );
    expect(describeRepeat(repeatOptionOf(YEARLY), start)).toContain('هر سال در ۲۲ اوت');
    expect(describeRepeat(repeatOptionOf(WEEKLY), start)).toContain('هر شنبه');
    expect(formatNextRun(start, MONTHLY, start.at - 300_000)).toBe(
      'اجرای بعدی: ۱۴۰۵/۰۵/۳۱ ساعت ۰۹:۰۵ · ۵ دقیقهٔ دیگر',
    );
  });

  it('says what becomes of a day that some months lack, until one has cut it', () => {
    localeStore.setLocale('en');
    const option = repeatOptionOf(MONTHLY);
    const first = moment('2026-01-31T09:00:00Z');
    const describe = (now: string) =>
      describeRepeat(option, first, getNextRunMoment(first, MONTHLY, Date.parse(now)) ?? first);
    expect(describe('2026-01-30T00:00:00Z')).toMatch(/on the 31st .* In a month without that day/);
    expect(describe('2026-03-01T00:00:00Z')).toMatch(/on the 28th .*2026\/01\/31\.$/);
  });

  it.each([
    ['01', '1st'],
    ['02', '2nd'],
    ['03', '3rd'],
    ['11', '11th'],
    ['13', '13th'],
    ['22', '22nd'],
  ])('names day %s in English as %s', (day, ordinal) => {
    localeStore.setLocale('en');
    const date = moment(`2026-08-${day}T09:05:00Z`);
    expect(describeRepeat(repeatOptionOf(MONTHLY), date)).toContain(`on the ${ordinal} of`);
  });
});

it.each([
  ['Europe/London', '2026-01-10', '2026-01-10T08:00:00+00:00'],
  // Chosen in winter or in summer: the offset is that of the day itself.
  ['Europe/London', '2026-07-10', '2026-07-10T08:00:00+01:00'],
  ['Asia/Tehran', '2026-07-10', '2026-07-10T08:00:00+03:30'],
  ['America/St_Johns', '2026-01-10', '2026-01-10T08:00:00-03:30'],
])('eight in the morning in %s on %s is stored as %s', (zone, date, stored) => {
  vi.stubEnv('TZ', zone);
  const written = writeMoment(localMomentOf(date, '08:00:00+05:00'));
  expect(written).toBe(stored);
  expect(parseMoment(written)).toEqual(localMomentOf(date, '08:00:00'));
});

it.each(['', 'tomorrow', '2026-02-30T08:00:00Z', '2026-02-20T24:00:00Z', '2026-02-20T08:00:00'])(
  '"%s" is no moment',
  (text) => expect(parseMoment(text)).toBeNull(),
);
