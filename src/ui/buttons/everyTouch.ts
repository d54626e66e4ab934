import type { GestureResponderEvent, ViewProps } from 'react-native';
import { taps, type Touch } from './doubleTap';

const touchOf = ({ nativeEvent: { pageX: x, pageY: y, timestamp: at } }: GestureResponderEvent) =>
  ({ x, y, at }) satisfies Touch;

/** For the root of the app, which hears the touches of every window. A scroll takes the touch away: it has no end. */
export const everyTouch: ViewProps = {
  // The only event that comes before those of the controls.
  onStartShouldSetResponderCapture(event) {
    taps.touches(touchOf(event));
    return false;
  },
  onTouchEnd: (event) => taps.lifts(touchOf(event)),
};
