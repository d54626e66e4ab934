import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { gregorian } from '../../ui/datetime/calendars';
import { formatPickerDate, shiftCalendarMonth } from '../../ui/datetime/dateTimeValues';
import { DAY_MS, dateOf, MINUTE_MS, parseMoment, timeOf, type ZonedTime } from './moment';
import { repeatOptionOf } from './repeats';
import { REPEAT, type SceneMoment } from './scene';

const DAYS: Readonly<Partial<Record<number, number>>> = { [REPEAT.DAILY]: 1, [REPEAT.WEEKLY]: 7 };

/** Whether the moment has passed and does not come again. */
export function isOver({ time, repeat }: Pick<SceneMoment, 'time' | 'repeat'>): boolean {
  const start = parseMoment(time);
  return start !== null && getNextRunMoment(start, repeat) === null;
}

/** The next run of a scene: the earliest of all its time triggers. Null when none runs any more. */
export function getNextSceneRun(
  moments: readonly Pick<SceneMoment, 'time' | 'repeat'>[],
  now = Date.now(),
): ZonedTime | null {
  const runs = moments.flatMap(({ time, repeat }) => {
    const start = parseMoment(time);
    return (start && getNextRunMoment(start, repeat, now)) ?? [];
  });
  return runs.reduce<ZonedTime | null>((a, b) => (a && a.at <= b.at ? a : b), null);
}

/** After so many monthly runs the day has met every month that is too short for it, and stays. */
const SETTLED = 24;

/** The first run after now, counted as the service counts: by the calendar of the start's own clock. */
export function getNextRunMoment(
  start: ZonedTime,
  repeat: number,
  now = Date.now(),
): ZonedTime | null {
  const { at, offset } = start;
  const known = repeatOptionOf(repeat).repeat;
  if (at > now) return start;
  if (known === REPEAT.ONCE) return null;
  const days = DAYS[known];
  if (!days) return { at: nextInMonths(start, known === REPEAT.MONTHLY ? 1 : 12, now), offset };
  const step = days * DAY_MS;
  return { at: at + (Math.floor((now - at) / step) + 1) * step, offset };
}

/** A day that the month lacks becomes its last, and later runs go on from there. */
function nextInMonths({ at, offset }: ZonedTime, months: number, now: number): number {
  const ahead = offset * MINUTE_MS;
  const dayAt = (moment: number) => gregorian.fromDay(Math.floor((moment + ahead) / DAY_MS));
  const time = at - gregorian.toDay(dayAt(at)) * DAY_MS;
  const today = dayAt(now);
  let run = dayAt(at);
  let next = at;
  for (let runs = 1; next <= now; runs += 1) {
    const apart = (today.year - run.year) * 12 + today.month - run.month;
    // All runs up to last month are over.
    const skipped = runs > SETTLED ? Math.max(1, Math.floor(apart / months) - 1) : 1;
    run = shiftCalendarMonth(run, skipped * months, 'en');
    next = gregorian.toDay(run) * DAY_MS + time;
  }
  return next;
}

/** Whole minutes, hours or days. */
export function formatRelativeFromNow(moment: ZonedTime, now = Date.now()): string {
  const minutes = Math.trunc((moment.at - now) / MINUTE_MS);
  const hours = Math.trunc(minutes / 60);
  const days = Math.trunc(hours / 24);
  const n = (value: number) => ({ n: localizeDigits(value) });
  if (minutes < 1) return i18n.t('calendar.nextRunSoon');
  if (minutes === 1) return i18n.t('calendar.nextInMinute');
  if (hours < 1) return i18n.t('calendar.nextInMinutes', n(minutes));
  if (hours === 1) return i18n.t('calendar.nextInHour');
  if (days < 1) return i18n.t('calendar.nextInHours', n(hours));
  return days === 1 ? i18n.t('calendar.nextInDay') : i18n.t('calendar.nextInDays', n(days));
}

/** Empty when it runs no more. */
export function formatNextRun(start: ZonedTime, repeat: number, now = Date.now()): string {
  const next = getNextRunMoment(start, repeat, now);
  if (!next) return '';
  return i18n.t('calendar.nextRunFormat', {
    date: formatPickerDate(dateOf(next), i18n.locale),
    time: localizeDigits(timeOf(next).slice(0, 5)),
    relative: formatRelativeFromNow(next, now),
  });
}
