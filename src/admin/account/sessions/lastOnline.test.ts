import { expect, it } from 'vitest';
import { lastOnlineText } from './lastOnline';

it('names the day of this place, whatever offset the service sends', () => {
  const here = new Date(2027, 0, 1, 8, 5);
  const elsewhere = new Date(here.getTime() + 9 * 3_600_000).toISOString().replace('Z', '+09:00');
  expect([lastOnlineText(here.toISOString()), lastOnlineText(elsewhere)]).toEqual([
    '1405/10/11 - 08:05',
    '1405/10/11 - 08:05',
  ]);
  expect([lastOnlineText(''), lastOnlineText(null), lastOnlineText('soon')]).toEqual([
    '—',
    '—',
    '—',
  ]);
});
