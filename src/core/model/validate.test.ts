import { describe, expect, it } from 'vitest';
import { isResourceID } from './records';
import { isValidChannel, isValidRegistration, mergeFamilyZonePermissions } from './validate';

const device = (pk: unknown) => ({ pk, name: 'Lamp', device: { channels: [] } });
const zone = (pk: unknown, ...registrations: unknown[]) => ({ pk, name: 'Room', registrations });
const right = (pk: unknown, level: unknown) => ({ pk, permission: { level } });

describe('joining a home with its zone list', () => {
  const home = { pk: 1, name: 'Home', zones: [zone(10, device(1)), zone(11, device(2)), zone(12)] };

  it('keeps the listed rooms that are not blocked, with their permission', () => {
    const joined = mergeFamilyZonePermissions(home, [right('12', 4), right('10', 2)]);
    expect(joined?.zones).toEqual([{ ...zone(10, device(1)), permission: { level: 2 } }]);
  });

  it.each([
    ['an unknown level', home, [right(10, 5)]],
    ['a level as text', home, [right(10, '1')]],
    ['an entry without pk', home, [right(undefined, 1)]],
    ['a repeated entry', home, [right(10, 1), right('10', 1)]],
    ['a malformed entry', home, [null]],
    ['no list', home, { results: [] }],
    ['a device listed twice', { ...home, zones: [zone(1, device(7)), zone(2, device('7'))] }, []],
    ['a room listed twice', { ...home, zones: [zone(1), zone('1')] }, []],
    ['a room without devices', { ...home, zones: [{ pk: 1, name: 'Room' }] }, []],
  ])('refuses %s', (_, family, zones) => {
    expect(mergeFamilyZonePermissions(family, zones)).toBeNull();
  });
});

it.each([
  [{ data: {} }, true],
  [{ data: {}, index: '2', pk: null }, true],
  [{ data: {}, index: -1 }, false],
  [{ data: {}, index: 1.5 }, false],
  [{ data: {}, pk: ' ' }, false],
  [{ data: [] }, false],
  [{}, false],
  [null, false],
])('channel %j is valid: %s', (channel, valid) => {
  expect(isValidChannel(channel)).toBe(valid);
  expect(isValidRegistration({ pk: 1, device: { channels: { a: channel } } })).toBe(valid);
});

it('a device without channels is invalid, one with an empty container is not', () => {
  expect(
    [{}, { channels: null }, { channels: [] }, { channels: {} }].map((content) =>
      isValidRegistration({ pk: 0, device: content }),
    ),
  ).toEqual([false, false, true, true]);
  expect([0, '7', ' ', '', NaN, null].map(isResourceID)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});
