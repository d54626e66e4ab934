import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import * as keyboard from '../../platform/keyboard';
import { elevation, font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { useTabChrome } from '../../ui/tabChrome/TabChromeProvider';
import {
  MINI_PLAYER_GAP,
  MINI_PLAYER_MIN_HEIGHT,
  TAB_BAR_MAX_WIDTH,
  TAB_BAR_PHONE_GUTTER,
  tabBarClearance,
} from '../../ui/tabChrome/tabBarLayout';
import { AppText } from '../../ui/text/AppText';
import { type Music, useMusic } from './music';
import { playbackStatus } from './musicTexts';

interface Props {
  /** The tab that is open. */
  currentRoute: string;
  /** Opens the tab of the music. */
  onOpen: () => void;
}

/** Floats above the tab bar while a track is selected, on every tab but that of the music. */
export function MusicMiniPlayer(props: Props) {
  const music = useMusic();
  return music ? <FloatingPlayer {...props} {...music} /> : null;
}

function FloatingPlayer({ currentRoute, onOpen, playback, voiceVisible }: Props & Music) {
  const hasTrack = useStore(playback, ({ track }) => track !== null);
  const isVoiceShown = useStore(voiceVisible);
  const areTabsShown = useIsFocused();
  const isTyping = useSyncExternalStore(keyboard.subscribe, keyboard.isKeyboardOpen);
  const isReserved = hasTrack && areTabsShown && !isTyping && currentRoute !== routes.MUSIC;
  const { miniPlayerHeight, setMiniPlayerHeight } = useTabChrome();
  const { bottom } = useSafeAreaInsets();
  // The room stays while the voice assistant shows something there, so that nothing jumps. It is kept
  // before the card is measured, which may need more of it for large texts.
  useLayoutEffect(() => {
    if (!isReserved) return undefined;
    setMiniPlayerHeight(MINI_PLAYER_MIN_HEIGHT);
    return () => setMiniPlayerHeight(0);
  }, [isReserved, setMiniPlayerHeight]);
  if (!isReserved || isVoiceShown) return null;
  return (
    <View
      style={[styles.layer, { bottom: tabBarClearance(bottom) + MINI_PLAYER_GAP }]}
      onLayout={({ nativeEvent }) => {
        const height = Math.max(MINI_PLAYER_MIN_HEIGHT, Math.ceil(nativeEvent.layout.height));
        if (height !== miniPlayerHeight) setMiniPlayerHeight(height);
      }}
    >
      <Card playback={playback} onOpen={onOpen} />
    </View>
  );
}

function Card({ playback, onOpen }: Pick<Music & Props, 'playback' | 'onOpen'>) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const track = useStore(playback, (state) => state.track);
  const phase = useStore(playback, (state) => state.phase);
  const interrupted = useStore(playback, (state) => state.interrupted);
  const isActive = phase === 'playing' || interrupted;
  const title = track?.title ?? '';
  const [icon, label, act] =
    phase === 'error'
      ? (['refresh', 'music.retry', playback.retry] as const)
      : isActive
        ? (['pause', 'music.pause', playback.pause] as const)
        : (['play-arrow', 'music.play', playback.play] as const);
  return (
    <View style={styles.card}>
      <AppPressable
        accessibilityLabel={`${i18n.t('music.nowPlaying')}: ${title}`}
        onPress={onOpen}
        style={styles.texts}
      >
        <AppText numberOfLines={2} style={styles.title}>
          {title}
        </AppText>
        <AppText role="status" aria-live="polite" style={styles.status}>
          {playbackStatus({ phase, interrupted })}
        </AppText>
      </AppPressable>
      {phase === 'loading' ? (
        <View style={styles.spinner}>
          <ActivityIndicator size="small" color={theme.accent} />
        </View>
      ) : (
        <AppIconButton
          name={icon}
          size={26}
          accessibilityLabel={i18n.t(label)}
          disabled={phase === 'error' && interrupted}
          onPress={() => void act()}
        />
      )}
      <AppIconButton
        name="skip-next"
        size={24}
        accessibilityLabel={i18n.t('music.next')}
        disabled={phase === 'loading' || interrupted}
        onPress={() => void playback.next()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: TAB_BAR_PHONE_GUTTER,
    right: TAB_BAR_PHONE_GUTTER,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
});

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.raised,
      width: '100%',
      maxWidth: TAB_BAR_MAX_WIDTH,
      minHeight: MINI_PLAYER_MIN_HEIGHT,
      paddingHorizontal: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      borderRadius: radius.large,
      backgroundColor: theme.surfaceElevated,
    },
    texts: { flex: 1, minHeight: touchSize, justifyContent: 'center' },
    title: { fontFamily: font.bold, textAlign: textStart() },
    status: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    spinner: { width: touchSize, height: touchSize, justifyContent: 'center' },
  });
