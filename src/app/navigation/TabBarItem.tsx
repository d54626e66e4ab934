import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { withAlpha } from '../../theme/color';
import { font } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { TAB_BAR_HEIGHT } from '../../ui/tabChrome/tabBarLayout';
import { AppText } from '../../ui/text/AppText';

interface Props {
  label: string;
  accessibilityLabel?: string;
  icon?: (look: { focused: boolean; color: string; size: number }) => ReactNode;
  isFocused: boolean;
  /** Whether the bar is too narrow for words. */
  isNarrow: boolean;
  onPress: () => void;
  onLongPress: () => void;
}

export function TabBarItem({
  label,
  accessibilityLabel,
  icon,
  isFocused,
  isNarrow,
  onPress,
  onLongPress,
}: Props) {
  const { theme } = useActiveTheme();
  const color = isFocused ? theme.accent : theme.textSecondary;
  return (
    <AppPressable
      role="tab"
      accessibilityState={{ selected: isFocused }}
      accessibilityLabel={accessibilityLabel ?? label}
      hitSlop={{ top: 12, bottom: 12, left: 4, right: 4 }}
      onPress={onPress}
      onLongPress={onLongPress}
      insetFocus
      style={styles.item}
    >
      <View style={[styles.icon, isFocused && { backgroundColor: withAlpha(theme.accent, 26) }]}>
        {icon?.({ focused: isFocused, color, size: isFocused ? 21 : 22 })}
      </View>
      {isNarrow ? null : (
        // The bar keeps its height, and the icons say the same.
        <AppText numberOfLines={1} maxFontSizeMultiplier={1.3} style={[styles.label, { color }]}>
          {label}
        </AppText>
      )}
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  item: {
    flex: 1,
    minWidth: 0,
    height: TAB_BAR_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
  },
  icon: {
    width: 40,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: {
    fontSize: 10,
    fontFamily: font.bold,
    lineHeight: 13,
    marginTop: 1,
    marginHorizontal: 2,
    textAlign: 'center',
  },
});
