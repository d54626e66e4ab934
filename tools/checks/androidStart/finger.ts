import type { createScreen, View } from './screen.ts';

/** The states of a gesture, as react-native-gesture-handler numbers them. */
const STATE = { undetermined: 0, began: 2, active: 4, end: 5 };

/** The gestures of the app by their numbers, with their kinds. Its native half learns of each. */
export const gestures = new Map<number, string>();

/**
 * Drags a view, and says of it what the native half of gesture-handler would say. Places are measured from
 * the left edge, as wide as every view is here.
 */
export function touch(screen: ReturnType<typeof createScreen>, view: View) {
  const area = screen.findAround(view, 'RNGestureHandlerDetector');
  const tags = area?.props.handlerTags;
  const drag = Array.isArray(tags) && tags.find((tag) => gestures.get(tag) === 'PanGestureHandler');
  if (!area || !drag) throw new Error('Nothing there can be dragged');

  let { undetermined: state } = STATE;
  let x = 0;
  function become(next: number) {
    const news = { handlerTag: drag, state: next, oldState: state, handlerData: { x, y: 0 } };
    state = next;
    screen.tell(area!, 'topGestureHandlerStateChange', news);
  }
  return {
    move(to: number) {
      x = to;
      if (state === STATE.undetermined) {
        become(STATE.began);
        become(STATE.active);
      }
      const news = { handlerTag: drag, state, handlerData: { x, y: 0 } };
      screen.tell(area, 'topGestureHandlerEvent', news);
    },
    lift: () => become(STATE.end),
  };
}
