import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { row, select } from '../../i18n/direction';
import { withAlpha } from '../../theme/color';
import { space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable, type AppPressableProps } from '../buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../text/AppIcon';
import { useLargeText } from '../text/useLargeText';

interface Props extends Pick<
  AppPressableProps,
  'role' | 'accessibilityLabel' | 'accessibilityHint' | 'disabled'
> {
  icon?: IconName;
  iconType?: IconFamily;
  /** The colour of the icon; the accent when left out. */
  color?: string;
  /** Without it the row only tells something. */
  onPress?: () => void;
  /** The words. */
  children: ReactNode;
}

/** The frame of every row of a settings screen that has a sign before its words. */
export function SettingsRow({ icon, iconType, color, onPress, children, ...rest }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const tint = color ?? theme.accent;
  const content = (
    <>
      {icon && !large ? (
        <View style={[styles.badge, { backgroundColor: withAlpha(tint, 0x1a) }]}>
          <AppIcon name={icon} type={iconType} size={18} color={tint} />
        </View>
      ) : null}
      <View style={styles.texts}>{children}</View>
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <AppPressable
      {...rest}
      insetFocus
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.row, rest.disabled && styles.disabled]}
    >
      {content}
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
  });
