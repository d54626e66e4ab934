import { StyleSheet, View, type StyleProp, type TextStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { select } from '../../../i18n/direction';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { useReducedMotion } from '../../accessibility/useReducedMotion';
import { AppText } from '../../text/AppText';

interface Props {
  id: string;
  text: string;
  /** On the border instead of where the text of the input stands. */
  floated: boolean;
  focused: boolean;
  style?: StyleProp<TextStyle>;
}

const INSET = 8;
const RAISED_SCALE = 12 / 15;
const FLOAT_MS = 150;

/** The input carries the label for screen readers, and touches pass through to it. */
export function FloatingLabel({ id, text, floated, focused, style }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const transitionDuration = useReducedMotion() ? 0 : FLOAT_MS;
  return (
    <Animated.View
      aria-hidden
      style={[
        styles.label,
        {
          transform: floated ? styles.raised.transform : styles.resting.transform,
          transitionProperty: 'transform',
          transitionDuration,
        },
      ]}
    >
      <View style={styles.notch} />
      <AppText
        id={id}
        numberOfLines={1}
        style={[styles.text, { color: focused ? theme.accent : theme.textSecondary }, style]}
      >
        {text}
      </AppText>
    </Animated.View>
  );
}

const makeStyles = (theme: Readonly<Theme>) => {
  // Scaling moves the text towards the edge by this much; moving it back keeps the start aligned.
  const shift = INSET * (1 - RAISED_SCALE);
  return StyleSheet.create({
    label: {
      position: 'absolute',
      top: 15,
      ...select({ right: -INSET }, { left: -INSET }),
      maxWidth: '100%',
      paddingHorizontal: INSET,
      pointerEvents: 'none',
      transformOrigin: select('right top', 'left top'),
    },
    raised: {
      transform: [
        { translateX: select(-shift, shift) },
        { translateY: -23 },
        { scale: RAISED_SCALE },
      ],
    },
    resting: { transform: [{ translateX: 0 }, { translateY: 0 }, { scale: 1 }] },
    // Opens the border line behind the raised label, and only that line: the upper half of the
    // label stands on whatever the field stands on.
    notch: {
      position: 'absolute',
      top: 7,
      left: 2,
      right: 2,
      height: 4,
      backgroundColor: theme.surface,
    },
    text: { lineHeight: 22 },
  });
};
