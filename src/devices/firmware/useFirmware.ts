import { useFamilySelection } from '../../core/family/SelectedFamilyProvider';
import type { Registration, ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { firmwarePolicy } from './firmwarePolicy';
import type { FirmwareSnapshot } from './policy/firmwareSnapshots';

/** Follows the firmware of one device. `select` returns a part of the snapshot or a plain value. */
export function useFirmware<T>(
  pk: ResourceId | undefined,
  select: (snapshot: FirmwareSnapshot) => T,
): T {
  return useStore(
    {
      getSnapshot: () => firmwarePolicy.getSnapshot(pk),
      subscribe: (listener: () => void) => firmwarePolicy.subscribe(pk, listener),
    },
    select,
  );
}

/** Whether an update could be started now. */
export function useCanUpdateFirmware(pk: ResourceId): boolean {
  // The rights come and go with the home, of which the device's firmware tells nothing.
  useFamilySelection(({ status }) => status);
  return useFirmware(pk, () => firmwarePolicy.canUpdate(pk));
}

/** The policy may know better than a record that was handed over a while ago. */
export function useFirmwareOnline({ pk, device }: Registration): boolean {
  return useFirmware(pk, ({ online }) => online ?? !!(device.is_online ?? true));
}
