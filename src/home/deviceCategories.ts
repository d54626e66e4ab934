import type { Family, Registration, ResourceId } from '../core/model/types';

export const CATEGORY = Object.freeze({
  /** Takes every device; no device has it as its own. */
  ALL: 'all',
  LIGHTS: 'lights',
  CLIMATE: 'climate',
  CURTAINS: 'curtains',
  OUTLETS: 'outlets',
  OTHER: 'other',
} as const);

export type Category = (typeof CATEGORY)[keyof typeof CATEGORY];
export type DeviceCategory = Exclude<Category, 'all'>;

const LIGHT_UI_TYPES = [1, 2, 3, 4, 9, 13, 14];
const OUTLET_UI_TYPES = [0, 8, 19];
const CLIMATE_UI_TYPES = [5, 6, 23];
const CURTAIN_UI_TYPES = [7, 16, 17, 18, 20, 21, 24, 28];

const CATEGORIES = new Map<number | null, DeviceCategory>([
  ...LIGHT_UI_TYPES.map((type) => [type, CATEGORY.LIGHTS] as const),
  ...OUTLET_UI_TYPES.map((type) => [type, CATEGORY.OUTLETS] as const),
  ...CLIMATE_UI_TYPES.map((type) => [type, CATEGORY.CLIMATE] as const),
  ...CURTAIN_UI_TYPES.map((type) => [type, CATEGORY.CURTAINS] as const),
]);

/** The type of the device, or of its product when the device names none that can be read. */
export function uiTypeOf(registration: Registration | null | undefined): number | null {
  const device = registration?.device;
  const candidates: unknown[] = [device?.ui_type, device?.product?.ui_type];
  const types = candidates.filter((type) => (type ?? '') !== '').map(Number);
  return types.find(Number.isFinite) ?? null;
}

export function categoryOf(registration: Registration | null | undefined): DeviceCategory {
  return CATEGORIES.get(uiTypeOf(registration)) ?? CATEGORY.OTHER;
}

export function isLight(registration: Registration | null | undefined): boolean {
  return categoryOf(registration) === CATEGORY.LIGHTS;
}

/** A device outside its room that still knows the room. */
export interface FlatRegistration extends Registration {
  _zoneName: string;
  _zonePk: ResourceId;
}

/** The devices of all rooms, room by room. */
export function flattenRegistrations(family: Family | null | undefined): FlatRegistration[] {
  return (family?.zones ?? []).flatMap((zone) =>
    (zone.registrations ?? []).map((registration) => ({
      ...registration,
      _zoneName: zone.name,
      _zonePk: zone.pk,
    })),
  );
}
