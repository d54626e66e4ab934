import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { usePanelPolicy, type PanelPolicyContextValue } from '../../core/panel/panelContexts';
import { featureAllowed } from '../../core/panel/policy';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { panelText } from '../../i18n/panelText';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { WIDE_CONTENT_MAX_WIDTH } from '../../ui/lists/responsiveGridLayout';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { useShortWindow } from '../../ui/surface/useShortWindow';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { CameraList } from './CameraList';
import { CameraPlayer } from './CameraPlayer';
import { createCameraList } from './createCameraList';
import { useCameraEditor } from './useCameraEditor';
import { useSize } from './useSize';

/** From this width on the player stands beside the list. */
const WIDE = 850;

/** Header and margins, until the room for the cameras has been measured. */
const AROUND = 160;

/** A panel without internet shows its cameras all the same: they are in the home's own network. */
const isPanelAwake = ({ status, foreground, sleeping }: PanelPolicyContextValue) =>
  status === 'ready' && !!foreground && !sleeping;

/** The cameras of the home on the wall panel, and the live picture of one of them. */
export function CameraScreen() {
  const { config } = usePanelPolicy();
  const homeID = config?.homeID;
  if (!homeID || !featureAllowed(config, 'cameras')) {
    return (
      <AppScreen>
        <AppRequestState state="permission" message={panelText('denied')} />
      </AppScreen>
    );
  }
  return <Cameras homeID={homeID} />;
}

function Cameras({ homeID }: { homeID: string }) {
  const panel = usePanelPolicy();
  const canLoad = useIsFocused() && isPanelAwake(panel);
  const [list] = useState(createCameraList);
  const { cameras, selected, failed } = useStore(list);
  const openEditor = useCameraEditor(homeID);
  const { isWide, playerHeight, onLayout } = useBodyLayout();
  const bottom = useTabBarSpace() + GAP;
  const reload = () => list.load(homeID);
  const { policyGeneration, sessionGeneration } = panel;
  useEffect(() => {
    if (!canLoad) return;
    void list.load(homeID);
    return list.cancel;
  }, [canLoad, homeID, list, policyGeneration, sessionGeneration]);

  return (
    <AppScreen>
      <AppHeader
        title={i18n.t('camera.camerasScreen')}
        style={styles.header}
        right={
          panel.adminUnlocked ? (
            <AppIconButton
              name="add"
              accessibilityLabel={i18n.t('camera.cameraCreate')}
              onPress={() => openEditor(null)}
            />
          ) : null
        }
      />
      <View
        onLayout={onLayout}
        style={[styles.body, isWide && [styles.wideBody, { flexDirection: row() }]]}
      >
        {selected ? (
          <View style={isWide ? [styles.widePlayer, { paddingBottom: bottom }] : styles.player}>
            <CameraPlayer
              // A corrected address is played at once, whatever became of the old one.
              key={selected.revision}
              camera={selected}
              homeID={homeID}
              active={canLoad && !failed}
              maxHeight={playerHeight}
              style={!isWide && styles.edgeToEdge}
            />
          </View>
        ) : null}
        <View style={styles.list}>
          {cameras && !failed ? (
            <CameraList
              cameras={cameras}
              selectedID={selected?.id}
              setSelected={list.select}
              canEdit={panel.adminUnlocked === true}
              homeID={homeID}
              onRefresh={reload}
            />
          ) : (
            <AppRequestState
              state={failed ? 'error' : 'loading'}
              message={failed ? panelText('storageError') : undefined}
              onRetry={failed ? () => void reload() : undefined}
            />
          )}
        </View>
      </View>
    </AppScreen>
  );
}

/** Where the player stands, and how high it may be. */
function useBodyLayout() {
  const window = useWindowDimensions();
  const { size, onLayout } = useSize();
  const tabBar = useTabBarSpace();
  const isShort = useShortWindow();
  // Above the list there is no room in a short window: what floats there would cover the cameras.
  const isWide = window.width > window.height && ((size?.width ?? window.width) >= WIDE || isShort);
  const height = size?.height ?? window.height - AROUND;
  const room = isWide ? height - tabBar - GAP - TOP : height * 0.48;
  return { isWide, playerHeight: Math.max(120, room), onLayout };
}

const GAP = 16;
/** As much as above the first camera of the list beside it. */
const TOP = 8;

const styles = StyleSheet.create({
  header: { maxWidth: WIDE_CONTENT_MAX_WIDTH },
  body: { flex: 1, width: '100%', maxWidth: WIDE_CONTENT_MAX_WIDTH },
  wideBody: { paddingHorizontal: GAP, gap: GAP },
  player: { width: '100%' },
  widePlayer: { width: '58%', paddingTop: TOP },
  edgeToEdge: { borderRadius: 0 },
  list: { flex: 1 },
});
