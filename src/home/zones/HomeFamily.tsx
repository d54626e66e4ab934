import { useNavigation } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { zoneApi } from '../../core/api/endpoints/zoneApi';
import { FORBIDDEN } from '../../core/api/http';
import { liveHome } from '../../core/family/liveHome';
import type { ResourceId } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { localizeNumber } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { announce } from '../../ui/accessibility/announce';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppDraggableFlatList } from '../../ui/lists/AppDraggableFlatList';
import { createListOrder } from '../../ui/lists/createListOrder';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppNotice } from '../../ui/state/AppNotice';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import type { HomeViewProps } from '../homeViews';
import { useShownHome } from '../useShownHome';
import { AddZoneCard } from './AddZoneCard';
import { HomeZoneItem } from './HomeZoneItem';

/** The rooms of the home. It is made anew for each home. */
export function HomeFamily({ onRefresh, onRefreshCancel, onShowRoom, header }: HomeViewProps) {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const { enabled: isPanel } = usePanelPolicy();
  const mayEdit = useShownHome((home) => home?.permission?.edit === true);
  const mayReorder = !isPanel && mayEdit;
  const { order, items: zones, reorderBusy, reorderFailed } = useZoneOrder(onRefresh);
  const refreshProps = useListRefresh({ onRefresh, onCancel: onRefreshCancel });
  const bottom = useTabBarSpace() + 24;
  const last = zones.length - 1;

  function move(zonePK: ResourceId, place: number, step: 1 | -1) {
    void order.step(zonePK, step);
    announce(
      i18n.t('home.placeOf', {
        place: localizeNumber(place + step, 0),
        count: localizeNumber(zones.length, 0),
      }),
    );
  }

  function open(zonePK: ResourceId) {
    if (canOpen(routes.ZONE_DETAIL)) navigation.navigate(routes.ZONE_DETAIL, { zonePK });
    else onShowRoom(zonePK);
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
        role="list"
        data={zones}
        keyExtractor={String}
        gap={space.medium}
        contentContainerStyle={[styles.content, { paddingBottom: bottom }]}
        onDragEnd={
          mayReorder && !reorderBusy ? ({ from, to }) => void order.move(from, to) : undefined
        }
        renderItem={({ item: pk, index, isActive }) => (
          <HomeZoneItem
            pk={pk}
            onPress={() => open(pk)}
            onMoveUp={mayReorder && index > 0 ? () => move(pk, index + 1, -1) : undefined}
            onMoveDown={mayReorder && index < last ? () => move(pk, index + 1, 1) : undefined}
            reorderBusy={reorderBusy}
            dragging={isActive}
          />
        )}
        ListHeaderComponent={header ? <View style={styles.header}>{header}</View> : null}
        ListFooterComponent={
          mayReorder && canOpen(routes.ZONE_EDIT) ? (
            <AddZoneCard onPress={() => navigation.navigate(routes.ZONE_EDIT, { zonePK: null })} />
          ) : null
        }
      />
    </View>
  );
}

function useZoneOrder(onRefresh: HomeViewProps['onRefresh']) {
  const homePK = useShownHome((home) => home?.pk ?? '');
  const listed = useShownHome((home) => home?.zones.map(({ pk }) => pk) ?? []);
  const [order] = useState(() =>
    createListOrder(listed, {
      async save(move) {
        if (!(await liveHome.confirmed())) return FORBIDDEN;
        return zoneApi.setOrderZone(homePK, move);
      },
      readBack: onRefresh,
      reload: onRefresh,
      onUnseenFailure: () =>
        showAppMessage({ message: i18n.t('home.zoneReorderFailed'), type: 'danger' }),
    }),
  );
  useLayoutEffect(() => order.take(listed), [order, listed]);
  useEffect(() => () => order.close(), [order]);
  return { order, ...useStore(order) };
}

const styles = StyleSheet.create({
  view: { flex: 1, width: '100%' },
  // The header has margins of its own, so those of the list are taken back.
  header: { marginHorizontal: -space.screen, marginBottom: space.small, alignItems: 'center' },
  content: {
    width: '100%',
    maxWidth: 760,
    alignSelf: 'center',
    paddingHorizontal: space.screen,
    paddingTop: space.small,
  },
});
