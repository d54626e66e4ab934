import { useRoute } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { useDevice, useDeviceAccess } from '../../core/family/useLiveHome';
import type { DeviceAccess } from '../../core/model/access';
import { isPlainRecord, isResourceID, registrations, sameID } from '../../core/model/records';
import { useOwnHome } from '../../home/useOwnHome';
import { useShownHome } from '../../home/useShownHome';
import { i18n } from '../../i18n/i18n';
import { ClosedScreen } from '../ClosedScreen';

/**
 * Puts a screen about one device behind the right to it, as the home on the screen grants it now. A
 * reload of the home leaves the screen and what was typed there alone; a lost right replaces it.
 */
export function withDeviceAccess(
  Screen: ComponentType,
  capability: keyof Pick<DeviceAccess, 'canUse' | 'canEdit'> = 'canUse',
): ComponentType {
  return function DeviceAccessScreen() {
    useOwnHome();
    const { params } = useRoute();
    const asked = isPlainRecord(params) ? params['registrationPK'] : null;
    const pk = isResourceID(asked) ? asked : '';
    const device = useDevice(pk);
    const access = useDeviceAccess(pk);
    // An address can name a device in a room that a wall panel does not show.
    const isShown = useShownHome((home) => registrations(home).some((it) => sameID(it.pk, pk)));
    if (device && isShown && access[capability]) return <Screen />;
    return <ClosedScreen title={i18n.t('home.deviceDetail')} isGone={!device} />;
  };
}
