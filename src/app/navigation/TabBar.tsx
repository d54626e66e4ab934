import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { useEffect } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { elevation, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { GlassView } from '../../ui/surface/GlassView';
import {
  TAB_BAR_HEIGHT,
  TAB_BAR_MAX_WIDTH,
  TAB_BAR_PHONE_GUTTER,
  tabBarBottomInset,
} from '../../ui/tabChrome/tabBarLayout';
import { useTabChrome } from '../../ui/tabChrome/TabChromeProvider';
import { TabBarItem } from './TabBarItem';
import { useVoiceHome, VoiceSlot } from './VoiceSlot';

const ROOM_FOR_LABEL = 60;
/** Width that the tabs leave free for the microphone, which stands out of the bar. */
const VOICE_GAP = 68;

interface Props extends BottomTabBarProps {
  /** The connection over which devices report; without it the bar is tinted. */
  isConnected: boolean;
}

export function TabBar({ state, descriptors, navigation, isConnected }: Props) {
  const { theme } = useActiveTheme();
  const voiceHome = useVoiceHome();
  const { width } = useWindowDimensions();
  const count = state.routes.length;
  // In a page zoomed in a browser the tabs need the whole bar, and the microphone stands above it.
  const hasGap = voiceHome !== null && (width - VOICE_GAP) / count >= touchSize;
  const isVoiceAbove = voiceHome !== null && !hasGap;
  const { setVoiceAbove } = useTabChrome();
  useEffect(() => setVoiceAbove(isVoiceAbove), [isVoiceAbove, setVoiceAbove]);
  const room = hasGap ? width - VOICE_GAP : width;
  const bottom = tabBarBottomInset(useSafeAreaInsets().bottom);

  const items = state.routes.map((route, index) => {
    const options = descriptors[route.key]?.options ?? {};
    const isFocused = state.index === index;
    return (
      <TabBarItem
        key={route.key}
        label={options.title ?? route.name}
        accessibilityLabel={options.tabBarAccessibilityLabel}
        icon={options.tabBarIcon}
        isFocused={isFocused}
        isNarrow={room / count < ROOM_FOR_LABEL}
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
  });
  // The microphone stands in the middle, however many tabs are on either side.
  const half = Math.ceil(count / 2);

  return (
    <>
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
            <View role="tablist" style={[styles.tabs, { flexDirection: row() }]}>
              <View style={{ flexDirection: row(), flex: hasGap ? 1 : half }}>
                {items.slice(0, half)}
              </View>
              {hasGap ? <View style={styles.gap} /> : null}
              <View
                style={{
                  flexDirection: row(),
                  flex: hasGap ? 1 : count - half,
                }}
              >
                {items.slice(half)}
              </View>
            </View>
          </GlassView>
        </View>
      </View>
      {voiceHome === null ? null : <VoiceSlot familyPK={voiceHome} isAbove={!hasGap} />}
    </>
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
  gap: { width: VOICE_GAP },
});
