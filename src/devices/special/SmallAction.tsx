import { StyleSheet } from 'react-native';
import { withAlpha } from '../../theme/color';
import { radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';

interface Props {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  destructive?: boolean;
}

/** A command that stands beside others in a row. */
export function SmallAction({ label, onPress, disabled = false, destructive = false }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={label}
      disabled={disabled}
      onPress={() => onPress()}
      style={[styles.button, disabled && styles.disabled]}
    >
      <AppText style={[styles.label, destructive && styles.destructive]}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    button: {
      minWidth: 56,
      minHeight: touchSize,
      paddingHorizontal: space.small,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: withAlpha(theme.accent, 0x55),
      borderRadius: radius.medium,
    },
    disabled: { opacity: 0.45 },
    label: { fontSize: textSize.note, color: theme.accent, textAlign: 'center' },
    destructive: { color: theme.dangerText },
  });
