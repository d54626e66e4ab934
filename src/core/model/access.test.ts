import { expect, it } from 'vitest';
import { accessForLevel, viewableZoneRegistrations } from './access';
import type { Zone } from './types';

const lamp = { pk: 7, name: 'Lamp', device: { pk: 1, device_id: 'a', channels: [] } };
const room = (level: number, pk = 1): Zone => ({
  pk,
  name: 'Room',
  permission: { level },
  registrations: [{ ...lamp, pk: '7' }],
});

it.each([
  [1, true, 'view use edit'],
  [2, true, 'view use'],
  [3, true, 'view'],
  [4, true, ''],
  [1, false, 'view'],
  ['1', true, ''],
  [5, true, ''],
])('level %j, ready %s, allows: %s', (level, ready, allowed) => {
  const access = accessForLevel(level, ready);
  const names = [access.canView && 'view', access.canUse && 'use', access.canEdit && 'edit'];
  expect(names.filter(Boolean).join(' ')).toBe(allowed);
});

it('shows a room its devices unless it is blocked', () => {
  expect([1, 3, 4, 0].map((level) => viewableZoneRegistrations(room(level)).length)).toEqual([
    1, 1, 0, 0,
  ]);
});
