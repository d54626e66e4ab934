import { useRoute } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { useFamilySelection } from '../../core/family/SelectedFamilyProvider';
import { useDevice, useDeviceAccess } from '../../core/family/useLiveHome';
import type { DeviceAccess } from '../../core/model/access';
import { isPlainRecord, isResourceID } from '../../core/model/records';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';

/**
 * Puts a screen about one device behind the right to it, as the home on the screen grants it now. A
 * reload of the home leaves the screen and what was typed there alone; a lost right replaces it.
 */
export function withDeviceAccess(
  Screen: ComponentType,
  capability: keyof Pick<DeviceAccess, 'canUse' | 'canEdit'> = 'canUse',
): ComponentType {
  return function DeviceAccessScreen() {
    const { params } = useRoute();
    const asked = isPlainRecord(params) ? params['registrationPK'] : null;
    const pk = isResourceID(asked) ? asked : '';
    const device = useDevice(pk);
    const access = useDeviceAccess(pk);
    // After a reload of the page the home comes a moment later.
    const isLoading = useFamilySelection(
      ({ status }) => status === 'restoring' || status === 'switching',
    );
    if (device && access[capability]) return <Screen />;
    return (
      <AppScreen>
        <AppHeader back title={i18n.t('home.deviceDetail')} />
        <AppRequestState state={isLoading ? 'loading' : 'permission'} />
      </AppScreen>
    );
  };
}
