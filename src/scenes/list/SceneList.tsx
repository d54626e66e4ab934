import { FlashList } from '@shopify/flash-list';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { useKeptPlace } from '../../home/devicesView/useKeptPlace';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { textSize } from '../../theme/measures';
import { AppButton } from '../../ui/buttons/AppButton';
import { sceneGridLayout } from '../../ui/lists/responsiveGridLayout';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { SceneListItem } from './SceneListItem';
import { useScenePagination } from './useScenePagination';

/** The scenes of a home, for someone who may change them. It is made anew for each home. */
export function SceneList({ familyPK }: { familyPK: ResourceId }) {
  const { columns, gap, itemWidth, outerInset } = sceneGridLayout(useWindowDimensions().width);
  const bottom = useTabBarSpace();
  const scenes = useScenePagination(familyPK);
  const { data, status, errorMessage, request, cancel, loadMore, remove, startOver } = scenes;
  const list = useKeptPlace<ResourceId[]>(startOver);
  const refreshProps = useListRefresh({ onRefresh: request, onCancel: cancel });
  if (!data) {
    const failure = status === 'error' || status === 'permission' ? status : null;
    return (
      <AppRequestState
        state={failure ?? 'loading'}
        message={errorMessage}
        onRetry={failure ? () => void request() : undefined}
      />
    );
  }
  return (
    <FlashList
      {...refreshProps}
      ref={list}
      key={columns}
      data={rowsOf(data, columns)}
      keyExtractor={String}
      renderItem={({ item: pks }) => (
        <View style={[styles.row, { gap, paddingBottom: gap, flexDirection: row() }]}>
          {pks.map((pk) => (
            <View key={pk} style={{ width: itemWidth }}>
              <SceneListItem
                pk={pk}
                canEdit
                onDeleted={() => void remove(pk)}
                onSilent={() => void request()}
              />
            </View>
          ))}
        </View>
      )}
      onEndReached={() => void loadMore()}
      onEndReachedThreshold={0.25}
      ListHeaderComponent={
        errorMessage ? (
          <AppRequestState
            compact
            state="error"
            title={i18n.t('requestState.refreshFailed')}
            message={errorMessage}
            onRetry={() => void request()}
          />
        ) : null
      }
      ListEmptyComponent={<AppRequestState state="empty" message={i18n.t('scenes.noScene')} />}
      ListFooterComponent={<Footer {...scenes} />}
      contentContainerStyle={{ paddingHorizontal: outerInset, paddingBottom: bottom }}
      style={styles.list}
    />
  );
}

function rowsOf(pks: readonly ResourceId[], columns: number): ResourceId[][] {
  const count = Math.ceil(pks.length / columns);
  return Array.from({ length: count }, (_, at) => pks.slice(at * columns, (at + 1) * columns));
}

type Paging = ReturnType<typeof useScenePagination>;

function Footer({ status, active, nextPage, moreErrorMessage, loadMore, retryMore }: Paging) {
  if (status === 'loadingMore') {
    return <AppRequestState compact title={i18n.t('scenes.loadingMore')} message="" />;
  }
  if (moreErrorMessage) {
    return (
      <AppRequestState
        compact
        state="error"
        title={i18n.t('scenes.loadMoreFailed')}
        message={moreErrorMessage}
        onRetry={() => void retryMore()}
      />
    );
  }
  if (nextPage === null) return null;
  return (
    <AppButton
      title={i18n.t('scenes.loadMore')}
      textSize={textSize.note}
      disabled={!active || status === 'refreshing'}
      onPress={() => void loadMore()}
      style={styles.more}
    />
  );
}

const styles = StyleSheet.create({
  list: { width: '100%' },
  row: { width: '100%' },
  more: { maxWidth: 320, alignSelf: 'center' },
});
