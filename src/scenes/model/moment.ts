import { gregorian } from '../../ui/datetime/calendars';
import { isCanonicalDate } from '../../ui/datetime/dateTimeValues';

/** A moment together with the clock by which it is read. */
export interface ZonedTime {
  /** Milliseconds since 1970. */
  readonly at: number;
  /** Minutes by which that clock is ahead of UTC. */
  readonly offset: number;
}

export const MINUTE_MS = 60_000;
export const DAY_MS = 86_400_000;

const FORM = /^(\d{4}-\d\d-\d\d)T(\d\d:\d\d:\d\d)(?:Z|([+-])(\d\d):(\d\d))$/;

/** Null for anything but an existing time with its offset, such as "2026-01-31T19:30:00+03:30". */
export function parseMoment(text: string): ZonedTime | null {
  const [, date, clock = '', sign, hours = '0', minutes = '0'] = FORM.exec(text) ?? [];
  const [hour = 0, minute = 0, second = 0] = clock.split(':').map(Number);
  if (!isCanonicalDate(date) || hour > 23 || minute > 59 || second > 59) return null;
  const offset = (Number(hours) * 60 + Number(minutes)) * (sign === '-' ? -1 : 1);
  const time = ((hour * 60 + minute) * 60 + second) * 1000;
  return { at: dayOf(date) * DAY_MS + time - offset * MINUTE_MS, offset };
}

/** Days since 1970. */
export function dayOf(date: string): number {
  const [year = 0, month = 0, day = 0] = date.split('-').map(Number);
  return gregorian.toDay({ year, month, day });
}

/** A moment by the clock of this phone, as it stands on that day: summer time included. */
export const localMoment = (at: number): ZonedTime => ({
  at,
  offset: 0 - new Date(at).getTimezoneOffset(),
});

/** The moment of a date and a time by the clock of this phone. An offset in the time is ignored. */
export function localMomentOf(date: string, time: string): ZonedTime {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number);
  const [hour = 0, minute = 0, second = 0] = time.slice(0, 8).split(':').map(Number);
  const local = new Date(2000, 0, 1, hour, minute, second);
  local.setFullYear(year, month - 1, day);
  return localMoment(local.getTime());
}

/** The moment as its own clock shows it, "YYYY-MM-DDTHH:mm:ss". */
const wallOf = ({ at, offset }: ZonedTime) =>
  new Date(at + offset * MINUTE_MS).toISOString().slice(0, 19);

export const dateOf = (moment: ZonedTime): string => wallOf(moment).slice(0, 10);
export const timeOf = (moment: ZonedTime): string => wallOf(moment).slice(11);

export function writeMoment(moment: ZonedTime): string {
  const size = Math.abs(moment.offset);
  const two = (value: number) => String(Math.floor(value)).padStart(2, '0');
  return `${wallOf(moment)}${moment.offset < 0 ? '-' : '+'}${two(size / 60)}:${two(size % 60)}`;
}
