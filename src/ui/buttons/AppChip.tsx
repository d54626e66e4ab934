import { StyleSheet, View } from 'react-native';
import { localizeDigits } from '../../i18n/digits';
import { row } from '../../i18n/direction';
import { space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconFamily, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { AppPressable, type AppPressableProps } from './AppPressable';

interface Props extends Pick<AppPressableProps, 'style' | 'testID'> {
  label: string;
  icon?: IconName;
  iconType?: IconFamily;
  active?: boolean;
  disabled?: boolean;
  /** Shown when it is above 0. */
  badgeCount?: number;
  onPress?: () => void;
}

export function AppChip({
  label,
  icon,
  iconType,
  active = false,
  disabled = false,
  badgeCount = 0,
  onPress,
  style,
  testID,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  // With a space, or the two would be read as one word. People who speak to their device say what
  // they see, so the name holds the count as well.
  const name = badgeCount > 0 ? `${label} ` : label;
  const count = localizeDigits(badgeCount);
  const tint = (idle: string) => {
    if (active) return theme.onAccent;
    return disabled ? theme.textSecondary : idle;
  };
  return (
    <AppPressable
      accessibilityLabel={badgeCount > 0 ? name + count : label}
      accessibilityState={{ selected: active }}
      disabled={disabled || !onPress}
      onPress={() => onPress?.()}
      pressedStyle={styles.pressed}
      style={[styles.chip, active && styles.active, disabled && !active && styles.disabled, style]}
      testID={testID}
    >
      {icon ? <AppIcon name={icon} type={iconType} size={14} color={tint(theme.accent)} /> : null}
      <AppText style={[styles.label, { color: tint(theme.textPrimary) }]}>{name}</AppText>
      {badgeCount > 0 ? (
        <View style={[styles.badge, active && styles.activeBadge]}>
          <AppText style={[styles.count, { color: active ? theme.accent : theme.textSecondary }]}>
            {count}
          </AppText>
        </View>
      ) : null}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    chip: {
      minHeight: touchSize,
      paddingHorizontal: space.large,
      borderRadius: touchSize / 2,
      flexDirection: row(),
      alignItems: 'center',
      gap: 6,
      backgroundColor: theme.surface,
    },
    active: { backgroundColor: theme.accent },
    disabled: { opacity: 0.6 },
    pressed: { opacity: 0.7 },
    label: { flexShrink: 1, fontSize: textSize.note },
    badge: {
      minWidth: 18,
      minHeight: 18,
      paddingHorizontal: space.tiny,
      borderRadius: 9,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.divider,
    },
    activeBadge: { backgroundColor: theme.onAccent },
    count: { fontSize: textSize.tiny, textAlign: 'center' },
  });
