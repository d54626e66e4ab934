import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useStore } from '../../core/shapes/useStore';
import { localizeNumber, percentSign } from '../../i18n/digits';
import { ltrLayout, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { Slider } from '../../ui/lists/Slider';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppText } from '../../ui/text/AppText';
import type { Music } from './music';
import { playbackStatus } from './musicTexts';
import { formatMusicTime } from './musicTrack';

interface Props {
  playback: Music['playback'];
}

/** What plays now, and all that can be done with it. */
export function MusicPlayer({ playback, compact = false }: Props & { compact?: boolean }) {
  const styles = useThemedStyles(makeStyles);
  const { theme } = useActiveTheme();
  const track = useStore(playback, (state) => state.track);
  const phase = useStore(playback, (state) => state.phase);
  const interrupted = useStore(playback, (state) => state.interrupted);
  return (
    <View style={[styles.card, compact && styles.compact]}>
      <AppText role="heading" aria-level={2} style={styles.heading}>
        {i18n.t('music.nowPlaying')}
      </AppText>
      {track ? (
        <>
          <AppText numberOfLines={compact ? 2 : 3} style={styles.title}>
            {track.title}
          </AppText>
          {/* What is wrong with a track is said below, with a way on. */}
          {phase === 'error' && !interrupted ? null : (
            <View style={styles.status} role="status" aria-live="polite">
              {phase === 'loading' ? <ActivityIndicator size="small" color={theme.accent} /> : null}
              <AppText style={styles.note}>{playbackStatus({ phase, interrupted })}</AppText>
            </View>
          )}
          {phase === 'error' ? (
            <PlaybackError playback={playback} />
          ) : (
            <>
              <Transport playback={playback} />
              <Position key={track.id} playback={playback} />
            </>
          )}
          <Volume playback={playback} />
        </>
      ) : (
        <AppText style={styles.note}>{i18n.t('music.selectTrack')}</AppText>
      )}
    </View>
  );
}

function PlaybackError({ playback }: Props) {
  const { error, interrupted } = useStore(playback);
  const isGone = error?.code === 'MUSIC_TRACK_UNAVAILABLE';
  return (
    <AppRequestState
      compact
      state="error"
      title=""
      message={i18n.t(isGone ? 'music.unavailableTrack' : 'music.playbackError')}
      retryLabel={i18n.t('music.retry')}
      onRetry={interrupted ? undefined : () => void playback.retry()}
      secondaryLabel={i18n.t('music.next')}
      onSecondaryPress={interrupted ? undefined : () => void playback.next()}
    />
  );
}

function Transport({ playback }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const phase = useStore(playback, (state) => state.phase);
  const interrupted = useStore(playback, (state) => state.interrupted);
  const isLoading = phase === 'loading';
  // Pausing an interrupted track keeps it from playing on by itself.
  const isActive = phase === 'playing' || interrupted;
  return (
    <View style={styles.transport}>
      <AppIconButton
        name="skip-previous"
        size={28}
        accessibilityLabel={i18n.t('music.previous')}
        disabled={isLoading || interrupted}
        onPress={() => void playback.previous()}
      />
      <AppIconButton
        name={isActive ? 'pause' : 'play-arrow'}
        size={32}
        border
        color={theme.onAccent}
        color_bg={theme.accent}
        accessibilityLabel={i18n.t(isActive ? 'music.pause' : 'music.play')}
        disabled={isLoading}
        onPress={() => void (isActive ? playback.pause() : playback.play())}
      />
      <AppIconButton
        name="skip-next"
        size={28}
        accessibilityLabel={i18n.t('music.next')}
        disabled={isLoading || interrupted}
        onPress={() => void playback.next()}
      />
    </View>
  );
}

/** Made anew for each track: a drag that outlives its track seeks nothing. */
function Position({ playback }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { phase, positionMillis, durationMillis } = useStore(playback);
  const [dragged, setDragged] = useState<number | null>(null);
  const shown = Math.min(durationMillis, dragged ?? positionMillis);
  const [elapsed, total] = [formatMusicTime(shown), formatMusicTime(durationMillis)];
  return (
    <>
      <Slider
        accessibilityLabel={i18n.t('music.seek')}
        value={shown}
        valueText={elapsed}
        minimumValue={0}
        maximumValue={Math.max(1, durationMillis)}
        step={1000}
        disabled={phase === 'loading' || durationMillis === 0}
        onMove={setDragged}
        onRelease={(value) => void playback.seek(Math.floor(value))}
      />
      <View style={styles.times}>
        <AppText aria-label={`${i18n.t('music.elapsed')}: ${elapsed}`} style={styles.time}>
          {elapsed}
        </AppText>
        <AppText aria-label={`${i18n.t('music.total')}: ${total}`} style={styles.time}>
          {total}
        </AppText>
      </View>
    </>
  );
}

function Volume({ playback }: Props) {
  const styles = useThemedStyles(makeStyles);
  const volume = useStore(playback, (state) => state.volume);
  return (
    <View style={styles.volume}>
      <AppText style={styles.note}>{i18n.t('music.musicVolume')}</AppText>
      <Slider
        accessibilityLabel={i18n.t('music.musicVolume')}
        value={volume}
        valueText={`${localizeNumber(Math.round(volume * 100))}${percentSign()}`}
        minimumValue={0}
        maximumValue={1}
        step={0.05}
        onRelease={(value) => void playback.setVolume(value)}
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      padding: space.large,
      gap: space.small,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    compact: { marginBottom: space.large },
    heading: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    title: { fontSize: textSize.title, fontFamily: font.bold, textAlign: textStart() },
    status: { flexDirection: 'row', gap: space.small },
    note: { flex: 1, color: theme.textSecondary, textAlign: textStart() },
    transport: {
      ...ltrLayout,
      flexDirection: 'row',
      justifyContent: 'center',
      alignItems: 'center',
      gap: space.huge,
    },
    times: { ...ltrLayout, flexDirection: 'row', justifyContent: 'space-between' },
    time: { fontSize: textSize.small, color: theme.textSecondary },
    volume: { marginTop: space.small },
  });
