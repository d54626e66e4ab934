import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { radius, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { Slider } from '../../ui/lists/Slider';
import type { SliderValue } from './useSliderValue';

interface Props {
  slider: SliderValue;
  /** Says what is set: two sliders of a dialog must not sound alike. */
  label: string;
  /** The value with its unit, as it is read out. */
  valueText: string;
  minimum: number;
  maximum: number;
  disabled: boolean;
  failed?: boolean;
  /** Stands above the slider: its name, its ends, its value. */
  children?: ReactNode;
}

/** Sets a value of a device when it is released. */
export function DeviceSlider({
  slider: { isMoving: _, ...slider },
  label,
  valueText,
  minimum,
  maximum,
  disabled,
  failed = false,
  children,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.box, failed && styles.failed]}>
      {children}
      <Slider
        {...slider}
        accessibilityLabel={label}
        valueText={valueText}
        minimumValue={minimum}
        maximumValue={maximum}
        step={1}
        disabled={disabled}
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    box: {
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      borderWidth: 1.5,
      borderColor: 'transparent',
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    failed: { borderColor: theme.danger },
  });
