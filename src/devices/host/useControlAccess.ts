import { useDeviceAccess } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
import type { DeviceControlAccess } from '../deviceAccess';
import { useFirmware } from '../firmware/useFirmware';

/** What the user may do with a device. */
export function useControlAccess(pk: ResourceId): DeviceControlAccess {
  const firmwareBlocked = useFirmware(pk, ({ required }) => required);
  return { ...useDeviceAccess(pk), firmwareBlocked };
}
