import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { useApiResource } from '../../core/api/useApiResource';
import { useDevice, useDeviceAccess } from '../../core/family/useLiveHome';
import { type RouteParams, routes } from '../../core/routes';
import { useCanOpen } from '../../core/useCanOpen';
import {
  type DeviceMenuAction,
  deviceMenuPermission,
} from '../../devices/menu/deviceMenuPermission';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { SettingsMenuRow } from '../../ui/settings/SettingsMenuRow';
import { SettingsSection } from '../../ui/settings/SettingsSection';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { PageColumn } from '../../ui/surface/PageColumn';
import type { IconName } from '../../ui/text/AppIcon';

interface Row {
  label: PlainTextKey;
  icon: IconName;
  /** The right that it takes. */
  action: DeviceMenuAction;
  route:
    | typeof routes.REGISTRATION_ABOUT
    | typeof routes.REGISTRATION_EDIT
    | typeof routes.REGISTRATION_UPDATE
    | typeof routes.REGISTRATION_SETTINGS;
}

const ROWS: readonly Row[] = [
  {
    label: 'home.deviceAbout',
    icon: 'info-outline',
    action: 'about',
    route: routes.REGISTRATION_ABOUT,
  },
  { label: 'home.deviceEdit', icon: 'edit', action: 'edit', route: routes.REGISTRATION_EDIT },
  {
    label: 'home.deviceUpdate',
    icon: 'sync',
    action: 'settings',
    route: routes.REGISTRATION_UPDATE,
  },
  {
    label: 'home.deviceSettings',
    icon: 'lock',
    action: 'settings',
    route: routes.REGISTRATION_SETTINGS,
  },
];

/** All that the user may do with one device, as the service grants it now. */
export function RegistrationDetail() {
  const { registrationPK: pk } = useRoute<RouteProp<RouteParams, 'RegistrationDetail'>>().params;
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const registration = useDevice(pk);
  const access = useDeviceAccess(pk);
  const detail = useApiResource(registrationApi.getRegistration);
  const { request } = detail;
  useEffect(() => void request(pk), [request, pk]);
  return (
    <AppScreen>
      <AppHeader back title={i18n.t('home.deviceDetail')} />
      {registration && detail.data ? (
        <PageColumn>
          <SettingsSection>
            {ROWS.filter(
              ({ action, route }) =>
                canOpen(route) && deviceMenuPermission(registration, access, action).ok,
            ).map(({ label, icon, route }) => (
              <SettingsMenuRow
                key={label}
                icon={icon}
                label={i18n.t(label)}
                onPress={() => navigation.navigate(route, { registrationPK: pk })}
              />
            ))}
          </SettingsSection>
        </PageColumn>
      ) : (
        <ReadState of={detail} />
      )}
    </AppScreen>
  );
}
