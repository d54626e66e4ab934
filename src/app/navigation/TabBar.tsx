import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { rowReverse } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { elevation } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { GlassView } from '../../ui/surface/GlassView';
import {
  TAB_BAR_HEIGHT,
  TAB_BAR_MAX_WIDTH,
  TAB_BAR_PHONE_GUTTER,
  tabBarBottomInset,
} from '../../ui/tabChrome/tabBarLayout';
import { TabBarItem } from './TabBarItem';

const ROOM_FOR_LABEL = 60;

interface Props extends BottomTabBarProps {
  /** The connection over which devices report; without it the bar is tinted. */
  isConnected: boolean;
}

export function TabBar({ state, descriptors, navigation, isConnected }: Props) {
  const { theme } = useActiveTheme();
  const isNarrow = useWindowDimensions().width / state.routes.length < ROOM_FOR_LABEL;
  const bottom = tabBarBottomInset(useSafeAreaInsets().bottom);
  return (
    <View
      style={[
        styles.layer,
        {
          height: TAB_BAR_HEIGHT + bottom,
          paddingBottom: bottom,
          // What scrolls beneath fades out before it reaches the edge of the screen.
          backgroundImage: `linear-gradient(to top, ${theme.background} 25%, ${withAlpha(theme.background, 0)})`,
        },
      ]}
    >
      <View style={styles.frame}>
        <GlassView
          radius={24}
          border={false}
          style={styles.bar}
          aria-label={isConnected ? undefined : i18n.t('public.offline')}
        >
          {!isConnected && (
            <View style={[styles.tint, { backgroundColor: withAlpha(theme.warning, 0x18) }]} />
          )}
          <View role="tablist" style={[styles.tabs, { flexDirection: rowReverse() }]}>
            {state.routes.map((route, index) => {
              const options = descriptors[route.key]?.options ?? {};
              const isFocused = state.index === index;
              return (
                <TabBarItem
                  key={route.key}
                  label={options.title ?? route.name}
                  accessibilityLabel={options.tabBarAccessibilityLabel}
                  icon={options.tabBarIcon}
                  isFocused={isFocused}
                  isNarrow={isNarrow}
                  onPress={() => {
                    const event = navigation.emit({
                      type: 'tabPress',
                      target: route.key,
                      canPreventDefault: true,
                    });
                    if (!isFocused && !event.defaultPrevented) navigation.navigate(route.name);
                  }}
                  onLongPress={() => navigation.emit({ type: 'tabLongPress', target: route.key })}
                />
              );
            })}
          </View>
        </GlassView>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  frame: {
    width: '100%',
    maxWidth: TAB_BAR_MAX_WIDTH + 2 * TAB_BAR_PHONE_GUTTER,
    paddingHorizontal: TAB_BAR_PHONE_GUTTER,
    pointerEvents: 'box-none',
  },
  bar: {
    ...elevation.raised,
    width: '100%',
    height: TAB_BAR_HEIGHT,
    justifyContent: 'center',
  },
  tint: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  tabs: { height: TAB_BAR_HEIGHT, paddingHorizontal: 4 },
});
