import { useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import { row } from '../../i18n/direction';
import { panelText, type PanelTextKey } from '../../i18n/panelText';
import { withAlpha } from '../../theme/color';
import { elevation, font, radius, space, textSize } from '../../theme/measures';
import { legacyColors, type Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { cameraPlayerLayout } from './cameraLayout';
import {
  createCameraPlaybackController,
  type CameraPlaybackState,
} from './createCameraPlaybackController';
import type { PanelCameraSummary } from './createCameraRepository';
import { openCamera } from './openCamera';
import { panelCameraRepository } from './panelCameraRepository';
import { Stream } from './Stream';
import { useSize } from './useSize';

/** Below this a failure has no room for its icon. */
const ROOM_FOR_ICON = 220;

interface Props {
  camera: PanelCameraSummary;
  homeID: ResourceId;
  /** Whether it may show anything now. */
  active: boolean;
  maxHeight?: number;
  style?: StyleProp<ViewStyle>;
}

/** One camera's live picture, without sound. */
export function CameraPlayer({ camera, homeID, active, maxHeight, style }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { theme } = useActiveTheme();
  const window = useWindowDimensions();
  const { size, onLayout } = useSize();
  const layout = cameraPlayerLayout({
    width: size?.width ?? window.width,
    windowHeight: window.height,
    maxHeight,
  });
  const { controller, state, address, retry } = useCameraStream(camera.id, homeID, active);
  return (
    <View onLayout={onLayout} style={[styles.card, style]}>
      <View style={[styles.header, { minHeight: layout.headerHeight }]}>
        <AppIcon name="videocam" size={22} color={theme.accent} />
        <AppText role="heading" aria-level={2} numberOfLines={1} style={styles.name}>
          {camera.name}
        </AppText>
        <View style={styles.badge}>
          <AppIcon name="volume-off" size={16} color={theme.textSecondary} />
          <AppText numberOfLines={1} style={styles.badgeText}>
            {panelText('cameraMuted')}
          </AppText>
        </View>
      </View>
      <View style={[!state.failed && styles.picture, { height: layout.videoHeight }]}>
        {address && active && !state.failed ? (
          <Stream
            uri={address}
            controller={controller}
            generation={state.generation}
            height={layout.videoHeight}
          />
        ) : null}
        <PictureState
          status={state.status}
          height={layout.videoHeight}
          onRetry={active ? retry : undefined}
        />
      </View>
    </View>
  );
}

/** Plays while `active`, and after a failure only when somebody tries again. */
function useCameraStream(cameraID: ResourceId, homeID: ResourceId, active: boolean) {
  const [controller] = useState(createCameraPlaybackController);
  const state = useStore(controller);
  const [address, setAddress] = useState<string | null>(null);
  const [attempt, setAttempt] = useState(0);
  const isForced = useRef(false);
  useEffect(() => {
    if (!active) return;
    const force = isForced.current;
    isForced.current = false;
    return openCamera({
      controller,
      force,
      readAddress: (owner) => panelCameraRepository.url(homeID, cameraID, owner),
      onAddress: setAddress,
    });
  }, [active, attempt, cameraID, controller, homeID]);
  return {
    controller,
    state,
    address,
    retry: () => {
      isForced.current = true;
      setAttempt(attempt + 1);
    },
  };
}

const WAITING: Partial<Record<CameraPlaybackState['status'], PanelTextKey>> = {
  loading: 'cameraLoading',
  buffering: 'buffering',
};
const FAILED: Partial<Record<CameraPlaybackState['status'], PanelTextKey>> = {
  error: 'cameraError',
  'storage-error': 'storageError',
  unsupported: 'cameraUnsupported',
};

interface PictureStateProps {
  status: CameraPlaybackState['status'];
  height: number;
  onRetry?: () => void;
}

/** Lies over the picture while there is none. */
function PictureState({ status, height, onRetry }: PictureStateProps) {
  const styles = useThemedStyles(makeStyles);
  const waiting = WAITING[status];
  const failure = FAILED[status];
  if (failure) {
    return (
      <ScrollView contentContainerStyle={styles.failure}>
        <AppRequestState
          compact
          state="error"
          icon={height < ROOM_FOR_ICON ? null : 'videocam-off'}
          title=""
          message={panelText(failure)}
          onRetry={onRetry}
        />
      </ScrollView>
    );
  }
  if (waiting) {
    return (
      <View role="status" aria-live="polite" style={styles.veil}>
        <ActivityIndicator aria-hidden color={legacyColors.white} />
        <AppText style={styles.waiting}>{panelText(waiting)}</AppText>
      </View>
    );
  }
  if (status === 'playing') return null;
  return (
    <View aria-hidden style={styles.veil}>
      <AppIcon name="videocam-off" size={34} color={legacyColors.white} />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      width: '100%',
      borderRadius: radius.large,
      overflow: 'hidden',
      backgroundColor: theme.surface,
    },
    header: {
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      paddingHorizontal: space.medium,
    },
    name: { flex: 1, fontFamily: font.bold },
    badge: {
      maxWidth: '38%',
      flexDirection: row(),
      alignItems: 'center',
      gap: space.tiny,
      paddingHorizontal: space.small,
      paddingVertical: space.tiny,
      borderRadius: radius.round,
      backgroundColor: theme.divider,
    },
    badgeText: { flexShrink: 1, fontSize: textSize.small, color: theme.textSecondary },
    // What surrounds a picture of another shape is black in every theme.
    picture: { backgroundColor: legacyColors.black },
    veil: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
      backgroundColor: withAlpha(legacyColors.black, 0x66),
    },
    waiting: { color: legacyColors.white, fontSize: textSize.note },
    failure: { flexGrow: 1, justifyContent: 'center' },
  });
