import { useDevice, useHomeConfirmed } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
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
  // What the policy judges by: the rights, the device's own state and whether the home is read.
  useHomeConfirmed();
  useDevice(pk);
  return useFirmware(pk, () => firmwarePolicy.canUpdate(pk));
}
