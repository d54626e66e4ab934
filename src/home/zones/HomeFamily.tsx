import { useNavigation } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { zoneApi } from '../../core/api/endpoints/zoneApi';
import { useApi } from '../../core/api/useApi';
import type { Zone } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppDraggableFlatList } from '../../ui/lists/AppDraggableFlatList';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppNotice } from '../../ui/state/AppNotice';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import type { HomeViewProps } from '../homeViews';
import { AddZoneCard } from './AddZoneCard';
import { HomeZoneItem } from './HomeZoneItem';
import { createZoneOrder } from './zoneOrder';

/** The rooms of the home. It is made anew for each home. */
export function HomeFamily({
  family,
  getFamilyList,
  onRefresh,
  onRefreshCancel,
  onShowRoom,
}: HomeViewProps) {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const { enabled: isPanel } = usePanelPolicy();
  const mayReorder = !isPanel && family.permission?.edit === true;
  const { order, zones, reorderBusy, reorderFailed } = useZoneOrder({
    family,
    getFamilyList,
    onRefresh,
  });
  const refreshProps = useListRefresh({ onRefresh, onCancel: onRefreshCancel });
  const bottom = useTabBarSpace() + 24;
  const last = zones.length - 1;

  function open(zone: Zone, position: number) {
    if (!canOpen(routes.ZONE_DETAIL)) return onShowRoom(zone.pk);
    navigation.navigate(routes.ZONE_DETAIL, {
      familyPK: family.pk,
      initialZonePK: zone.pk,
      initialZoneIndex: position,
      family,
    });
  }

  return (
    <View style={styles.view}>
      {reorderFailed ? (
        <AppNotice
          title={i18n.t('requestState.reorderFailed')}
          message={i18n.t('home.zoneReorderFailed')}
          onRetry={() => void order.retry()}
        />
      ) : null}
      <AppDraggableFlatList
        {...refreshProps}
        role="list"
        data={zones}
        keyExtractor={({ pk }) => String(pk)}
        gap={space.medium}
        contentContainerStyle={[styles.content, { paddingBottom: bottom }]}
        onDragEnd={
          mayReorder && !reorderBusy ? ({ from, to }) => void order.move(from, to) : undefined
        }
        renderItem={({ item: zone, index, isActive }) => (
          <HomeZoneItem
            zone={zone}
            onPress={() => open(zone, index)}
            onMoveUp={mayReorder && index > 0 ? () => void order.step(zone, -1) : undefined}
            onMoveDown={mayReorder && index < last ? () => void order.step(zone, 1) : undefined}
            reorderBusy={reorderBusy}
            dragging={isActive}
          />
        )}
        ListFooterComponent={
          mayReorder && canOpen(routes.ZONE_EDIT) ? (
            <AddZoneCard
              onPress={() => navigation.navigate(routes.ZONE_EDIT, { family, zonePK: null })}
            />
          ) : null
        }
      />
    </View>
  );
}

type OrderedHome = Pick<HomeViewProps, 'family' | 'getFamilyList' | 'onRefresh'>;

function useZoneOrder({ family, getFamilyList, onRefresh }: OrderedHome) {
  const { request } = useApi(zoneApi.setOrderZone);
  const [order] = useState(() =>
    createZoneOrder(family.zones, {
      save: (body) => request(family.pk, body),
      // Side by side: the cards wait for both.
      readBack: () => Promise.all([getFamilyList(), onRefresh()]),
      reload: onRefresh,
      onFailure: () =>
        showAppMessage({ message: i18n.t('home.zoneReorderFailed'), type: 'danger' }),
    }),
  );
  useLayoutEffect(() => order.take(family.zones), [order, family.zones]);
  useEffect(() => () => order.close(), [order]);
  return { order, ...useStore(order) };
}

const styles = StyleSheet.create({
  view: { flex: 1, width: '100%' },
  content: {
    width: '100%',
    maxWidth: 760,
    alignSelf: 'center',
    paddingHorizontal: space.screen,
    paddingTop: space.small,
  },
});
