import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { withAlpha } from '../../theme/color';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { useFocusRing, webFocusStyle } from '../../ui/accessibility/useFocusRing';
import { TAB_BAR_HEIGHT } from '../../ui/tabChrome/tabBarLayout';
import { AppText } from '../../ui/text/AppText';

interface Props {
  label: string;
  accessibilityLabel?: string;
  icon?: (look: { focused: boolean; color: string; size: number }) => ReactNode;
  isFocused: boolean;
  onPress: () => void;
  onLongPress: () => void;
}

export function TabBarItem({
  label,
  accessibilityLabel,
  icon,
  isFocused,
  onPress,
  onLongPress,
}: Props) {
  const { theme } = useActiveTheme();
  const { focused: ringShown, focusProps } = useFocusRing();
  const color = isFocused ? theme.accent : theme.textSecondary;
  return (
    <Pressable
      role="tab"
      aria-selected={isFocused}
      aria-label={accessibilityLabel ?? label}
      hitSlop={{ top: 12, bottom: 12, left: 4, right: 4 }}
      onPress={onPress}
      onLongPress={onLongPress}
      {...focusProps('control1')}
      style={[styles.item, webFocusStyle(theme.accent, ringShown)]}
    >
      <View style={[styles.icon, isFocused && { backgroundColor: withAlpha(theme.accent, 26) }]}>
        {icon?.({ focused: isFocused, color, size: isFocused ? 21 : 22 })}
      </View>
      <AppText numberOfLines={1} style={[styles.label, { color }]}>
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  item: {
    flex: 1,
    minWidth: 44,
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
    fontWeight: '600',
    lineHeight: 13,
    marginTop: 1,
    marginHorizontal: 2,
    textAlign: 'center',
  },
});
