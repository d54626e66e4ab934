import { useEffect, useRef, useState, type ReactNode } from 'react';
import {
  ActivityIndicator,
  StyleSheet,
  View,
  type PressableInstance,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { i18n } from '../../i18n/i18n';
import { elevation } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { swallowClick } from '../accessibility/swallowClick';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon } from '../text/AppIcon';
import type { AppRefreshControlProps } from './AppRefreshControl';

/** How far a pull must go before it refreshes. */
const DISTANCE = 100;

interface Props extends AppRefreshControlProps {
  /** The scrolling view and its style, which the list adds. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * The browser's own pull, by finger or mouse. For the keyboard the indicator is a button that comes
 * into view when it has the focus.
 */
export function AppRefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  tint,
  children,
  style,
}: Props) {
  const { theme } = useActiveTheme();
  const ref = useRef<PressableInstance>(null);
  const pulled = usePull(ref, enabled && !refreshing ? () => void onRefresh?.() : undefined);
  const [focused, setFocused] = useState(false);
  const color = tint ?? theme.accent;
  const down = refreshing || focused ? 60 : Math.min(60, pulled / 2);
  return (
    <View ref={ref} style={[styles.area, style]}>
      {children}
      <View style={styles.place}>
        <AppPressable
          accessibilityLabel={i18n.t('home.reload')}
          busy={refreshing}
          onPress={() => onRefresh?.()}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[
            styles.indicator,
            { backgroundColor: theme.surfaceElevated, transform: [{ translateY: down }] },
            down === 0 && styles.away,
          ]}
        >
          {refreshing ? (
            <View aria-hidden>
              <ActivityIndicator color={color} />
            </View>
          ) : (
            <View style={{ transform: [{ rotate: `${pulled * 2}deg` }] }}>
              <AppIcon name="refresh" size={24} color={color} />
            </View>
          )}
        </AppPressable>
      </View>
    </View>
  );
}

/** The way of the pull that is under way. A pull begins where nothing above can scroll any more. */
function usePull(ref: { current: unknown }, onRefresh?: () => void): number {
  const [pulled, setPulled] = useState(0);
  const refresh = useRef(onRefresh);
  useEffect(() => {
    refresh.current = onRefresh;
  });
  useEffect(() => {
    const area = ref.current;
    if (!(area instanceof HTMLElement)) return undefined;
    let from: number | null = null;
    let way = 0;

    function begin(target: EventTarget | null, y: number) {
      let part = target instanceof Element ? target : null;
      while (part && part !== area && part.scrollTop <= 0) part = part.parentElement;
      from = part === area && refresh.current ? y : null;
      way = 0;
    }
    function move(y: number): boolean {
      if (from === null) return false;
      way = y - from;
      // Upwards is scrolling, also when the finger turns round.
      if (way < -5 || !refresh.current) from = null;
      setPulled(from === null ? 0 : Math.max(0, way));
      return from !== null && way > 0;
    }
    function end(): boolean {
      const complete = from !== null && way > DISTANCE;
      from = null;
      setPulled(0);
      if (complete) refresh.current?.();
      return complete;
    }

    const stop = new AbortController();
    const { signal } = stop;
    const touch = (event: TouchEvent) => event.touches[0]?.clientY ?? 0;
    area.addEventListener('touchstart', (event) => begin(event.target, touch(event)), { signal });
    area.addEventListener(
      'touchmove',
      (event) => {
        if (move(touch(event)) && event.cancelable) event.preventDefault();
      },
      { signal, passive: false },
    );
    area.addEventListener('touchend', end, { signal });
    area.addEventListener(
      'touchcancel',
      () => {
        from = null;
        setPulled(0);
      },
      { signal },
    );
    area.addEventListener('mousedown', (event) => begin(event.target, event.clientY), { signal });
    area.addEventListener(
      'mousemove',
      (event) => {
        if (event.buttons === 1) move(event.clientY);
      },
      { signal },
    );
    area.addEventListener(
      'mouseup',
      () => {
        if (end()) swallowClick();
      },
      { signal },
    );
    return () => stop.abort();
  }, [ref]);
  return pulled;
}

const styles = StyleSheet.create({
  area: { flexGrow: 1, flexShrink: 1, overflow: 'hidden' },
  place: {
    position: 'absolute',
    top: -48,
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  indicator: {
    ...elevation.raised,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  away: { opacity: 0 },
});
