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
  /** What was asked for last, or what the device says. */
  value: string;
  /** The value is read out when it changes. A slider says its own. */
  live?: boolean;
  /** The value is what the dialog is about. */
  large?: boolean;
}

/** A value that commands change, with a sign beside it for how the last one goes. */
export function CommandStatus({
  pending,
  error = false,
  value,
  live = false,
  large = false,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const newsKey = pending ? 'home.commandPending' : failureMessageKey(error);
  return (
    <View style={styles.place}>
      <AppText
        aria-live={live ? 'polite' : undefined}
        style={[styles.value, large && styles.large]}
      >
        {value}
      </AppText>
      {newsKey ? <Sign isPending={pending} text={i18n.t(newsKey)} /> : null}
    </View>
  );
}

function Sign({ isPending, text }: { isPending: boolean; text: string }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View accessible role="img" aria-label={text} style={styles.sign}>
      {isPending ? (
        <ActivityIndicator size={16} color={theme.accent} />
      ) : (
        <AppIcon
          name="alert-circle-outline"
          type="MaterialCommunityIcons"
          size={18}
          color={theme.danger}
        />
      )}
    </View>
  );
}

/** Room for the sign on both sides, so that it moves nothing when it comes and goes. */
const SIGN = 22;

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    place: {
      minWidth: 56,
      minHeight: 28,
      paddingHorizontal: SIGN,
      alignItems: 'center',
      justifyContent: 'center',
    },
    value: {
      fontFamily: font.bold,
      fontSize: textSize.title,
      color: theme.accent,
      writingDirection: 'ltr',
    },
    large: { fontSize: textSize.figure, lineHeight: 44, color: theme.textPrimary },
    sign: { position: 'absolute', right: 0 },
  });
