import { FlashList } from '@shopify/flash-list';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { useStore } from '../../core/shapes/useStore';
import { countText } from '../../i18n/countText';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { space } from '../../theme/measures';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppTextInput } from '../../ui/form/inputs/AppTextInput';
import { usePullToRefresh } from '../../ui/lists/usePullToRefresh';
import { useRefreshLifecycle } from '../../ui/lists/useRefreshLifecycle';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { LibraryBanner, LibraryState } from './LibraryState';
import { type Music, useMusic } from './music';
import { MusicItem } from './MusicItem';
import { musicListLayout } from './musicListLayout';
import { MusicPlayer } from './MusicPlayer';
import { filterMusicTracks } from './musicTrack';

export function MusicScreen() {
  const music = useMusic();
  return music ? <MusicPage {...music} /> : <AppScreen loading />;
}

function MusicPage({ library, playback }: Music) {
  const { phase, tracks } = useStore(library);
  const [query, setQuery] = useState('');
  const { refreshing, refreshKey, refresh } = useRefreshLifecycle({
    onRefresh: () => library.scan(),
    onCancel: (reason) => library.cancel(reason),
  });
  const { refreshProps } = usePullToRefresh({
    refreshing,
    refreshKey,
    onRefresh: () => void refresh(),
  });
  useLibraryCheck(library);
  const { width, height } = useWindowDimensions();
  const { contentWidth, sideBySide, playerWidth } = musicListLayout(width, height);
  const bottom = useTabBarSpace() + space.medium;
  const hasPlayer = useStore(playback, ({ track }) => track !== null) || tracks.length > 0;
  const isBusy = phase === 'idle' || phase === 'checking' || phase === 'scanning';
  const rescan = () => void refresh();
  const shown = filterMusicTracks(tracks, query);

  return (
    <AppScreen>
      <View style={[styles.page, { maxWidth: contentWidth }]}>
        <AppHeader
          style={{ maxWidth: contentWidth }}
          title={i18n.t('music.title')}
          subtitle={joinParts(
            i18n.t('music.onTablet'),
            countText('music.trackCount', tracks.length),
          )}
          right={
            <AppIconButton
              name="refresh"
              size={24}
              accessibilityLabel={i18n.t('music.rescan')}
              busy={isBusy || refreshing}
              onPress={rescan}
            />
          }
        />
        <View style={styles.search}>
          <AppTextInput
            iconName="search"
            placeholder={i18n.t('music.search')}
            returnKeyType="search"
            clearButtonMode="while-editing"
            value={query}
            onChangeText={setQuery}
          />
        </View>
        <View style={[styles.body, sideBySide && { flexDirection: row() }]}>
          <FlashList
            {...refreshProps}
            data={shown}
            keyExtractor={({ id }) => id}
            renderItem={({ item }) => <MusicItem track={item} playback={playback} />}
            ListHeaderComponent={
              <>
                {hasPlayer && !sideBySide ? <MusicPlayer compact playback={playback} /> : null}
                <LibraryBanner library={library} onRetry={rescan} />
              </>
            }
            ListEmptyComponent={<LibraryState library={library} onRetry={rescan} />}
            keyboardShouldPersistTaps="handled"
            keyboardDismissMode="on-drag"
            contentContainerStyle={{ paddingHorizontal: space.medium, paddingBottom: bottom }}
            style={styles.list}
          />
          {hasPlayer && sideBySide ? (
            <ScrollView
              style={{ flexGrow: 0, width: playerWidth }}
              contentContainerStyle={{ paddingHorizontal: space.medium, paddingBottom: bottom }}
            >
              <MusicPlayer playback={playback} />
            </ScrollView>
          ) : null}
        </View>
      </View>
    </AppScreen>
  );
}

/** Looks whether the files may still be read: when the tab opens, and when the panel wakes there. */
function useLibraryCheck(library: Music['library']): void {
  const { foreground, sleeping } = usePanelPolicy();
  const isLookedAt = useIsFocused() && foreground && !sleeping;
  useEffect(() => {
    if (isLookedAt) void library.scan({ refresh: false });
  }, [isLookedAt, library]);
}

const styles = StyleSheet.create({
  page: { flex: 1, width: '100%' },
  search: { paddingHorizontal: space.medium },
  body: { flex: 1 },
  list: { flex: 1 },
});
