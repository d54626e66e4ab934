import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { font, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { failureMessageKey, type CommandFailure } from './channelTileState';

interface Props {
  pending: boolean;
  error?: CommandFailure;
  /** Shown while nothing runs and nothing failed. */
  value: string;
}

/** A value that a command changes: in its place stands how the command goes. */
export function CommandStatus({ pending, error = false, value }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const newsKey = pending ? 'home.commandPending' : failureMessageKey(error);
  const news = newsKey && i18n.t(newsKey);
  useAnnouncement(news);
  return (
    <View
      accessible={news !== null}
      role={news === null ? undefined : 'status'}
      aria-label={news ?? undefined}
      style={styles.place}
    >
      {pending ? <ActivityIndicator size={20} color={theme.accent} /> : null}
      {!pending && error ? (
        <AppIcon
          name="alert-circle-outline"
          type="MaterialCommunityIcons"
          size={22}
          color={theme.danger}
        />
      ) : null}
      {news === null ? <AppText style={styles.value}>{value}</AppText> : null}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    // As high as its text, so that a wait moves nothing.
    place: { minWidth: 56, minHeight: 28, alignItems: 'center', justifyContent: 'center' },
    value: {
      fontFamily: font.bold,
      fontSize: textSize.title,
      color: theme.accent,
      writingDirection: 'ltr',
    },
  });
