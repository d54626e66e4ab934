import { useStore } from '../../core/shapes/useStore';
import type { ResourceId } from '../../core/model/types';
import { firmwarePolicy } from './firmwarePolicy';
import type { FirmwareSnapshot } from './firmwareSnapshots';

/** Follows the firmware of one device. `select` returns a part of the snapshot or a plain value. */
export function useFirmware<T>(
  pk: ResourceId | null,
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
