import type { Ref } from 'react';
import type { HostInstance, ViewProps, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';

type Timing = 'linear' | 'ease-in' | 'ease-out' | 'ease-in-out';

/** As in CSS, with all times in milliseconds. Keep it outside the component: browsers read it once. */
export interface Motion {
  /** The states between which the view moves by itself; without `to` or `100%`, to its own style. */
  animationName?: Readonly<Record<string, ViewStyle>>;
  animationDuration?: number;
  animationDelay?: number;
  animationDirection?: 'alternate';
  animationIterationCount?: 'infinite';
  animationTimingFunction?: Timing;
  /** Parts of the style that go to a new value little by little. */
  transitionProperty?: keyof ViewStyle | (keyof ViewStyle)[];
  transitionDuration?: number | number[];
  transitionDelay?: number;
  transitionTimingFunction?: Timing;
}

export interface MotionViewProps extends ViewProps {
  motion?: Motion | null;
  ref?: Ref<HostInstance>;
}

/** Moves without the app's own work. Give no `motion` where the system asks for less of it. */
export function MotionView({ motion, style, ...props }: MotionViewProps) {
  return <Animated.View {...props} style={[style, motion]} />;
}
