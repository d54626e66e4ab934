import { type ComponentRef, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StatusBar,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { i18n } from '../../i18n/i18n';
import { alignEnd, alignStart, isRTL, row } from '../../i18n/direction';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppImage } from '../../ui/text/AppImage';
import { AppText } from '../../ui/text/AppText';

export interface IntroSlide {
  title?: string | null;
  image?: string | null;
  description?: string | null;
  bg_color?: string | null;
}

/** Browsers never say that a swipe has ended: it has when the slides stood still for so long (ms). */
const STANDSTILL = 120;

/** Pages run in reading order: in Persian the next slide comes from the left. */
export function IntroSlides({ slides, onDone }: { slides: IntroSlide[]; onDone: () => void }) {
  const styles = useThemedStyles(makeStyles);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const pager = useRef<ComponentRef<typeof ScrollView>>(null);
  const [page, setPage] = useState(0);
  const last = slides.length - 1;
  const offsetOf = (target: number) => width * (isRTL() ? last - target : target);

  const show = (target: number) => {
    setPage(target);
    pager.current?.scrollTo({ x: offsetOf(target), animated: !reducedMotion });
  };
  // A browser knows no first offset. Set any later, the last slide would flash up in Persian.
  const [start] = useState({ x: offsetOf(0), y: 0 });
  useLayoutEffect(() => pager.current?.scrollTo({ ...start, animated: false }), [start]);

  const standstill = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(standstill.current), []);
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, layoutMeasurement } = nativeEvent;
    const position = Math.round(contentOffset.x / layoutMeasurement.width);
    clearTimeout(standstill.current);
    standstill.current = setTimeout(
      () => setPage(isRTL() ? last - position : position),
      STANDSTILL,
    );
  };

  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        contentOffset={start}
        // Also after the screen was turned: the slides are as wide as the screen.
        onContentSizeChange={() => pager.current?.scrollTo({ x: offsetOf(page), animated: false })}
        onScroll={onScroll}
        scrollEventThrottle={16}
        contentContainerStyle={{ flexDirection: row() }}
      >
        {slides.map((slide, index) => (
          <View
            key={index}
            aria-hidden={index !== page}
            style={[styles.slide, { width, height, backgroundColor: slide.bg_color }]}
          >
            <AppText role="heading" style={styles.title}>
              {slide.title}
            </AppText>
            <AppImage source={{ uri: slide.image }} style={styles.image} contentFit="contain" />
            <AppText style={styles.description}>{slide.description}</AppText>
          </View>
        ))}
      </ScrollView>
      <View style={[styles.buttons, { bottom: bottom + 16 }]}>
        {page > 0 ? (
          <SlideButton at="start" label={i18n.t('intro.previous')} onPress={() => show(page - 1)} />
        ) : (
          <SlideButton at="start" label={i18n.t('intro.skip')} onPress={() => show(last)} />
        )}
        <View style={styles.dots}>
          {slides.map((_, index) => (
            <View key={index} style={[styles.dot, index === page && styles.currentDot]} />
          ))}
        </View>
        {page < last ? (
          <SlideButton at="end" label={i18n.t('intro.next')} onPress={() => show(page + 1)} />
        ) : (
          <SlideButton at="end" label={i18n.t('intro.done')} onPress={onDone} />
        )}
      </View>
    </View>
  );
}

interface SlideButtonProps {
  at: 'start' | 'end';
  label: string;
  onPress: () => void;
}

function SlideButton({ at, label, onPress }: SlideButtonProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={label}
      purpose={label}
      onPress={onPress}
      focusColor="#fff"
      style={[styles.button, { alignItems: at === 'start' ? alignStart() : alignEnd() }]}
    >
      <AppText style={styles.buttonLabel}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Theme) =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: theme.accentSecondary },
    slide: { alignItems: 'center', justifyContent: 'center', paddingBottom: 50, gap: 16 },
    title: { fontSize: 22, color: '#fff', textAlign: 'center' },
    image: { width: '90%', height: '60%' },
    description: { color: '#fff', textAlign: 'center', marginHorizontal: 20 },
    buttons: {
      position: 'absolute',
      left: 0,
      right: 0,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    button: { minWidth: 88, minHeight: 44, justifyContent: 'center', paddingHorizontal: 20 },
    buttonLabel: { fontSize: 17, color: '#fff' },
    dots: { flexDirection: row(), gap: 8 },
    dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: 'rgba(255,255,255,0.4)' },
    currentDot: { backgroundColor: '#fff' },
  });
