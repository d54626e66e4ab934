import { StyleSheet } from 'react-native';
import { row } from '../../i18n/direction';
import { radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { AppPressable } from './AppPressable';

interface Props {
  icon: IconName;
  title: string;
  onPress: () => void;
  disabled?: boolean;
  busy?: boolean;
}

/** Ends something: a session, a home, a room. Quieter than the main button of a screen. */
export function DangerButton({ icon, title, onPress, disabled = false, busy = false }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={title}
      disabled={disabled}
      busy={busy}
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.button, (disabled || busy) && styles.disabled]}
    >
      <AppIcon name={icon} size={18} color={theme.danger} />
      <AppText style={styles.title}>{title}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    button: {
      width: '100%',
      minHeight: touchSize,
      padding: space.small,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
      borderWidth: 1,
      borderColor: theme.danger,
      borderRadius: radius.medium,
    },
    pressed: { backgroundColor: theme.divider },
    disabled: { opacity: 0.5 },
    title: { fontSize: textSize.body, color: theme.dangerText },
  });
