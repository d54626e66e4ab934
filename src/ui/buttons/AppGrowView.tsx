import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { MotionView, type Motion } from '../motion/MotionView';

interface Props {
  /** The scale at which it stays. */
  toValue: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const grow: Motion = {
  animationName: { from: { transform: [{ scale: 0 }] } },
  animationDuration: 1000,
  animationTimingFunction: 'ease-in-out',
};

/** Grows from nothing as it comes on. */
export function AppGrowView({ toValue, style, children }: Props) {
  const still = useReducedMotion();
  return (
    <MotionView motion={still ? null : grow} style={[{ transform: [{ scale: toValue }] }, style]}>
      {children}
    </MotionView>
  );
}
