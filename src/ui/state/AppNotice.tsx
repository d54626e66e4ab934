import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { elevation, font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../accessibility/useAnnouncement';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';

interface Props {
  title: string;
  /** Where the title leaves something open. */
  message?: string;
  onRetry: () => void;
  /** What is below it may no longer be true. */
  urgent?: boolean;
  /** The way on without another try. Shown only together with its label. */
  secondaryLabel?: string;
  onSecondaryPress?: () => void;
}

/** What failed while the content below it still holds. Where it does not, use `AppRequestState`. */
export function AppNotice({
  title,
  message,
  onRetry,
  urgent = false,
  secondaryLabel,
  onSecondaryPress,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  useAnnouncement([title, message].filter(Boolean).join('. '));
  return (
    <View style={styles.frame}>
      <View role={urgent ? 'alert' : 'status'} aria-live="polite" style={styles.card}>
        {large ? null : (
          <View style={styles.tile}>
            <AppIcon name="cloud-off" size={20} color={theme.danger} />
          </View>
        )}
        <View style={styles.texts}>
          <AppText style={styles.title}>{title}</AppText>
          {message ? <AppText style={styles.message}>{message}</AppText> : null}
          <View style={styles.actions}>
            <Action label={i18n.t('public.tryAgain')} onPress={onRetry} />
            {secondaryLabel && onSecondaryPress ? (
              <Action label={secondaryLabel} onPress={onSecondaryPress} />
            ) : null}
          </View>
        </View>
      </View>
    </View>
  );
}

function Action({ label, onPress }: { label: string; onPress: () => void }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable accessibilityLabel={label} onPress={() => onPress()} style={styles.action}>
      <AppText style={styles.actionLabel}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    frame: {
      width: '100%',
      maxWidth: 760,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      paddingVertical: space.small,
    },
    card: {
      ...elevation.card,
      paddingTop: space.medium,
      paddingHorizontal: space.medium,
      borderRadius: radius.large,
      flexDirection: row(),
      gap: space.medium,
      backgroundColor: theme.surface,
    },
    tile: {
      width: 36,
      height: 36,
      borderRadius: radius.medium,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.danger, 0x1a),
    },
    texts: { flex: 1 },
    title: { fontSize: textSize.note, lineHeight: 22, fontFamily: font.bold },
    message: { fontSize: textSize.small, lineHeight: 20, color: theme.textSecondary },
    actions: { flexDirection: row(), flexWrap: 'wrap', columnGap: space.large },
    action: {
      flexShrink: 1,
      minHeight: touchSize,
      justifyContent: 'center',
      borderRadius: radius.small,
    },
    actionLabel: { fontSize: textSize.note, fontFamily: font.bold, color: theme.accent },
  });
