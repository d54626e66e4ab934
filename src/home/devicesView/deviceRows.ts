import { type DeviceCategory, deviceKindOf } from '../../core/model/deviceKinds';
import { sameID } from '../../core/model/records';
import type { ResourceId, Zone } from '../../core/model/types';

/** A filter of the list. The first one takes every device. */
export type Category = 'all' | DeviceCategory;

/** What the list scrolls: a room's name, then its devices, as many in a row as fit. */
export type DeviceRow =
  | { kind: 'room'; key: string; zonePK: ResourceId; name: string }
  /** Stands in a room that was asked for and has no devices. */
  | { kind: 'empty'; key: string; zonePK: ResourceId }
  | { kind: 'devices'; key: string; pks: readonly ResourceId[] };

const ORDER: readonly Category[] = ['all', 'lights', 'climate', 'curtains', 'outlets', 'other'];

export interface CategoryCount {
  category: Category;
  /** Devices, not their outputs. */
  count: number;
}

/** The categories that the home has, in their fixed order, after the one that takes all. */
export function countCategories(zones: readonly Zone[]): CategoryCount[] {
  const registrations = zones.flatMap((zone) => zone.registrations);
  const counts = new Map<Category, number>([['all', registrations.length]]);
  for (const registration of registrations) {
    const { category } = deviceKindOf(registration);
    counts.set(category, (counts.get(category) ?? 0) + 1);
  }
  return ORDER.filter((category) => counts.has(category)).map((category) => ({
    category,
    count: counts.get(category) ?? 0,
  }));
}

/** Rooms without a device of the category are left out, but for one that was asked for. */
export function deviceRows(
  zones: readonly Zone[],
  category: Category,
  columns: number,
  askedZonePK?: ResourceId,
): DeviceRow[] {
  return zones.flatMap((zone, position): DeviceRow[] => {
    const registrations = zone.registrations.filter(
      (registration) => category === 'all' || deviceKindOf(registration).category === category,
    );
    const isAsked = category === 'all' && sameID(zone.pk, askedZonePK);
    if (registrations.length === 0 && !isAsked) return [];
    const key = `zone-${position}-${zone.name}`;
    const rows: DeviceRow[] = [{ kind: 'room', key, zonePK: zone.pk, name: zone.name }];
    if (registrations.length === 0)
      rows.push({ kind: 'empty', key: `${key}-empty`, zonePK: zone.pk });
    for (let start = 0; start < registrations.length; start += columns) {
      const pks = registrations.slice(start, start + columns).map(({ pk }) => pk);
      rows.push({ kind: 'devices', key: `${key}-${start}`, pks });
    }
    return rows;
  });
}
