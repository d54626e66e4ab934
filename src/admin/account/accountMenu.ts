import { routes } from '../../core/routes';
import type { PlainTextKey } from '../../i18n/i18n';
import type { IconName } from '../../ui/text/AppIcon';

export interface AccountRow {
  route: (typeof routes)[
    | 'QR_CODE'
    | 'PASSWORD_CHANGE'
    | 'PHONE_NUMBER_CHANGE'
    | 'SESSION_MANAGEMENT'
    | 'SUPPORT_CONTACT'];
  icon: IconName;
  label: PlainTextKey;
}

export const SECURITY_ROWS: readonly AccountRow[] = [
  { route: routes.QR_CODE, icon: 'qr-code', label: 'account.qrCode' },
  { route: routes.PASSWORD_CHANGE, icon: 'lock-open', label: 'account.changePassword' },
  { route: routes.PHONE_NUMBER_CHANGE, icon: 'phone-iphone', label: 'account.changePhoneNumber' },
  { route: routes.SESSION_MANAGEMENT, icon: 'vpn-key', label: 'account.sessionManagement' },
];

export const HELP_ROWS: readonly AccountRow[] = [
  { route: routes.SUPPORT_CONTACT, icon: 'chat', label: 'account.supportContact' },
];
