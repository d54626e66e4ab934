import type { RegistrationReport } from '../../core/model/merge';
import { isPlainRecord } from '../../core/model/records';
import type { Registration, RegistrationPermission } from '../../core/model/types';

/** What live reports said of a device since the home listed it. */
export interface DeviceOverlay {
  /** The listed record that it lies over: a newly listed one starts without an overlay. */
  base: Registration;
  /** Undefined leaves the listed flags; null shows none. */
  permission?: RegistrationPermission | null;
  isOnline?: boolean;
}

/** By the listed record, so that a card that comes back into view still knows what was reported. */
const overlays = new WeakMap<Registration, DeviceOverlay>();

export const overlayOf = (base: Registration): DeviceOverlay => overlays.get(base) ?? { base };

/** The same overlay as before when the report says nothing new. */
export function takeOverlayReport(base: Registration, report: RegistrationReport): DeviceOverlay {
  const held = overlayOf(base);
  const next: DeviceOverlay = {
    base,
    permission: permissionAfter(held, report.permission),
    isOnline: report.device?.is_online ?? held.isOnline,
  };
  const seen = ({ permission, isOnline = base.device.is_online }: DeviceOverlay) =>
    JSON.stringify([permission, isOnline]);
  const isSame = seen(next) === seen(held);
  overlays.set(base, isSame ? held : next);
  return isSame ? held : next;
}

function permissionAfter(
  { base, permission }: DeviceOverlay,
  reported: unknown,
): DeviceOverlay['permission'] {
  if (reported === undefined) return permission;
  return isPlainRecord(reported) ? { ...base.permission, ...permission, ...reported } : null;
}

export function withOverlay(registration: Registration, overlay: DeviceOverlay): Registration {
  const { permission, isOnline } = overlay;
  return {
    ...registration,
    ...(permission !== undefined && { permission: permission ?? undefined }),
    ...(isOnline !== undefined && { device: { ...registration.device, is_online: isOnline } }),
  };
}
