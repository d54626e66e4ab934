import { isAccessLevel, ACCESS_LEVEL } from './access';
import { normalizeFamilyDeep } from './merge';
import { isPlainRecord, isResourceID } from './records';
import type { Channel, ChannelContainer, Family, FamilySummary, Registration, Zone } from './types';

export function isValidFamilySummary(value: unknown): value is FamilySummary {
  return isPlainRecord(value) && isResourceID(value['pk']) && typeof value['name'] === 'string';
}

export function isValidFamilyList(value: unknown): value is FamilySummary[] {
  return Array.isArray(value) && value.every(isValidFamilySummary);
}

/** Pairs of key and channel, for a list with the positions as keys. Null when it is no container. */
export function channelEntries(container: unknown): [string, unknown][] | null {
  return Array.isArray(container) || isPlainRecord(container) ? Object.entries(container) : null;
}

export function isValidChannel(channel: unknown): channel is Channel {
  if (!isPlainRecord(channel) || !isPlainRecord(channel['data'])) return false;
  if (Object.hasOwn(channel, 'index')) {
    const index = Number(channel['index']);
    if (!Number.isInteger(index) || index < 0) return false;
  }
  return (channel['pk'] ?? null) === null || isResourceID(channel['pk']);
}

export function isValidChannelContainer(container: unknown): container is ChannelContainer {
  return channelEntries(container)?.every(([, channel]) => isValidChannel(channel)) ?? false;
}

export function isValidRegistration(value: unknown): value is Registration {
  return (
    isPlainRecord(value) &&
    isResourceID(value['pk']) &&
    isPlainRecord(value['device']) &&
    isValidChannelContainer(value['device']['channels'])
  );
}

export function isValidZone(value: unknown): value is Zone {
  return (
    isValidFamilySummary(value) &&
    'registrations' in value &&
    Array.isArray(value.registrations) &&
    value.registrations.every(isValidRegistration)
  );
}

export function isValidDeepFamily(value: unknown): value is Family {
  return (
    isValidFamilySummary(value) &&
    'zones' in value &&
    Array.isArray(value.zones) &&
    value.zones.every(isValidZone)
  );
}

export function normalizeValidDeepFamily(value: unknown): Family | null {
  return isValidDeepFamily(value) ? normalizeFamilyDeep(value) : null;
}

/**
 * The home with each room's permission from the zone list, without the rooms that the user may not
 * see. Null when the two cannot be joined without doubt: one device listed twice is enough.
 */
export function mergeFamilyZonePermissions(family: unknown, zoneList: unknown): Family | null {
  if (!isValidDeepFamily(family) || !Array.isArray(zoneList)) return null;
  const registrations = family.zones.flatMap((zone) => zone.registrations);
  if (hasRepeatedID(family.zones) || hasRepeatedID(registrations)) return null;
  const permissions = readZonePermissions(zoneList);
  if (!permissions) return null;
  const isClosed = ({ level }: { level: number }) => level === ACCESS_LEVEL.BLOCK;
  return {
    ...family,
    ...([...permissions.values()].some(isClosed) && { hasClosedZones: true }),
    zones: family.zones.flatMap((zone) => {
      const permission = permissions.get(String(zone.pk));
      const visible = permission && !isClosed(permission);
      return visible ? [{ ...zone, permission }] : [];
    }),
  };
}

function hasRepeatedID(records: readonly { pk: unknown }[]): boolean {
  return new Set(records.map(({ pk }) => String(pk))).size < records.length;
}

function readZonePermissions(zoneList: readonly unknown[]): Map<string, { level: number }> | null {
  const permissions = new Map<string, { level: number }>();
  for (const entry of zoneList) {
    if (!isPlainRecord(entry) || !isResourceID(entry['pk'])) return null;
    const permission = entry['permission'];
    if (!isPlainRecord(permission) || !isAccessLevel(permission['level'])) return null;
    const id = String(entry['pk']);
    if (permissions.has(id)) return null;
    permissions.set(id, { ...permission, level: permission['level'] });
  }
  return permissions;
}
