import { deviceControlAccess } from '../../core/model/access';
import type { Registration, RegistrationPermission } from '../../core/model/types';
import type { PlainTextKey } from '../../i18n/i18n';

export type DeviceMenuAction = 'about' | 'edit' | 'update' | 'settings' | 'delete';

export type DeviceMenuVerdict =
  { ok: true } | { ok: false; reason: 'permission' | 'offline'; messageKey: PlainTextKey };

const ALLOWED: DeviceMenuVerdict = { ok: true };
const FORBIDDEN: DeviceMenuVerdict = {
  ok: false,
  reason: 'permission',
  messageKey: 'requestState.permissionMessage',
};
const OFFLINE: DeviceMenuVerdict = {
  ok: false,
  reason: 'offline',
  messageKey: 'home.deviceOfflineHint',
};

interface Rule {
  /** Any of these must be granted on the device itself, beside the right to edit its room. */
  flags?: readonly (keyof RegistrationPermission)[];
  needsDevice?: boolean;
  onPanel?: boolean;
}

const RULES: Readonly<Record<DeviceMenuAction, Rule>> = {
  about: { onPanel: true },
  update: { needsDevice: true },
  edit: { flags: ['edit', 'edit_channels', 'edit_zone'] },
  settings: { flags: ['update'], needsDevice: true },
  delete: { flags: ['edit'] },
};

export function deviceMenuOnline({ device }: Registration): boolean {
  return Number(device.is_online) === 1;
}

/** `registration` carries its access context. */
export function deviceMenuPermission(
  registration: Registration,
  action: DeviceMenuAction,
  panelEnabled = false,
): DeviceMenuVerdict {
  const { flags, needsDevice, onPanel } = RULES[action];
  const { canUse, canEdit } = deviceControlAccess(registration);
  const { permission } = registration;
  const isGranted = !flags || (canEdit && flags.some((flag) => permission?.[flag] === true));
  if (!canUse || !isGranted || (panelEnabled && !onPanel)) return FORBIDDEN;
  return needsDevice && !deviceMenuOnline(registration) ? OFFLINE : ALLOWED;
}
