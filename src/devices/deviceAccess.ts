import { accessForLevel, type DeviceAccess, deviceControlAccess } from '../core/model/access';
import type { Registration } from '../core/model/types';
import { panelRuntime } from '../core/panel/panelRuntime';

/**
 * What the room's level grants. Unlike the access that a command needs, it holds while the home
 * loads anew, so that nothing that runs is given up for a reload.
 */
export function levelAccess(registration: Registration): DeviceAccess {
  const { known, level } = deviceControlAccess(registration);
  return accessForLevel(known ? level : undefined);
}

/** False while the home loads: its rights cannot be judged then, and nobody has lost any. */
export function isAccessSettled({ __accessContext: context }: Registration): boolean {
  return context?.getScope ? context.getScope().status === 'ready' : context?.ready !== false;
}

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
