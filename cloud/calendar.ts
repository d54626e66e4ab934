import type { Moment } from './records.ts';

const FORM = /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)([+-])(\d\d):(\d\d)$/;
const DAY_MS = 86_400_000;

interface ZonedTime {
  /** The written date and time, read as if they were UTC. */
  wall: number;
  offsetMs: number;
}

/** Null for anything but an existing time with its offset, such as 2026-01-31T19:30:00+03:30. */
export function parseTime(text: string): ZonedTime | null {
  const [, written = '', sign, hours, minutes] = FORM.exec(text) ?? [];
  const wall = Date.parse(`${written}Z`);
  // The 31st of April would move on to May.
  if (Number.isNaN(wall) || !new Date(wall).toISOString().startsWith(written)) return null;
  const offset = (Number(hours) * 60 + Number(minutes)) * 60_000;
  return { wall, offsetMs: sign === '-' ? -offset : offset };
}

/** Writes a time in the zone of this machine. */
export function writeTime(date: Date): string {
  const offset = -date.getTimezoneOffset();
  const two = (value: number) => String(Math.floor(Math.abs(value))).padStart(2, '0');
  const wall = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  return `${wall}${offset < 0 ? '-' : '+'}${two(offset / 60)}:${two(offset % 60)}`;
}

/** The first run after `now`, or null. Steps are those of the calendar at the written offset. */
export function nextRun({ time, repeat }: Moment, now: number): number | null {
  const start = parseTime(time);
  if (!start) return null;
  const { wall, offsetMs } = start;
  const after = now + offsetMs;
  if (wall > after) return wall - offsetMs;
  if (repeat === 1) return null;
  if (repeat === 2 || repeat === 3) {
    const step = repeat === 2 ? DAY_MS : 7 * DAY_MS;
    return wall + (Math.floor((after - wall) / step) + 1) * step - offsetMs;
  }
  let run = wall;
  while (run <= after) run = addMonths(run, repeat === 4 ? 1 : 12);
  return run - offsetMs;
}

/** A day that the month lacks becomes its last; later steps go on from there. */
function addMonths(wall: number, months: number): number {
  const date = new Date(wall);
  const day = date.getUTCDate();
  date.setUTCDate(1);
  date.setUTCMonth(date.getUTCMonth() + months);
  const last = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate();
  date.setUTCDate(Math.min(day, last));
  return date.getTime();
}
