import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { localizeDigits, percentSign } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { space, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { Slider, type SliderProps } from '../lists/Slider';
import { Faded } from '../surface/Faded';
import { type Hsv, hsvToRgb, type Rgb, rgbText, rgbToHsv } from './hsv';
import { hueNameKey } from './colorNames';
import { ShadePanel } from './ShadePanel';

export interface PickedColor extends Rgb {
  /** Percent. */
  opacity: number;
}

interface Props {
  /** Where it begins, when none is chosen. */
  color: PickedColor;
  isUnchosen?: boolean;
  /** What the opacity stands for. */
  opacityLabel: string;
  disabled: boolean;
  /** Once for each drag, tap or key, which choose either the colour or its opacity. */
  onComplete: (choice: Rgb | Pick<PickedColor, 'opacity'>) => void;
}

const SWATCHES: readonly (Rgb & { name: PlainTextKey })[] = [
  { name: 'color.white', red: 255, green: 255, blue: 255 },
  { name: 'color.warmWhite', red: 255, green: 180, blue: 107 },
  { name: 'color.red', red: 255, green: 0, blue: 0 },
  { name: 'color.orange', red: 255, green: 110, blue: 0 },
  { name: 'color.green', red: 0, green: 255, blue: 0 },
  { name: 'color.blue', red: 0, green: 0, blue: 255 },
  { name: 'color.purple', red: 160, green: 0, blue: 255 },
];

const HUES = [0, 60, 120, 180, 240, 300, 360].map((hue) =>
  rgbText(hsvToRgb({ hue, saturation: 100, value: 100 })),
);

const isSame = (a: Rgb, b: Rgb) => a.red === b.red && a.green === b.green && a.blue === b.blue;

export function ColorPicker({
  color,
  isUnchosen = false,
  opacityLabel,
  disabled,
  onComplete,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const [opacity, setOpacity] = useState<number | null>(null);
  const [moving, setMoving] = useState<Hsv | null>(null);
  const [chosen, setChosen] = useState<Hsv | null>(null);
  // A grey has no hue: the one that was chosen last stays.
  const isChosen = chosen !== null && isSame(hsvToRgb(chosen), color);
  const shade = moving ?? (isChosen ? chosen : rgbToHsv(color));

  function release(next: Hsv): void {
    setChosen(next);
    onComplete(hsvToRgb(next));
  }
  /** Back at its start, the slider means the very colour that its whole steps only come near to. */
  function turned(hue: number): Hsv {
    const start = rgbToHsv(color).hue;
    return { ...shade, hue: hue === Math.round(start) ? start : hue };
  }

  const isSelected = (swatch: Rgb) => !isUnchosen && isSame(swatch, color);
  const shown = opacity ?? color.opacity;
  return (
    <View style={styles.picker}>
      <Faded when={disabled}>
        <ShadePanel color={shade} disabled={disabled} onMove={setMoving} onRelease={release} />
      </Faded>
      <GradientSlider
        colors={HUES}
        accessibilityLabel={i18n.t('color.hue')}
        valueText={i18n.t(hueNameKey(shade.hue))}
        value={Math.round(shade.hue)}
        maximumValue={360}
        disabled={disabled}
        onMove={(hue) => setMoving(hue === null ? null : turned(hue))}
        onRelease={(hue) => release(turned(hue))}
      />
      <GradientSlider
        colors={[theme.surface, rgbText(hsvToRgb(shade))]}
        accessibilityLabel={opacityLabel}
        valueText={localizeDigits(shown) + percentSign()}
        value={shown}
        maximumValue={100}
        disabled={disabled}
        onMove={setOpacity}
        onRelease={(next) => onComplete({ opacity: next })}
      />
      <Faded when={disabled} style={styles.swatches}>
        {SWATCHES.map(({ name, ...swatch }) => (
          <AppPressable
            key={name}
            accessibilityLabel={i18n.t(name)}
            accessibilityState={{ selected: isSelected(swatch) }}
            disabled={disabled}
            onPress={() => onComplete(swatch)}
            style={styles.swatch}
          >
            <View
              style={[
                styles.dot,
                { backgroundColor: rgbText(swatch) },
                isSelected(swatch) && styles.chosen,
              ]}
            />
          </AppPressable>
        ))}
      </Faded>
    </View>
  );
}

interface GradientProps extends Omit<SliderProps, 'minimumValue' | 'step'> {
  colors: readonly string[];
  disabled: boolean;
}

/** Shows along its track what each place stands for. */
function GradientSlider({ colors, ...slider }: GradientProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const backgroundImage = `linear-gradient(to right, ${colors.join(', ')})`;
  return (
    <View style={styles.slider}>
      <Faded when={slider.disabled} style={[styles.bar, { backgroundImage }]} />
      <Slider
        {...slider}
        minimumValue={0}
        step={1}
        minimumTrackTintColor="transparent"
        maximumTrackTintColor="transparent"
        thumbTintColor={theme.textSecondary}
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    picker: { gap: space.medium },
    slider: { justifyContent: 'center' },
    // The coloured bar ends where the middle of the thumb does.
    bar: {
      position: 'absolute',
      left: 13,
      right: 13,
      height: 12,
      borderRadius: 6,
      borderWidth: 1,
      borderColor: theme.border,
    },
    swatches: { flexDirection: row(), justifyContent: 'space-between' },
    swatch: {
      width: touchSize,
      height: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
    },
    dot: {
      width: 32,
      height: 32,
      borderRadius: 16,
      borderWidth: 1,
      borderColor: theme.border,
    },
    chosen: { borderWidth: 3, borderColor: theme.accent },
  });
