import { StyleSheet } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconName } from '../text/AppIcon';

interface Props {
  name: IconName;
  /** The colour of the block on which the icon stands. */
  color: string;
  onPress: () => void;
  accessibilityLabel: string;
  /** The row itself offers the same: only a finger needs this one. */
  isShortcut?: boolean;
}

/** What a row uncovers when it is swiped aside. */
export function AppListItemAction({
  name,
  color,
  onPress,
  accessibilityLabel,
  isShortcut = false,
}: Props) {
  const { theme } = useActiveTheme();
  return (
    <AppPressable
      accessibilityLabel={accessibilityLabel}
      aria-hidden={isShortcut}
      tabIndex={isShortcut ? -1 : 0}
      onPress={onPress}
      insetFocus
      focusColor={theme.onAccent}
      pressedStyle={styles.pressed}
      style={[styles.action, { backgroundColor: color }]}
    >
      <AppIcon name={name} size={28} color={theme.onAccent} />
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  action: { width: 70, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.75 },
});
