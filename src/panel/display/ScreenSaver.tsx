import { NavigationBar } from 'expo-navigation-bar';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  StatusBar,
  StyleSheet,
  useWindowDimensions,
  View,
  type PressableInstance,
  type StyleProp,
  type TextStyle,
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

/** Milliseconds after which the texts turn darker. */
const DIM_AFTER = 300_000;

/** Shares of the free space, from the left and from above. */
const anyPlace = () => ({ x: Math.random(), y: Math.random() });

/** It wanders with the minutes, since some screens keep what they show for too long. */
function useQuietClock() {
  const [now, setNow] = useState(Date.now);
  const [place, setPlace] = useState(anyPlace);
  const [dimmed, setDimmed] = useState(false);
  useEffect(() => {
    const stop = onEachMinute(() => {
      setNow(Date.now());
      setPlace(anyPlace());
    });
    const timer = setTimeout(() => setDimmed(true), DIM_AFTER);
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  return { now, place, dimmed };
}

/** The dark clock of a sleeping panel. */
export function ScreenSaver({ onWake }: { onWake: () => void }) {
  const { theme } = useActiveTheme();
  const { top, right, bottom, left } = useSafeAreaInsets();
  const sizes = sizesFor(useWindowDimensions());
  const company = useStore(runtimeConfig);
  const { now, place, dimmed } = useQuietClock();
  const surface = useRef<PressableInstance>(null);
  useLayoutEffect(() => {
    focusControl(surface.current);
    return () => void setTimeout(returnFocus);
  }, []);

  const { brand, time, date } = screenSaverPresentation({ now, company, build: buildConfig });
  const wake = panelText('screenSaverWake');
  const bright = { color: dimmed ? theme.sleepForegroundDimmed : theme.sleepForeground };
  const muted = { color: dimmed ? theme.sleepMutedDimmed : theme.sleepMuted };
  return (
    <AppPressable
      ref={surface}
      // Without a label of its own the clock is read out with the time and date that it shows.
      accessibilityLabel=""
      onPress={onWake}
      focusColor="transparent"
      pressedStyle={null}
      style={[
        styles.surface,
        {
          backgroundColor: theme.sleepBackground,
          paddingTop: top + space.huge,
          paddingRight: right + space.huge,
          paddingBottom: bottom + space.huge,
          paddingLeft: left + space.huge,
        },
      ]}
    >
      <StatusBar hidden />
      <NavigationBar hidden />
      <View style={{ flex: place.y }} />
      <View style={styles.line}>
        <View style={{ flex: place.x }} />
        <View style={styles.texts}>
          <Line style={[sizes.brand, muted]}>{brand}</Line>
          <Line style={[styles.time, sizes.time, bright]}>{time}</Line>
          <Line style={[sizes.date, bright]}>{date}</Line>
          <Line style={[sizes.wake, muted]}>{wake}</Line>
        </View>
        <View style={{ flex: 1 - place.x }} />
      </View>
      <View style={{ flex: 1 - place.y }} />
    </AppPressable>
  );
}

/** Its size follows the screen alone: larger system text would leave the clock no way to go. */
function Line({ style, children }: { style: StyleProp<TextStyle>; children: string }) {
  return (
    <AppText allowFontScaling={false} numberOfLines={2} style={[styles.text, style]}>
      {children}
    </AppText>
  );
}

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
  time: { fontFamily: font.bold, writingDirection: 'ltr' },
});
