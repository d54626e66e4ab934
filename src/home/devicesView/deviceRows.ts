import { sameID } from '../../core/model/records';
import type { Registration, ResourceId, Zone } from '../../core/model/types';
import { CATEGORY, type Category, categoryOf } from '../deviceCategories';

/** What the list scrolls: a room's name, then its devices, as many in a row as fit. */
export type DeviceRow =
  | { kind: 'room'; key: string; zonePK: ResourceId; name: string }
  /** Stands in a room that was asked for and has no devices. */
  | { kind: 'empty'; key: string; zonePK: ResourceId }
  | { kind: 'devices'; key: string; registrations: readonly Registration[] };

const ORDER = [
  CATEGORY.ALL,
  CATEGORY.LIGHTS,
  CATEGORY.CLIMATE,
  CATEGORY.CURTAINS,
  CATEGORY.OUTLETS,
  CATEGORY.OTHER,
] as const;

export interface CategoryCount {
  category: Category;
  /** Devices, not their outputs. */
  count: number;
}

/** The categories that the home has, in their fixed order, after the one that takes all. */
export function countCategories(zones: readonly Zone[]): CategoryCount[] {
  const registrations = zones.flatMap((zone) => zone.registrations);
  const counts = new Map<Category, number>([[CATEGORY.ALL, registrations.length]]);
  for (const registration of registrations) {
    const category = categoryOf(registration);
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
      (registration) => category === CATEGORY.ALL || categoryOf(registration) === category,
    );
    const isAsked = category === CATEGORY.ALL && sameID(zone.pk, askedZonePK);
    if (registrations.length === 0 && !isAsked) return [];
    const key = `zone-${position}-${zone.name}`;
    const rows: DeviceRow[] = [{ kind: 'room', key, zonePK: zone.pk, name: zone.name }];
    if (registrations.length === 0)
      rows.push({ kind: 'empty', key: `${key}-empty`, zonePK: zone.pk });
    for (let start = 0; start < registrations.length; start += columns) {
      const devices = registrations.slice(start, start + columns);
      rows.push({ kind: 'devices', key: `${key}-${start}`, registrations: devices });
    }
    return rows;
  });
}
