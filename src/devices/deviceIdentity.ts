import { idText, sameID } from '../core/model/records';
import type { PlainRecord, Registration } from '../core/model/types';

/** Changes when another device stands behind the registration, or the same one behind another bridge. */
export function commandOwner({ pk, device }: Registration): string {
  return [pk, device.pk, device.device_id, device.bridged_by].map((part) => part ?? '').join('|');
}

/** True when news about the registration come from a device that was replaced, or is not known yet. */
export function isAnotherDevice(
  { device }: Registration,
  reported: PlainRecord | { pk?: unknown; device_id?: unknown } = {},
): boolean {
  const pairs = [
    [device.pk, reported.pk],
    [device.device_id, reported.device_id],
  ];
  return pairs.some(([a, b]) => idText(a) !== null && idText(b) !== null && !sameID(a, b));
}

/** A device of the demo home: nothing is sent or followed. */
export function isDemoDevice(registration: Registration): boolean {
  return registration.__mock === true;
}
