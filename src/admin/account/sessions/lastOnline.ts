import { dayOfDate, jalali } from '../../../ui/datetime/calendars';

const two = (value: number) => String(value).padStart(2, '0');

/** The day and minute here, such as "1405/10/11 - 08:05", in both languages. */
export function lastOnlineText(lastOnline: unknown): string {
  const date = new Date(typeof lastOnline === 'string' ? lastOnline : NaN);
  if (Number.isNaN(date.getTime())) return '—';
  const { year, month, day } = jalali.fromDay(dayOfDate(date));
  const time = `${two(date.getHours())}:${two(date.getMinutes())}`;
  return `${year}/${two(month)}/${two(day)} - ${time}`;
}
