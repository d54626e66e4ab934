import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { Motion, MotionViewProps } from './MotionView';

const known = new WeakMap<Motion, ViewStyle>();

/** What the library for phones calls by the names of CSS, a browser does itself. */
function styleOf(motion: Motion): ViewStyle {
  const { animationName: animationKeyframes, ...times } = motion;
  const style: ViewStyle & { animationKeyframes?: object } = { animationKeyframes };
  for (const [name, value] of Object.entries(times)) {
    Object.assign(style, { [name]: [value].flat().map(wordOf).join() });
  }
  // Keyframes have to become rules of the page, and only `StyleSheet.create` writes those.
  return StyleSheet.create({ style }).style;
}

const wordOf = (value: string | number): string =>
  typeof value === 'number'
    ? `${value}ms`
    : value.replaceAll(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

export function MotionView({ motion, style, ...props }: MotionViewProps) {
  if (!motion) return <View {...props} style={style} />;
  let moving = known.get(motion);
  if (!moving) known.set(motion, (moving = styleOf(motion)));
  return <View {...props} style={[style, moving]} />;
}
