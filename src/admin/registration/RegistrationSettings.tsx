import { type RouteProp, useRoute } from '@react-navigation/native';
import type { RouteParams } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { DeviceSettings } from './settings/DeviceSettings';

export function RegistrationSettings() {
  const { registrationPK } = useRoute<RouteProp<RouteParams, 'RegistrationSettings'>>().params;
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('home.deviceSettings')} />
      <DeviceSettings key={registrationPK} pk={registrationPK} />
    </AppScreen>
  );
}
