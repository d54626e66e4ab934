import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { localizeNumber } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { elevation, radius } from '../../theme/measures';
import { legacyColors } from '../../theme/palettes';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { accessibilityProps } from '../accessibility/accessibilityProps';
import { webFocusStyle } from '../accessibility/webFocusStyle';
import { DragArea } from '../motion/DragArea';
import { type ThumbSettings, useThumb } from '../motion/useThumb';
import { type Hsv, hsvToRgb, rgbText } from './hsv';

interface Props extends Pick<ThumbSettings<Hsv>, 'disabled' | 'onMove' | 'onRelease'> {
  color: Hsv;
}

const THUMB = 26;
const HEIGHT = 150;

/** What an arrow key adds to the purity and to the brightness. */
const KEYS: Record<string, readonly [saturation: number, value: number]> = {
  ArrowRight: [2, 0],
  ArrowLeft: [-2, 0],
  ArrowUp: [0, 2],
  ArrowDown: [0, -2],
  increment: [0, 10],
  decrement: [0, -10],
};

const percent = (value: number) => Math.min(100, Math.max(0, value));

/** All shades of one colour: purer to the right, brighter upwards. */
export function ShadePanel({ color, disabled, onMove, onRelease }: Props) {
  const { theme } = useActiveTheme();
  const [width, setWidth] = useState(0);
  const room = Math.max(1, width - THUMB);
  const { focused, area } = useThumb({
    value: color,
    disabled,
    valueAt: ({ x, y }) => ({
      hue: color.hue,
      saturation: percent((100 * (x - THUMB / 2)) / room),
      value: percent(100 - (100 * (y - THUMB / 2)) / (HEIGHT - THUMB)),
    }),
    valueAfter(key, { hue, saturation: purity, value: brightness }) {
      const step = KEYS[key];
      if (!step) return null;
      return { hue, saturation: percent(purity + step[0]), value: percent(brightness + step[1]) };
    },
    onMove,
    onRelease,
  });
  const [saturation, value] = [color.saturation, color.value].map((part) =>
    localizeNumber(part, 0),
  );
  return (
    <DragArea
      {...area}
      {...accessibilityProps(
        'slider',
        { disabled },
        {
          min: 0,
          max: 100,
          now: Math.round(color.value),
          text: i18n.t('color.shadeValue', { saturation: saturation!, value: value! }),
        },
      )}
      aria-label={i18n.t('color.shade')}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[
        styles.panel,
        { backgroundColor: rgbText(hsvToRgb({ ...color, saturation: 100, value: 100 })) },
        webFocusStyle(theme.accent, focused),
      ]}
    >
      <View
        style={[
          styles.thumb,
          {
            left: (color.saturation / 100) * room,
            top: (1 - color.value / 100) * (HEIGHT - THUMB),
            backgroundColor: rgbText(hsvToRgb(color)),
          },
        ]}
      />
    </DragArea>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...ltrLayout,
    height: HEIGHT,
    borderRadius: radius.medium,
    backgroundImage:
      'linear-gradient(to top, rgb(0,0,0), rgba(0,0,0,0)), linear-gradient(to right, rgb(255,255,255), rgba(255,255,255,0))',
  },
  thumb: {
    ...elevation.raised,
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    borderWidth: 3,
    borderColor: legacyColors.white,
  },
});
