import { type RouteProp, useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { type RouteParams, routes } from '../../core/routes';
import {
  useFamilyOperations,
  useFamilySelection,
} from '../../core/selection/SelectedFamilyProvider';
import { useCanOpen } from '../../core/useCanOpen';
import { DeviceCard } from '../../devices/card/DeviceCard';
import { DeviceMenuProvider } from '../../devices/menu/DeviceMenuProvider';
import { AsItWas } from '../../home/AsItWas';
import { useListOrder } from '../../home/useListOrder';
import { useOwnHome } from '../../home/useOwnHome';
import { useShownHome, zoneOf } from '../../home/useShownHome';
import { i18n } from '../../i18n/i18n';
import { afterFrame } from '../../platform/idle';
import { space } from '../../theme/measures';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppDraggableFlatList } from '../../ui/lists/AppDraggableFlatList';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppNotice } from '../../ui/state/AppNotice';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { useAsOfText } from '../../ui/state/useAsOfText';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { ClosedScreen } from '../ClosedScreen';
import { DeviceDragHandle } from './DeviceDragHandle';
import { ZoneTabStrip } from './ZoneTabStrip';

/** The rooms of the home one by one, each with its devices in their order. */
export function ZoneDetail() {
  const { zonePK } = useRoute<RouteProp<RouteParams, 'ZoneDetail'>>().params;
  const [active, setActive] = useState<ResourceId>(zonePK);
  const { refreshSelectedFamily } = useFamilyOperations();
  useFocusEffect(
    useCallback(() => afterFrame(() => void refreshSelectedFamily()), [refreshSelectedFamily]),
  );
  const hasFailed = useFamilySelection(({ error }) => error !== null);
  const asOf = useAsOfText();
  const homePK = useOwnHome();
  const zones = useShownHome((home) => home?.zones.map(({ pk, name }) => ({ pk, name })) ?? null);
  const zone = zones?.find(({ pk }) => sameID(pk, active));
  if (homePK === null || !zones) return <ClosedScreen title={i18n.t('home.zoneInfo')} />;

  return (
    <DeviceMenuProvider>
      <AppScreen>
        <AppHeader
          back
          title={zone?.name ?? i18n.t('home.zoneInfo')}
          subtitle={asOf}
          right={zone ? <EditButton zonePK={zone.pk} /> : null}
          style={styles.header}
        />
        {hasFailed ? (
          <AppNotice
            title={i18n.t('requestState.refreshFailed')}
            message={i18n.t('requestState.errorMessage')}
            onRetry={() => void refreshSelectedFamily()}
          />
        ) : null}
        {zones.length > 1 ? (
          <ZoneTabStrip zones={zones} active={active} onChange={setActive} />
        ) : null}
        {zone ? (
          <AsItWas>
            <ZoneDevices key={zone.pk} zonePK={zone.pk} />
          </AsItWas>
        ) : (
          <AppRequestState
            state="empty"
            message={i18n.t(zones.length ? 'home.zoneUnavailable' : 'requestState.zonesEmpty')}
            onRetry={() => void refreshSelectedFamily()}
            secondaryLabel={zones.length ? i18n.t('home.openFirstZone') : undefined}
            onSecondaryPress={() => zones[0] && setActive(zones[0].pk)}
          />
        )}
      </AppScreen>
    </DeviceMenuProvider>
  );
}

function EditButton({ zonePK }: { zonePK: ResourceId }) {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const mayEdit = useMayEdit();
  if (!mayEdit || !canOpen(routes.ZONE_EDIT)) return null;
  return (
    <AppIconButton
      name="edit"
      size={22}
      accessibilityLabel={i18n.t('home.zoneInfo')}
      onPress={() => navigation.navigate(routes.ZONE_EDIT, { zonePK })}
    />
  );
}

/** Whether the user may change the home. On a wall panel nobody may. */
function useMayEdit(): boolean {
  const { enabled: isPanel } = usePanelPolicy();
  const mayEdit = useShownHome((home) => home?.permission?.edit === true);
  return mayEdit && !isPanel;
}

function ZoneDevices({ zonePK }: { zonePK: ResourceId }) {
  const { refreshSelectedFamily, cancelFamilyRequest } = useFamilyOperations();
  const refreshProps = useListRefresh({
    onRefresh: refreshSelectedFamily,
    onCancel: cancelFamilyRequest,
  });
  const { order, items, reorderBusy, reorderFailed } = useDeviceOrder(zonePK);
  const mayReorder = useMayEdit() && items.length > 1;
  const last = items.length - 1;
  if (items.length === 0) {
    return (
      <AppRequestState
        icon="devices-other"
        title={i18n.t('home.noDevicesTitle')}
        message={i18n.t('home.noDevicesHint')}
        state="empty"
      />
    );
  }
  return (
    <View style={styles.view}>
      {reorderFailed ? (
        <AppNotice
          title={i18n.t('requestState.reorderFailed')}
          onRetry={() => void order.retry()}
        />
      ) : null}
      <AppDraggableFlatList
        {...refreshProps}
        data={items}
        keyExtractor={String}
        gap={space.medium}
        contentContainerStyle={styles.content}
        onDragEnd={
          mayReorder && !reorderBusy ? ({ from, to }) => void order.move(from, to) : undefined
        }
        renderItem={({ item: pk, index }) => (
          <View>
            <DeviceCard
              pk={pk}
              onMoveUp={mayReorder && index > 0 ? () => void order.step(pk, -1) : undefined}
              onMoveDown={mayReorder && index < last ? () => void order.step(pk, 1) : undefined}
              place={index + 1}
              count={items.length}
              reorderBusy={reorderBusy}
            />
            {mayReorder ? <DeviceDragHandle /> : null}
          </View>
        )}
      />
    </View>
  );
}

function useDeviceOrder(zonePK: ResourceId) {
  const { refreshSelectedFamily } = useFamilyOperations();
  const homePK = useShownHome((home) => home?.pk ?? '');
  const listed = useShownHome(
    (home) => zoneOf(home, zonePK)?.registrations.map(({ pk }) => pk) ?? [],
  );
  return useListOrder(listed, {
    save: (move) => registrationApi.setOrderRegistration({ homePK, zonePK }, move),
    reload: refreshSelectedFamily,
    failure: 'home.deviceReorderFailed',
  });
}

const styles = StyleSheet.create({
  header: { maxWidth: 760 },
  view: { flex: 1, width: '100%' },
  content: {
    width: '100%',
    maxWidth: 760,
    alignSelf: 'center',
    paddingHorizontal: space.medium,
    paddingBottom: space.huge,
  },
});
