import { StyleSheet, View } from 'react-native';
import { legacyColors } from '../../theme/palettes';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { MotionView, type Motion } from '../motion/MotionView';

const SIZE = 200;
const sweep: Motion = {
  animationName: {
    from: { transform: [{ translateY: 8 }] },
    to: { transform: [{ translateY: SIZE - 10 }] },
  },
  animationDuration: 1600,
  animationDirection: 'alternate',
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-in-out',
};

/** Shows over the camera where to hold the code. */
export function AppQRScanner() {
  const still = useReducedMotion();
  return (
    <View aria-hidden style={styles.place}>
      <View style={styles.frame}>
        <View style={[styles.corner, styles.topLeft]} />
        <View style={[styles.corner, styles.topRight]} />
        <View style={[styles.corner, styles.bottomLeft]} />
        <View style={[styles.corner, styles.bottomRight]} />
        <MotionView
          motion={still ? null : sweep}
          style={[styles.line, still && styles.lineAtRest]}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { width: SIZE, height: '100%', justifyContent: 'center' },
  frame: { width: SIZE, height: SIZE },
  corner: { position: 'absolute', width: 36, height: 36, borderColor: legacyColors.white },
  topLeft: { top: 0, left: 0, borderTopWidth: 4, borderLeftWidth: 4, borderTopLeftRadius: 16 },
  topRight: { top: 0, right: 0, borderTopWidth: 4, borderRightWidth: 4, borderTopRightRadius: 16 },
  bottomLeft: {
    bottom: 0,
    left: 0,
    borderBottomWidth: 4,
    borderLeftWidth: 4,
    borderBottomLeftRadius: 16,
  },
  bottomRight: {
    bottom: 0,
    right: 0,
    borderBottomWidth: 4,
    borderRightWidth: 4,
    borderBottomRightRadius: 16,
  },
  // White, as a dark brand colour would be lost on what the camera sees.
  line: {
    position: 'absolute',
    left: 12,
    right: 12,
    height: 2,
    borderRadius: 1,
    backgroundColor: legacyColors.white,
  },
  lineAtRest: { top: '50%' },
});
