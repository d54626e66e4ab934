import type { ResourceId, Zone } from '../../core/model/types';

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

export interface PlacedDevice {
  pk: ResourceId;
  /** Measured from the top left corner of the plan. */
  left: number;
  top: number;
}

/** The devices that have a place on the plan. */
export function floorPlanDevices(zones: readonly Zone[]): PlacedDevice[] {
  return zones
    .flatMap(({ registrations }) => registrations)
    .filter((registration) => isFloorPlanActive(registration.floor_plan_active))
    .map(({ pk, floor_plan_x: x, floor_plan_y: y }) => ({
      pk,
      left: Math.max(0, numberOr(0, x)),
      top: Math.max(0, numberOr(0, y)),
    }));
}
