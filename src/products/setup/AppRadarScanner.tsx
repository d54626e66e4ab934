import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { AppIcon } from '../../ui/text/AppIcon';

const SIZE = 200;
/** Milliseconds for a wave from the middle to the edge; the waves follow each other evenly. */
const SWEEP = 2400;
const WAVES = [0, 1, 2];

const wave = {
  from: { opacity: 0.7, transform: [{ scale: 0.25 }] },
  to: { opacity: 0, transform: [{ scale: 1 }] },
};

/** Waves that go out in search of a device. */
export function AppRadarScanner() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  return (
    <View aria-hidden style={styles.place}>
      {WAVES.map((number) => (
        <Animated.View
          key={number}
          style={[
            styles.wave,
            still
              ? { opacity: 0.4, transform: [{ scale: 1 - number / 4 }] }
              : {
                  animationName: wave,
                  animationDuration: SWEEP,
                  animationDelay: (-SWEEP / WAVES.length) * number,
                  animationIterationCount: 'infinite',
                  animationTimingFunction: 'ease-out',
                },
          ]}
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
