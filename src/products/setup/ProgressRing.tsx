import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { useActiveTheme } from '../../theme/ThemeProvider';

/** Lengths in the units of the drawing. */
const SIZE = 180;
const STROKE = 8;
const RADIUS = (SIZE - STROKE) / 2;
const LENGTH = 2 * Math.PI * RADIUS;

interface Props {
  label: string;
  /** From 0 to 1. */
  progress: number;
  color: string;
  size: number;
  children: ReactNode;
}

export function ProgressRing({ label, progress, color, size, children }: Props) {
  const { theme } = useActiveTheme();
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: RADIUS, strokeWidth: STROKE, fill: 'none' };
  return (
    <View
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(progress * 100)}
      style={[styles.ring, { width: size, height: size }]}
    >
      {/* Turned so that the ring begins at the top. */}
      <Svg width={size} height={size} viewBox={`0 0 ${SIZE} ${SIZE}`} style={styles.circle}>
        <Circle {...circle} stroke={theme.divider} />
        <Circle
          {...circle}
          stroke={color}
          strokeLinecap="round"
          strokeDasharray={LENGTH}
          strokeDashoffset={LENGTH * (1 - progress)}
        />
      </Svg>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center' },
  circle: { position: 'absolute', transform: [{ rotate: '-90deg' }] },
});
