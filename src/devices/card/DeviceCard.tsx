import { CommonActions, type NavigationAction, useNavigation } from '@react-navigation/native';
import { useLayoutEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { useFamilyOperations, useFamilySelection } from '../../core/family/SelectedFamilyProvider';
import { createDeviceAccessContext } from '../../core/model/access';
import type { RegistrationReport } from '../../core/model/merge';
import { sameID } from '../../core/model/records';
import type { Family, Registration } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { routes } from '../../core/routes';
import { sessionStore } from '../../core/session/sessionStore';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { elevation } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppAlert2B } from '../../ui/dialogs/alerts';
import { showAppMessage } from '../../ui/dialogs/flash';
import { levelAccess } from '../deviceAccess';
import { isDemoDevice } from '../deviceIdentity';
import { HomeDevice } from '../host/HomeDevice';
import { useInteractionOwner } from '../interaction/useInteractionOwner';
import { createCardMenu, type MenuCard } from '../menu/createCardMenu';
import { DeviceCardMenu } from '../menu/DeviceCardMenu';
import { type DeviceOverlay, overlayOf, takeOverlayReport, withOverlay } from './deviceOverlay';
import { DeviceReorderAccessibilityProvider } from './DeviceReorderAccessibility';

interface Props {
  registration: Registration;
  /** The home that holds it. */
  family?: Family | null;
  /** Draw the marker of the floor plan. */
  float?: boolean;
  onLongPress?: () => void;
  /** One place earlier or later, where devices can be put in order. */
  onMoveUp?: () => void;
  onMoveDown?: () => void;
  reorderBusy?: boolean;
}

/** One device of the home, with its controls and its menu. */
export function DeviceCard({
  registration,
  family,
  float = false,
  onLongPress,
  onMoveUp,
  onMoveDown,
  reorderBusy = false,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const [overlay, setOverlay] = useState(() => overlayOf(registration));
  const card = useMenuCard(registration, family, overlay);
  const menu = useCardMenu(card);
  const [hasMenu, setHasMenu] = useState(false);
  const isMenuBusy = useStore(
    menu.lifecycle,
    ({ status }) => status === 'loading' || status === 'deleting',
  );
  const { __accessContext: accessContext, ...shown } = card.registration;
  const { canUse, canEdit } = levelAccess(card.registration);
  const mayOpenMenu = canUse && !float && !isDemoDevice(registration);
  const canMove = canEdit && Boolean(onMoveUp ?? onMoveDown);

  function takeReport(report: RegistrationReport, source: Registration): void {
    if (source === registration) setOverlay(takeOverlayReport(source, report));
  }
  function openMenu(): void {
    setHasMenu(true);
    menu.show();
  }

  return (
    <DeviceReorderAccessibilityProvider
      value={canMove ? { onMoveUp, onMoveDown, busy: reorderBusy } : null}
    >
      <View style={float ? null : styles.card}>
        <HomeDevice
          registration={shown}
          sourceRegistration={registration}
          accessContext={accessContext}
          float={float}
          onLongPress={canEdit ? onLongPress : undefined}
          onMorePress={mayOpenMenu ? openMenu : undefined}
          loadingMore={isMenuBusy}
          onLiveRegistration={takeReport}
        />
      </View>
      {hasMenu ? <DeviceCardMenu menu={menu} title={registration.name} /> : null}
    </DeviceReorderAccessibilityProvider>
  );
}

/**
 * The device as it is shown: as listed, completed by its home, with what live reports said since. It
 * changes only with what it shows: on a wall panel every report of any device makes a new home.
 */
function useMenuCard(
  registration: Registration,
  family: Family | null | undefined,
  overlay: DeviceOverlay,
) {
  const { getSelectedFamilySnapshot } = useFamilyOperations();
  // Rights come and go with the state of the home, which the access context reads by itself.
  const status = useFamilySelection((selection) => selection.status);
  const zone = family?.zones.find(({ registrations }) =>
    registrations.some(({ pk }) => sameID(pk, registration.pk)),
  );
  const { pk: homePK, name: homeName } = family ?? {};
  const { pk: zonePK, name: zoneName, permission } = zone ?? {};
  const level = permission?.level;
  return useMemo(() => {
    const home = homePK === undefined ? undefined : { pk: homePK, name: homeName };
    const room = zonePK === undefined ? undefined : { pk: zonePK, name: zoneName ?? '' };
    const isDemo = isDemoDevice(registration);
    const accessContext = createDeviceAccessContext(
      registration,
      undefined,
      room && { ...room, permission: { level }, registrations: [registration] },
      {
        homeID: homePK,
        ready: isDemo || status === 'ready',
        getScope: isDemo ? undefined : getSelectedFamilySnapshot,
      },
    );
    const completed = {
      ...registration,
      family: registration.family ?? home,
      zone: registration.zone ?? room,
    };
    const shown = overlay.base === registration ? withOverlay(completed, overlay) : completed;
    return { family: home, registration: { ...shown, __accessContext: accessContext } };
  }, [
    registration,
    overlay,
    status,
    getSelectedFamilySnapshot,
    homePK,
    homeName,
    zonePK,
    zoneName,
    level,
  ]);
}

function useCardMenu(card: MenuCard) {
  const navigation = useNavigation();
  const owner = useInteractionOwner();
  const { getSelectedFamilySnapshot } = useFamilyOperations();
  const [menu] = useState(() =>
    createCardMenu(card, {
      selection: getSelectedFamilySnapshot,
      session: sessionStore,
      panel: panelRuntime,
      owner,
      requestDetail: registrationApi.getRegistration,
      deleteDetail: registrationApi.deleteRegistration,
      open: (screen, registration) => navigation.navigate(screen, { registration }),
      leave() {
        returnToTabs(navigation);
        const done = i18n.t('home.voice.statusSuccess');
        showAppMessage({ message: `${i18n.t('home.deviceDelete')}: ${done}`, type: 'success' });
      },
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
  useLayoutEffect(() => menu.update(card), [menu, card]);
  return menu;
}

interface Navigator {
  getParent: () => Navigator | undefined;
  dispatch: (action: NavigationAction) => void;
}

/** The tabs begin anew, and with them the home that no longer has the device. */
function returnToTabs(navigation: Navigator): void {
  const parent = navigation.getParent();
  if (parent) returnToTabs(parent);
  else navigation.dispatch(CommonActions.reset({ index: 0, routes: [{ name: routes.TABS }] }));
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      flexGrow: 1,
      borderRadius: 16,
      overflow: 'hidden',
      backgroundColor: theme.surface,
    },
  });
