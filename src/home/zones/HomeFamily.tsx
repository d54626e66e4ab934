import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { zoneApi } from '../../core/api/endpoints/zoneApi';
import type { ResourceId } from '../../core/model/types';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes } from '../../core/routes';
import { useCanOpen } from '../../core/useCanOpen';
import { localizeNumber } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { space } from '../../theme/measures';
import { announce } from '../../ui/accessibility/announce';
import { AppDraggableFlatList } from '../../ui/lists/AppDraggableFlatList';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppNotice } from '../../ui/state/AppNotice';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import type { HomeViewProps } from '../homeViews';
import { useListOrder } from '../useListOrder';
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
  return useListOrder(listed, {
    save: (move) => zoneApi.setOrderZone(homePK, move),
    reload: onRefresh,
    failure: 'home.zoneReorderFailed',
  });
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
