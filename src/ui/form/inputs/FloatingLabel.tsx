import { StyleSheet, View, type StyleProp, type TextStyle } from 'react-native';
import { select } from '../../../i18n/direction';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { useReducedMotion } from '../../accessibility/useReducedMotion';
import { MotionView, type Motion } from '../../motion/MotionView';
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
const float: Motion = { transitionProperty: 'transform', transitionDuration: 150 };

/** The input carries the label for screen readers, and touches pass through to it. */
export function FloatingLabel({ id, text, floated, focused, style }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  return (
    <MotionView
      aria-hidden
      motion={still ? null : float}
      style={[styles.label, floated ? styles.raised : styles.resting]}
    >
      <View style={styles.notch} />
      <AppText
        id={id}
        numberOfLines={1}
        style={[styles.text, { color: focused ? theme.accent : theme.textSecondary }, style]}
      >
        {text}
      </AppText>
    </MotionView>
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
