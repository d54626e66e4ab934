import { StyleSheet, View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { MotionView, type Motion } from '../motion/MotionView';

// Each dot swells for 320 ms and shrinks for 320 ms of a round of 960 ms, one 160 ms after another.
const ROUND = 960;
const small = { opacity: 0.35, transform: [{ scale: 0.7 }] };
const large = { opacity: 1, transform: [{ scale: 1.15 }] };
const DOTS = [0, 160, 320].map((animationDelay): Motion => ({
  animationName: { '0%': small, '33.3%': large, '66.7%': small, '100%': small },
  animationDuration: ROUND,
  animationDelay,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-in-out',
}));

export function AppButtonSpinner({ color, size = 8 }: { color?: string; size?: number }) {
  const { theme } = useActiveTheme();
  const dot = {
    width: size,
    height: size,
    borderRadius: size / 2,
    marginHorizontal: 4,
    backgroundColor: color ?? theme.onAccent,
  };
  return (
    <View style={styles.row}>
      {DOTS.map((pulse) => (
        <MotionView key={pulse.animationDelay} motion={pulse} style={[dot, small]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
});
