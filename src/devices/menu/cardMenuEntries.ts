import type { Registration } from '../../core/model/types';
import type { PlainTextKey } from '../../i18n/i18n';
import type { DeviceMenuAction } from './deviceMenuPermission';
import { deviceMenuOnline, deviceMenuPermission } from './deviceMenuPermission';

export interface CardMenuEntry {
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
export function cardMenuEntries(detail: Registration, isPanel: boolean): CardMenuEntry[] {
  const about: CardMenuEntry = { action: 'about', labelKey: 'home.deviceAbout' };
  if (isPanel) return [about];
  const { permission } = detail;
  const reasonKey = deviceMenuOnline(detail) ? undefined : ('home.deviceOfflineHint' as const);
  const entries: (CardMenuEntry | false)[] = [
    about,
    deviceMenuPermission(detail, 'edit').ok && { action: 'edit', labelKey: 'home.deviceEdit' },
    { action: 'update', labelKey: 'home.deviceUpdate', reasonKey },
    permission?.update === true && {
      action: 'settings',
      labelKey: 'home.deviceSettings',
      reasonKey,
    },
    permission?.edit === true && {
      action: 'delete',
      labelKey: 'home.deviceDelete',
      destructive: true,
    },
  ];
  return entries.filter((entry) => entry !== false);
}
