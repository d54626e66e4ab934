import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';

const reduced = createStore(false);
let watching = false;

/** One watch for the whole app: a home has hundreds of switches. It lasts as long as the app. */
function watch() {
  if (watching) return;
  watching = true;
  AccessibilityInfo.addEventListener('reduceMotionChanged', reduced.publish);
  void AccessibilityInfo.isReduceMotionEnabled().then(reduced.publish);
}

/** Whether the system asks for less motion; false until it has answered for the first time. */
export function useReducedMotion(): boolean {
  useEffect(watch, []);
  return useStore(reduced);
}
