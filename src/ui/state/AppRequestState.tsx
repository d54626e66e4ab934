import {
  ActivityIndicator,
  ScrollView,
  StyleSheet,
  View,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../accessibility/useAnnouncement';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';

export type RequestState = 'loading' | 'error' | 'empty' | 'permission';

interface Preset {
  icon: IconName | null;
  title: PlainTextKey;
  message: PlainTextKey;
}

const PRESETS: Record<RequestState, Preset> = {
  loading: {
    icon: null,
    title: 'requestState.loadingTitle',
    message: 'requestState.loadingMessage',
  },
  error: {
    icon: 'cloud-off',
    title: 'requestState.errorTitle',
    message: 'requestState.errorMessage',
  },
  empty: {
    icon: 'inbox',
    title: 'requestState.emptyTitle',
    message: 'requestState.emptyMessage',
  },
  permission: {
    icon: 'lock-outline',
    title: 'requestState.permissionTitle',
    message: 'requestState.permissionMessage',
  },
};

export interface AppRequestStateProps {
  state?: RequestState;
  /** Null shows no icon. */
  icon?: IconName | null;
  iconType?: IconFamily;
  /** An empty text hides the line; without one the state speaks for itself. */
  title?: string | null;
  message?: string | null;
  onRetry?: () => void;
  retryLabel?: string;
  /** Null for what is no second try. */
  retryIcon?: IconName | null;
  /** Shown only together with its label. */
  onSecondaryPress?: () => void;
  secondaryLabel?: string;
  /** The small form, inside a list or a card. */
  compact?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** What a screen shows in place of content that is on its way, missing, empty or not for this person. */
export function AppRequestState({
  state = 'loading',
  icon = PRESETS[state].icon,
  iconType,
  title,
  message,
  onRetry,
  retryLabel,
  retryIcon = 'refresh',
  onSecondaryPress,
  secondaryLabel,
  compact = false,
  style,
}: AppRequestStateProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const heading = title ?? i18n.t(PRESETS[state].title);
  const explanation = message ?? i18n.t(PRESETS[state].message);
  useAnnouncement(state === 'error' ? `${heading}. ${explanation}` : null);
  const content = (
    <View
      role="status"
      aria-live="polite"
      style={[styles.container, compact ? styles.compact : styles.full, style]}
    >
      {state === 'loading' ? (
        <View aria-hidden>
          <ActivityIndicator size="small" color={theme.accent} />
        </View>
      ) : null}
      {state !== 'loading' && icon ? (
        <View style={[styles.tile, compact && styles.compactTile]}>
          <AppIcon
            name={icon}
            type={iconType}
            size={compact ? 24 : 34}
            color={state === 'error' ? theme.danger : theme.accent}
          />
        </View>
      ) : null}
      {heading ? (
        <AppText style={[styles.title, compact && styles.compactTitle]}>{heading}</AppText>
      ) : null}
      {explanation ? <AppText style={styles.message}>{explanation}</AppText> : null}
      {onRetry ? (
        <RetryButton
          label={retryLabel || i18n.t('public.tryAgain')}
          icon={retryIcon}
          onPress={onRetry}
        />
      ) : null}
      {onSecondaryPress && secondaryLabel ? (
        <AppPressable
          accessibilityLabel={secondaryLabel}
          onPress={onSecondaryPress}
          pressedStyle={styles.pressed}
          style={styles.button}
        >
          <AppText style={styles.secondaryLabel}>{secondaryLabel}</AppText>
        </AppPressable>
      ) : null}
    </View>
  );
  if (compact) return content;
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.pageContent}>
      {content}
    </ScrollView>
  );
}

interface RetryButtonProps {
  label: string;
  icon: IconName | null;
  onPress: () => void;
}

function RetryButton({ label, icon, onPress }: RetryButtonProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={label}
      onPress={() => onPress()}
      pressedStyle={styles.pressed}
      style={[styles.button, styles.retry]}
    >
      {icon ? <AppIcon name={icon} size={18} color={theme.accent} /> : null}
      <AppText style={styles.retryLabel}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    container: {
      width: '100%',
      maxWidth: 440,
      alignSelf: 'center',
      alignItems: 'center',
      justifyContent: 'center',
    },
    page: { width: '100%' },
    pageContent: { flexGrow: 1 },
    full: { flexGrow: 1, minHeight: 220, padding: space.huge },
    compact: { flexGrow: 0, flexShrink: 0, padding: space.medium },
    tile: {
      width: 64,
      height: 64,
      borderRadius: 22,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.surface,
    },
    compactTile: { width: 44, height: 44, borderRadius: 16 },
    title: { marginTop: space.large, fontSize: 16, fontFamily: font.bold, textAlign: 'center' },
    compactTitle: { marginTop: space.small, fontSize: 14 },
    message: {
      marginTop: space.tiny,
      fontSize: textSize.small,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: 'center',
    },
    button: {
      minHeight: touchSize,
      marginTop: space.medium,
      paddingHorizontal: space.large,
      borderRadius: 14,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
    },
    pressed: { opacity: 0.7, transform: [{ scale: 0.98 }] },
    retry: { backgroundColor: withAlpha(theme.accent, 0x18) },
    retryLabel: { fontSize: textSize.note, color: theme.accent },
    secondaryLabel: { fontSize: textSize.note, color: theme.textSecondary },
  });
