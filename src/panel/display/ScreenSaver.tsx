import { NavigationBar } from 'expo-navigation-bar';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  StatusBar,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { buildConfig } from '../../core/config/buildConfig';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { useStore } from '../../core/shapes/useStore';
import { panelText } from '../../i18n/panelText';
import { font, space } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { focusControl } from '../../ui/accessibility/focusControl';
import { returnFocus } from '../../ui/accessibility/returnFocus';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppText } from '../../ui/text/AppText';
import { onEachMinute } from './minuteClock';
import { screenSaverPresentation } from './screenSaverTexts';

/** Milliseconds. */
export const SCREEN_SAVER_DIM_MS = 300_000;

/** Shares of the free space, from the left and from above. */
const anyPlace = () => ({ x: Math.random(), y: Math.random() });

/** A quiet clock. It wanders, since some screens keep what they show for too long. */
export function ScreenSaver({ onWake }: { onWake: () => void }) {
  const { theme } = useActiveTheme();
  const insets = useSafeAreaInsets();
  const sizes = sizesFor(useWindowDimensions());
  const company = useStore(runtimeConfig);
  const surface = useRef<PressableInstance>(null);
  const [now, setNow] = useState(Date.now);
  const [place, setPlace] = useState(anyPlace);
  const [dimmed, setDimmed] = useState(false);

  useLayoutEffect(() => {
    const back = returnFocus();
    focusControl(surface.current);
    return () => void setTimeout(back);
  }, []);
  useEffect(
    () =>
      onEachMinute(() => {
        setNow(Date.now());
        setPlace(anyPlace());
      }),
    [],
  );
  useEffect(() => {
    const timer = setTimeout(() => setDimmed(true), SCREEN_SAVER_DIM_MS);
    return () => clearTimeout(timer);
  }, []);

  const { brand, time, date } = screenSaverPresentation({ now, company, build: buildConfig });
  const wake = panelText('screenSaverWake');
  const bright = { color: dimmed ? theme.sleepForegroundDimmed : theme.sleepForeground };
  const muted = { color: dimmed ? theme.sleepMutedDimmed : theme.sleepMuted };
  return (
    <AppPressable
      ref={surface}
      accessibilityLabel={[brand, time, date, wake].join('. ')}
      onPress={onWake}
      focusColor="transparent"
      pressedStyle={null}
      style={[
        styles.surface,
        {
          backgroundColor: theme.sleepBackground,
          paddingTop: insets.top + space.huge,
          paddingBottom: insets.bottom + space.huge,
          paddingLeft: insets.left + space.huge,
          paddingRight: insets.right + space.huge,
        },
      ]}
    >
      <StatusBar hidden />
      <NavigationBar hidden />
      <View style={{ flex: place.y }} />
      <View style={styles.line}>
        <View style={{ flex: place.x }} />
        <View style={styles.texts}>
          <AppText {...fixed} numberOfLines={1} style={[styles.text, sizes.brand, muted]}>
            {brand}
          </AppText>
          <AppText
            {...fixed}
            numberOfLines={1}
            style={[styles.text, styles.time, sizes.time, bright]}
          >
            {time}
          </AppText>
          <AppText {...fixed} numberOfLines={2} style={[styles.text, sizes.date, bright]}>
            {date}
          </AppText>
          <AppText {...fixed} numberOfLines={2} style={[styles.text, sizes.wake, muted]}>
            {wake}
          </AppText>
        </View>
        <View style={{ flex: 1 - place.x }} />
      </View>
      <View style={{ flex: 1 - place.y }} />
    </AppPressable>
  );
}

/** The sizes follow the screen alone: larger system text would leave the clock no way to go. */
const fixed = { allowFontScaling: false };

/** The time is as large as leaves the block some room to wander in both directions. */
function sizesFor({ width, height }: { width: number; height: number }) {
  const time = Math.min(width * 0.27, height * 0.3);
  const text = (fontSize: number, lineHeight: number) => ({
    fontSize,
    lineHeight: fontSize * lineHeight,
  });
  return {
    time: text(time, 1.25),
    date: text(Math.min(time * 0.25, width * 0.058), 1.6),
    brand: text(time * 0.13, 1.4),
    wake: text(time * 0.1, 1.6),
  };
}

const styles = StyleSheet.create({
  surface: { flex: 1 },
  line: { flexDirection: 'row' },
  texts: { flexShrink: 1, alignItems: 'center' },
  text: { textAlign: 'center' },
  time: { fontFamily: font.bold, fontVariant: ['tabular-nums'], writingDirection: 'ltr' },
});
