import { StyleSheet, View } from 'react-native';
import { useStore } from '../../core/shapes/useStore';
import { row, select, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { Music } from './music';
import { formatMusicTime, type MusicTrack } from './musicTrack';

type Part = 'playing' | 'selected' | 'other';

const ICONS: Record<Part, { start: IconName; end: IconName }> = {
  playing: { start: 'volume-up', end: 'equalizer' },
  selected: { start: 'music-note', end: 'check-circle-outline' },
  other: { start: 'audiotrack', end: 'play-arrow' },
};

interface Props {
  track: MusicTrack;
  playback: Music['playback'];
}

/** A track of the list. Pressing it plays it. */
export function MusicItem({ track, playback }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const phase = useStore(playback, (state) => (state.track?.id === track.id ? state.phase : null));
  const isInterrupted = useStore(playback, ({ interrupted }) => interrupted);
  const part = phase === null ? 'other' : phase === 'playing' ? 'playing' : 'selected';
  const color = part === 'other' ? theme.textSecondary : theme.accent;
  const label = part === 'other' ? [track.title] : [track.title, i18n.t(`music.${part}`)];
  return (
    <AppPressable
      accessibilityLabel={label.join(select('، ', ', '))}
      accessibilityState={{ selected: part !== 'other' }}
      busy={phase === 'loading'}
      disabled={isInterrupted}
      onPress={() => void playback.select(track.id)}
      style={[styles.card, part !== 'other' && { borderColor: theme.accent }]}
    >
      <AppIcon name={ICONS[part].start} size={24} color={color} />
      <View style={styles.texts}>
        <AppText numberOfLines={2} style={[styles.title, part !== 'other' && { color }]}>
          {track.title}
        </AppText>
        <AppText style={styles.duration}>{formatMusicTime(track.duration * 1000)}</AppText>
      </View>
      <AppIcon name={ICONS[part].end} size={24} color={color} />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      minHeight: 72,
      marginBottom: space.small,
      paddingHorizontal: space.large,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.large,
      backgroundColor: theme.surface,
    },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, textAlign: textStart() },
    duration: {
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
