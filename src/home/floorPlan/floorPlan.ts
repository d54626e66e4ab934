import type { Family, Registration, ResourceId } from '../../core/model/types';

/** Units of the plan's side for each unit of its scale. */
const SIDE = 100;

const ACTIVE: readonly unknown[] = [true, 1, '1', 'true'];

/** Reads the flag of a home and that of a device. */
export const isFloorPlanActive = (value: unknown): boolean => ACTIVE.includes(value);

function numberOr(fallback: number, value: unknown): number {
  const number = Number(value);
  return value !== undefined && Number.isFinite(number) ? number : fallback;
}

export interface FloorPlanDimensions {
  width: number;
  height: number;
  scale: number;
}

export function floorPlanDimensions(value: unknown): FloorPlanDimensions {
  const read = numberOr(1, value);
  const scale = read > 0 ? read : 1;
  return { width: SIDE * scale, height: SIDE * scale, scale };
}

/** From the top left corner of the plan. */
export function floorPlanPosition({
  floor_plan_x: x,
  floor_plan_y: y,
}: Pick<Registration, 'floor_plan_x' | 'floor_plan_y'>): { left: number; top: number } {
  return { left: Math.max(0, numberOr(0, x)), top: Math.max(0, numberOr(0, y)) };
}

/** The devices that have a place on the plan. */
export function floorPlanRegistrations({ zones }: Pick<Family, 'zones'>): Registration[] {
  return zones
    .flatMap(({ registrations }) => registrations)
    .filter((registration) => isFloorPlanActive(registration.floor_plan_active));
}

/** Tells placed devices apart, also those that lack an id of their own. */
export function floorPlanRegistrationKey(
  { pk, device }: { pk?: ResourceId | null; device?: { pk?: ResourceId | null } },
  index: number,
): string {
  if (pk != null) return `registration-${pk}`;
  return device?.pk == null ? `floor-device-${index}` : `device-${device.pk}-${index}`;
}
