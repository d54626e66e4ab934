import { expect, it } from 'vitest';
import {
  accessForLevel,
  createDeviceAccessContext,
  deviceControlAccess,
  replaceDeviceAccessMetadata,
  viewableZoneRegistrations,
} from './access';
import type { Family, FamilySelectionStatus, Zone } from './types';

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

it('a carried context is judged by the live home', () => {
  let selectedFamily: Family | null = { pk: 1, name: 'Home', zones: [room(1)] };
  let status: FamilySelectionStatus = 'ready';
  const __accessContext = createDeviceAccessContext(lamp, undefined, room(1), {
    homeID: '1',
    getScope: () => ({ selectedFamily, status }),
  });
  const access = () => deviceControlAccess({ ...lamp, __accessContext });
  expect(access().canEdit).toBe(true);
  selectedFamily = { pk: 1, name: 'Home', zones: [room(3, 2)] };
  expect(access()).toMatchObject({ canView: true, canUse: false });
  selectedFamily = { pk: 1, name: 'Home', zones: [room(1)] };
  status = 'refreshing';
  expect(access()).toMatchObject({ canView: true, canUse: false });
  selectedFamily = { pk: 1, name: 'Home', zones: [] };
  expect(access().canView).toBe(false);
  selectedFamily = { pk: 2, name: 'Other', zones: [room(1)] };
  expect(access().canView).toBe(false);
  expect(deviceControlAccess({ pk: 8, __accessContext }).canView).toBe(false);
  expect(deviceControlAccess(lamp).canView).toBe(false);
});

it('without a live home the rights of its making count', () => {
  const access = (ready: boolean) => {
    const __accessContext = createDeviceAccessContext(lamp, undefined, room(1), { ready });
    return deviceControlAccess({ ...lamp, __accessContext });
  };
  expect([access(true).canEdit, access(false).canEdit, access(false).canView]).toEqual([
    true,
    false,
    true,
  ]);
});

it('shows a room its devices unless it is blocked', () => {
  expect([1, 3, 4, 0].map((level) => viewableZoneRegistrations(room(level)).length)).toEqual([
    1, 1, 0, 0,
  ]);
});

it('takes over permission flags, or their absence', () => {
  const flagged = { ...lamp, permission: { edit: true } };
  expect(replaceDeviceAccessMetadata(flagged, lamp)).not.toHaveProperty('permission');
  expect(replaceDeviceAccessMetadata(lamp, flagged)).toEqual(flagged);
});
