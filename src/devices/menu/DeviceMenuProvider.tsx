import { useNavigation } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { tellNotDone } from '../../core/api/write';
import { liveHome } from '../../core/family/liveHome';
import { useDevice } from '../../core/family/useLiveHome';
import type { ResourceId } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { sessionStore } from '../../core/session/sessionStore';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { i18n } from '../../i18n/i18n';
import { AppActionSheet } from '../../ui/dialogs/AppActionSheet';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { useScreenInFront } from '../interaction/useScreenInFront';
import {
  CLOSED_MENU,
  createDeviceMenu,
  type DeviceMenu,
  type DeviceMenuState,
  deviceScreenOf,
} from './createDeviceMenu';
import { deviceMenuEntries } from './deviceMenuPermission';

const Context = createContext<DeviceMenu | null>(null);
const NO_MENU = createStore(CLOSED_MENU);

/** How to open the menu of a device; nothing where devices have none. */
export function useDeviceMenu(pk: ResourceId): { open?: () => void; isBusy: boolean } {
  const menu = useContext(Context);
  const isBusy = useStore<DeviceMenuState, boolean>(
    menu ?? NO_MENU,
    ({ pk: asked, status }) => asked === pk && (status === 'loading' || status === 'deleting'),
  );
  return { open: menu ? () => menu.show(pk) : undefined, isBusy };
}

/** Gives the devices of a screen their menu. */
export function DeviceMenuProvider({ children }: { children: ReactNode }) {
  const navigation = useNavigation();
  const screen = useScreenInFront();
  const [menu] = useState(() =>
    createDeviceMenu({
      home: liveHome,
      session: sessionStore,
      panel: panelRuntime,
      screen,
      requestDetail: registrationApi.getRegistration,
      deleteDetail: registrationApi.deleteRegistration,
      open: (route, registrationPK) => navigation.navigate(route, { registrationPK }),
      onDeleted() {
        const done = i18n.t('home.voice.statusSuccess');
        showAppMessage({ message: `${i18n.t('home.deviceDelete')}: ${done}`, type: 'success' });
      },
      tellNotDeleted: (name, failure) =>
        tellNotDone({ action: i18n.t('home.deviceDelete'), name }, failure),
      confirmDeletion: (onAccept, onCancel) =>
        AppAlert2B(
          i18n.t('confirm.deleteDeviceTitle'),
          i18n.t('confirm.deleteDevice'),
          onAccept,
          onCancel,
        ),
      warn: (messageKey) => showAppMessage({ message: i18n.t(messageKey), type: 'warning' }),
    }),
  );
  useEffect(() => menu.start(), [menu]);
  return (
    <Context value={menu}>
      {children}
      <DeviceMenuSheet menu={menu} />
    </Context>
  );
}

function DeviceMenuSheet({ menu }: { menu: DeviceMenu }) {
  const { enabled: isPanel } = usePanelPolicy();
  const canOpen = useCanOpen();
  const latest = useStore(menu);
  // While the menu closes it still shows what it showed.
  const [shown, setShown] = useState(latest);
  if (latest.isOpen && shown !== latest) setShown(latest);
  const { pk, status, messageKey } = shown;
  const device = useDevice(pk ?? '');
  const entries = device && status === 'ready' ? deviceMenuEntries(device, isPanel) : null;
  const failure = status === 'error' || status === 'permission' ? status : null;
  return (
    <AppActionSheet
      visible={latest.isOpen}
      title={device?.name}
      cancelLabel={i18n.t('public.cancel')}
      // A chosen action has closed the menu already, and must not be ended with it.
      onClose={(reason) => reason?.action || menu.close()}
      actions={(entries ?? [])
        .filter(({ action }) => action === 'delete' || canOpen(deviceScreenOf(action)))
        .map(({ action, labelKey, reasonKey, destructive }) => ({
          label: i18n.t(labelKey),
          subtitle: reasonKey && i18n.t(reasonKey),
          disabled: reasonKey !== undefined,
          destructive,
          onPress: () => menu.choose(action),
        }))}
    >
      {entries ? null : (
        <AppRequestState
          compact
          state={failure ?? 'loading'}
          message={messageKey && i18n.t(messageKey)}
          onRetry={failure && pk !== null ? () => menu.show(pk) : undefined}
        />
      )}
    </AppActionSheet>
  );
}
