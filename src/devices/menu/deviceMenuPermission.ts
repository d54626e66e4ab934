/*
 * Decides which actions a device's menu lists and whether a chosen one may go ahead. One table
 * holds the demands of each action, and `deviceMenuPermission` weighs them against the device's
 * flags, the caller's access and the panel mode. `deviceMenuEntries` builds the list from the
 * flags and the panel mode alone, so a listed action can still be refused. Both share one test for
 * being online.
 */
import type { DeviceAccess } from '../../core/model/access';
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

/**
 * A field left out is the default: no flags means that `canEdit` is not asked either, and without
 * `onPanel` the action is refused on a panel.
 */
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
  // True, 1 and '1' count as online; null becomes 0 and a missing value NaN, so both count as
  // offline.
  return Number(device.is_online) === 1;
}

export function deviceMenuPermission(
  registration: Registration,
  { canUse, canEdit }: Pick<DeviceAccess, 'canUse' | 'canEdit'>,
  action: DeviceMenuAction,
  panelEnabled = false,
): DeviceMenuVerdict {
  const { flags, needsDevice, onPanel } = RULES[action];
  const { permission } = registration;
  // Only a literal true grants, so a missing permission record or a flag of 1 does not. For edit,
  // `edit_zone` alone is enough if `canEdit` holds.
  const isGranted = !flags || (canEdit && flags.some((flag) => permission?.[flag] === true));
  // Comes before the connection check, so someone without the right to the settings of an offline
  // device reads about permission, not about the connection.
  if (!canUse || !isGranted || (panelEnabled && !onPanel)) return FORBIDDEN;
  return needsDevice && !deviceMenuOnline(registration) ? OFFLINE : ALLOWED;
}

export interface DeviceMenuEntry {
  action: DeviceMenuAction;
  labelKey: PlainTextKey;
  /** Why it cannot be chosen now. */
  reasonKey?: PlainTextKey;
  destructive?: boolean;
}

/**
 * What the menu offers for a device. Settings and deletion are listed by the device's own flags; the
 * room's level is asked when they are chosen.
 */
export function deviceMenuEntries(registration: Registration, isPanel: boolean): DeviceMenuEntry[] {
  const about: DeviceMenuEntry = { action: 'about', labelKey: 'home.deviceAbout' };
  if (isPanel) return [about];
  const { edit, edit_channels, edit_zone, update } = registration.permission ?? {};
  // An offline device keeps its update and settings entries, which then carry the reason.
  const reasonKey = deviceMenuOnline(registration)
    ? undefined
    : ('home.deviceOfflineHint' as const);
  const entries: (DeviceMenuEntry | false)[] = [
    about,
    (edit === true || edit_channels === true || edit_zone === true) && {
      action: 'edit',
      labelKey: 'home.deviceEdit',
    },
    { action: 'update', labelKey: 'home.deviceUpdate', reasonKey },
    update === true && { action: 'settings', labelKey: 'home.deviceSettings', reasonKey },
    edit === true && { action: 'delete', labelKey: 'home.deviceDelete', destructive: true },
  ];
  // Drops the false values left by ungranted flags. With only `update` granted, about, update and
  // settings remain, in that order.
  return entries.filter((entry) => entry !== false);
}
