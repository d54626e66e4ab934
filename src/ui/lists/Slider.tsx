import { useState } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { legacyColors } from '../../theme/palettes';
import { elevation, touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { accessibilityProps } from '../accessibility/accessibilityProps';
import { webFocusStyle } from '../accessibility/webFocusStyle';
import { DragArea } from '../motion/DragArea';
import { type ThumbSettings, useThumb } from '../motion/useThumb';
import { Faded } from '../surface/Faded';
import { snapToStep, valueAfterKey, type SliderRange } from './sliderValue';

export interface SliderProps
  extends SliderRange, Pick<ThumbSettings<number>, 'value' | 'onMove' | 'onRelease'> {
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
  const range = { minimumValue, maximumValue, step };
  const [width, setWidth] = useState(0);
  const room = Math.max(1, width - THUMB);
  const { shown, focused, area } = useThumb({
    value,
    disabled,
    valueAt: ({ x }) =>
      snapToStep(minimumValue + ((x - THUMB / 2) / room) * (maximumValue - minimumValue), range),
    valueAfter: (key, from) => valueAfterKey(key, from, range),
    onMove,
    onRelease,
  });
  const now = Math.min(maximumValue, Math.max(minimumValue, shown));
  const left = ((now - minimumValue) / (maximumValue - minimumValue || 1)) * room;
  const accent = minimumTrackTintColor ?? theme.accent;
  return (
    <DragArea
      {...rest}
      {...area}
      sideways
      {...accessibilityProps(
        'slider',
        { disabled },
        { min: minimumValue, max: maximumValue, now, text: valueText },
      )}
      aria-label={accessibilityLabel}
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
