import type { DeviceAccess } from '../core/model/access';
import { panelRuntime } from '../core/panel/panelRuntime';

/** Access as the widgets of a device see it. */
export interface DeviceControlAccess extends DeviceAccess {
  firmwareBlocked: boolean;
}

/** Whether to offer what changes a device for good: travel times, sensitivity, learning of remotes. */
export function canManageDeviceMechanisms(
  access: Pick<DeviceControlAccess, 'canEdit'> & { firmwareBlocked?: boolean },
): boolean {
  return !panelRuntime.getSnapshot().enabled && access.canEdit && !access.firmwareBlocked;
}
