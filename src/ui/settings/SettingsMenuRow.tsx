import { StyleSheet, View } from 'react-native';
import { row, select, textStart } from '../../i18n/direction';
import { withAlpha } from '../../theme/color';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';

interface Props {
  icon?: IconName;
  label: string;
  description?: string;
  onPress: () => void;
  disabled?: boolean;
  /** Leads to something that cannot be taken back. */
  danger?: boolean;
}

/** One entry of a settings screen that leads somewhere. */
export function SettingsMenuRow({
  icon,
  label,
  description,
  onPress,
  disabled = false,
  danger = false,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = danger ? theme.danger : theme.accent;
  return (
    <AppPressable
      accessibilityLabel={label}
      accessibilityHint={description}
      disabled={disabled}
      insetFocus
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.row, disabled && styles.disabled]}
    >
      {icon ? (
        <View style={[styles.badge, { backgroundColor: withAlpha(color, 0x1a) }]}>
          <AppIcon name={icon} size={18} color={color} />
        </View>
      ) : null}
      <View style={styles.texts}>
        <AppText style={[styles.label, danger && { color }]}>{label}</AppText>
        {description ? <AppText style={styles.description}>{description}</AppText> : null}
      </View>
      <AppIcon
        name={select('chevron-left', 'chevron-right')}
        size={22}
        color={theme.textSecondary}
      />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      minHeight: 56,
      paddingHorizontal: 14,
      paddingVertical: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
    },
    pressed: { backgroundColor: theme.divider },
    disabled: { opacity: 0.5 },
    badge: {
      width: 34,
      height: 34,
      borderRadius: 10,
      alignItems: 'center',
      justifyContent: 'center',
    },
    texts: { flex: 1 },
    label: { fontSize: textSize.body, textAlign: textStart() },
    description: {
      fontSize: textSize.small,
      lineHeight: 18,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
