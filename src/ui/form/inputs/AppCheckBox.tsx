import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { row } from '../../../i18n/direction';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../buttons/AppPressable';
import { AppIcon } from '../../text/AppIcon';
import { AppText } from '../../text/AppText';

/** Words with a link among them have no text of their own to read out: they need a label. */
export type CheckTitle =
  { title: string; accessibilityLabel?: string } | { title: ReactNode; accessibilityLabel: string };

interface Props {
  checked: boolean;
  onPress?: (next: boolean) => void;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
}

export function AppCheckBox({
  title,
  accessibilityLabel,
  checked,
  onPress,
  style,
  disabled = false,
}: Props & CheckTitle) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const plain = typeof title === 'string';
  const toggle = onPress && !disabled ? () => onPress(!checked) : undefined;
  return (
    <View style={[styles.row, disabled && styles.disabled, style]}>
      {/* Lies behind the words instead of around them, where a link could not be pressed. */}
      <AppPressable
        role="checkbox"
        accessibilityLabel={accessibilityLabel ?? (plain ? title : '')}
        accessibilityState={{ checked }}
        disabled={disabled}
        onPress={toggle}
        style={styles.surface}
        pressedStyle={styles.pressed}
      />
      <View style={styles.box}>
        <AppIcon
          name={checked ? 'check-box' : 'check-box-outline-blank'}
          size={24}
          color={checked ? theme.accent : theme.textSecondary}
        />
      </View>
      {/* A text takes every touch on a phone, whatever its style says: the view around it does not. */}
      <View aria-hidden={plain} style={[styles.words, plain && styles.throughTouches]}>
        <AppText onPress={plain ? undefined : toggle} style={styles.title}>
          {title}
        </AppText>
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      alignItems: 'center',
      width: '100%',
      minHeight: 48,
      // Between a long title and the message under it.
      paddingVertical: 6,
    },
    disabled: { opacity: 0.5 },
    surface: { ...StyleSheet.absoluteFill, borderRadius: 8 },
    pressed: { backgroundColor: theme.divider },
    box: { margin: 10, pointerEvents: 'none' },
    words: { flex: 1 },
    title: { fontSize: 14, lineHeight: 22 },
    throughTouches: { pointerEvents: 'none' },
  });
