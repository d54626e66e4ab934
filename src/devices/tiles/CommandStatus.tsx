import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { font, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { failureMessageKey, type CommandFailure } from './channelTileState';

interface Props {
  pending: boolean;
  error?: CommandFailure;
  /** Shown while nothing runs and nothing failed. */
  value: string;
  /** The value is read out when it changes. A slider says its own. */
  live?: boolean;
}

/** A value that a command changes: in its place stands how the command goes. */
export function CommandStatus({ pending, error = false, value, live = false }: Props) {
  const styles = useThemedStyles(makeStyles);
  const newsKey = pending ? 'home.commandPending' : failureMessageKey(error);
  return (
    <View style={styles.place}>
      {newsKey ? <News isPending={pending} text={i18n.t(newsKey)} /> : null}
      <View aria-live={live ? 'polite' : undefined}>
        {newsKey ? null : <AppText style={styles.value}>{value}</AppText>}
      </View>
    </View>
  );
}

function News({ isPending, text }: { isPending: boolean; text: string }) {
  const { theme } = useActiveTheme();
  return (
    <View accessible role="img" aria-label={text}>
      {isPending ? (
        <ActivityIndicator size={20} color={theme.accent} />
      ) : (
        <AppIcon
          name="alert-circle-outline"
          type="MaterialCommunityIcons"
          size={22}
          color={theme.danger}
        />
      )}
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
