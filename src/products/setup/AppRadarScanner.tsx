import { StyleSheet, View } from 'react-native';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { MotionView, type Motion } from '../../ui/motion/MotionView';
import { AppIcon } from '../../ui/text/AppIcon';

const SIZE = 200;
/** Milliseconds for a wave from the middle to the edge; the waves follow each other evenly. */
const SWEEP = 2400;
const WAVES = [0, 1, 2].map((number, _, { length }): Motion => ({
  animationName: {
    from: { opacity: 0.7, transform: [{ scale: 0.25 }] },
    to: { opacity: 0, transform: [{ scale: 1 }] },
  },
  animationDuration: SWEEP,
  animationDelay: (-SWEEP / length) * number,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-out',
}));

/** Waves that go out in search of a device. */
export function AppRadarScanner() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  return (
    <View aria-hidden style={styles.place}>
      {WAVES.map((wave, number) => (
        <MotionView
          key={wave.animationDelay}
          motion={still ? null : wave}
          style={[styles.wave, still && { opacity: 0.4, transform: [{ scale: 1 - number / 4 }] }]}
        />
      ))}
      <AppIcon name="access-point" type="MaterialCommunityIcons" size={40} color={theme.accent} />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    place: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
    wave: {
      ...StyleSheet.absoluteFill,
      borderWidth: 2,
      borderRadius: SIZE / 2,
      borderColor: theme.accent,
    },
  });
