import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useActiveTheme } from '../../theme/ThemeProvider';

// Each dot swells for 320 ms and shrinks for 320 ms of a round of 960 ms, one 160 ms after another.
const ROUND = 960;
const DOTS = [0, 160, 320];
const small = { opacity: 0.35, transform: [{ scale: 0.7 }] };
const large = { opacity: 1, transform: [{ scale: 1.15 }] };
const pulse = { '0%': small, '33.3%': large, '66.7%': small, '100%': small };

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
      {DOTS.map((delay) => (
        <Animated.View
          key={delay}
          style={[
            dot,
            small,
            {
              animationName: pulse,
              animationDuration: ROUND,
              animationDelay: delay,
              animationIterationCount: 'infinite',
              animationTimingFunction: 'ease-in-out',
            },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
});
