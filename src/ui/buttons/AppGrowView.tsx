import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { useReducedMotion } from '../accessibility/useReducedMotion';

interface Props {
  /** The scale at which it stays. */
  toValue: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Grows from nothing as it comes on. */
export function AppGrowView({ toValue, style, children }: Props) {
  const still = useReducedMotion();
  return (
    <Animated.View
      style={[
        { transform: [{ scale: toValue }] },
        !still && {
          animationName: { from: { transform: [{ scale: 0 }] } },
          animationDuration: 1000,
          animationTimingFunction: 'ease-in-out',
        },
        style,
      ]}
    >
      {children}
    </Animated.View>
  );
}
