import type { Registration } from '../core/model/types';

/** Changes when another device stands behind the registration, or the same one behind another bridge. */
export function commandOwner({ pk, device }: Registration): string {
  return [pk, device.pk, device.device_id, device.bridged_by].map((part) => part ?? '').join('|');
}

/** A device of the demo home: nothing is sent or followed. */
export function isDemoDevice(registration: Registration): boolean {
  return registration.__mock === true;
}
