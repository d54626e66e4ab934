/*
 * Draws the scenes tab from a store that does the reading. Focus starts a read, the store turns
 * the reply into a state, and that state decides between cards, a loading view and a message.
 * Refreshing the list and trying again go through the same `read`, so the store has the say over
 * each request.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { featureAllowed } from '../../core/panel/policy';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { panelText } from '../../i18n/panelText';
import { space } from '../../theme/measures';
import { sceneGridLayout } from '../../ui/lists/responsiveGridLayout';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { SceneListItem } from '../../scenes/list/SceneListItem';
import { sceneRecords } from '../../scenes/sceneRecords';
import { readHomeScenes } from '../policy/readHomeScenes';
import { usePanel } from '../settings/usePanel';
import { createPanelScenes } from './createPanelScenes';

/** The scenes that the panel's rules allow, to be run and nothing else. */
export function PanelSceneList({ familyPK }: { familyPK: ResourceId }) {
  const { config } = usePanel();
  const isAllowed = featureAllowed(config, 'scenes');
  // Kept in state so that one store lasts as long as the component; one made at each render would
  // forget what it had read.
  const [scenes] = useState(() =>
    createPanelScenes({
      runtime: panelRuntime,
      readScenes: (...home) => readHomeScenes(sceneApi, ...home),
      records: sceneRecords,
    }),
  );
  const read = useCallback(() => scenes.read(familyPK), [scenes, familyPK]);
  // The inner `useCallback` matters: a new function at each render would cancel and read again
  // each time.
  useFocusEffect(
    useCallback(() => {
      // Other rules may allow other scenes.
      if (config) void read();
      // Runs when the tab loses focus and before the effect runs anew, and ends the store's
      // retries. It is handed over without its object, so `cancel` must not rely on `this`.
      return scenes.cancel;
    }, [config, read, scenes]),
  );
  // Stands before the early returns, because hooks have to run in the same order at each render.
  const shown = useStore(scenes);
  // Asked before the state of the store, so that scenes already read vanish once the rules
  // withdraw them.
  if (!isAllowed) return <AppRequestState state="permission" message={panelText('denied')} />;
  if (shown.state === 'ready') return <SceneCards pks={shown.pks} onRefresh={read} />;
  if (shown.state === 'loading') return <AppRequestState />;
  return (
    <AppRequestState
      state={shown.state}
      message={panelText(shown.state === 'permission' ? 'permission' : 'sceneUnavailable')}
      onRetry={() => void read()}
    />
  );
}

interface CardsProps {
  pks: readonly ResourceId[];
  onRefresh: () => Promise<void>;
}

function SceneCards({ pks, onRefresh }: CardsProps) {
  const { gap, itemWidth, outerInset } = sceneGridLayout(useWindowDimensions().width);
  // Lets the last row be scrolled clear of the tab bar.
  const paddingBottom = useTabBarSpace() + space.huge;
  const refreshProps = useListRefresh({ onRefresh });
  if (pks.length === 0) return <AppRequestState state="empty" />;
  return (
    <ScrollView
      {...refreshProps}
      style={{ width: '100%' }}
      contentContainerStyle={{
        paddingHorizontal: outerInset,
        paddingVertical: space.screen,
        paddingBottom,
      }}
    >
      <View style={{ flexDirection: row(), flexWrap: 'wrap', gap }}>
        {pks.map((pk) => (
          <View key={pk} style={{ width: itemWidth }}>
            <SceneListItem pk={pk} runOnly />
          </View>
        ))}
      </View>
    </ScrollView>
  );
}
