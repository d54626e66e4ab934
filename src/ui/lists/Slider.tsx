import { useRef, useState } from 'react';
import {
  StyleSheet,
  View,
  type AccessibilityActionEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { legacyColors } from '../../theme/palettes';
import { elevation, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { accessibilityProps } from '../accessibility/accessibilityProps';
import { useFocusRing } from '../accessibility/useFocusRing';
import { webFocusStyle } from '../accessibility/webFocusStyle';
import { DragArea } from '../motion/DragArea';
import { Faded } from '../surface/Faded';
import { snapToStep, valueAfterKey, type SliderRange } from './sliderValue';

export interface SliderProps extends SliderRange {
  value: number;
  /** Where the thumb is while it moves, and null once it rests, whatever ended that. Only to show it. */
  onMove?: (value: number | null) => void;
  /**
   * The choice, once for each drag, tap or key, however long the key was held. What was taken away has
   * none: by the page that scrolls, by a call, or because the slider became disabled.
   */
  onRelease: (value: number) => void;
  disabled?: boolean;
  accessibilityLabel: string;
  accessibilityHint?: string;
  /** Says the value with its unit. */
  valueText?: string;
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
  thumbTintColor?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

const THUMB = 26;

/** Runs from the left to the right in both languages. */
export function Slider({
  value,
  minimumValue,
  maximumValue,
  step,
  onMove,
  onRelease,
  disabled = false,
  accessibilityLabel,
  valueText,
  minimumTrackTintColor,
  maximumTrackTintColor,
  thumbTintColor,
  style,
  ...rest
}: SliderProps) {
  const { theme } = useActiveTheme();
  const { focused, focusProps } = useFocusRing(disabled);
  const ring = focusProps('slider');
  const range = { minimumValue, maximumValue, step };
  const [width, setWidth] = useState(0);
  const [dragged, setDragged] = useState<number | null>(null);
  const last = useRef(value);

  function move(next: number) {
    if (next !== last.current) onMove?.(next);
    last.current = next;
    setDragged(next);
  }
  function settle() {
    setDragged(null);
    onMove?.(null);
  }
  function release() {
    settle();
    onRelease(last.current);
  }
  function jump(next: number) {
    last.current = value;
    move(next);
    release();
  }
  /** A held key goes on moving; letting go of it is the release. */
  function press(key: string): boolean {
    if (dragged === null) last.current = value;
    const next = disabled ? null : valueAfterKey(key, last.current, range);
    if (next !== null) move(next);
    return next !== null;
  }
  function letGo() {
    if (dragged === null) return;
    if (disabled) settle();
    else release();
  }

  const room = Math.max(1, width - THUMB);
  const at = ({ x }: { x: number }) =>
    snapToStep(minimumValue + ((x - THUMB / 2) / room) * (maximumValue - minimumValue), range);
  const shown = Math.min(maximumValue, Math.max(minimumValue, dragged ?? value));
  const left = ((shown - minimumValue) / (maximumValue - minimumValue || 1)) * room;
  const accent = minimumTrackTintColor ?? theme.accent;
  return (
    <DragArea
      {...rest}
      enabled={!disabled}
      sideways
      onDragStart={(place) => {
        last.current = value;
        move(at(place));
      }}
      onDragMove={(place) => move(at(place))}
      onDragEnd={release}
      onDragCancel={settle}
      {...accessibilityProps(
        'slider',
        { disabled },
        { min: minimumValue, max: maximumValue, now: shown, text: valueText },
      )}
      {...ring}
      accessible
      role="slider"
      aria-label={accessibilityLabel}
      tabIndex={disabled ? -1 : 0}
      onKeyDown={(event) => {
        // A press by finger shows no focus ring. Who goes on by key has to see where the keys go.
        ring.onFocus(event);
        if (press(event.nativeEvent.key)) event.preventDefault();
      }}
      onKeyUp={letGo}
      onBlur={() => {
        ring.onBlur();
        letGo();
      }}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => {
        const next = disabled ? null : valueAfterKey(nativeEvent.actionName, value, range);
        if (next !== null) jump(next);
      }}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.area, webFocusStyle(theme.accent, focused), style]}
    >
      <Faded when={disabled} style={styles.drawing}>
        <View style={[styles.track, { backgroundColor: maximumTrackTintColor ?? theme.border }]} />
        <View style={[styles.track, { right: undefined, width: left, backgroundColor: accent }]} />
        <View style={[styles.thumb, { left, borderColor: thumbTintColor ?? accent }]} />
      </Faded>
    </DragArea>
  );
}

const styles = StyleSheet.create({
  area: { ...ltrLayout, height: touchSize, borderRadius: 8, justifyContent: 'center' },
  drawing: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'none' },
  track: {
    position: 'absolute',
    left: THUMB / 2,
    right: THUMB / 2,
    height: 6,
    borderRadius: 3,
  },
  thumb: {
    ...elevation.card,
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    borderWidth: 3,
    backgroundColor: legacyColors.white,
  },
});
