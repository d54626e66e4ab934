import type { createScreen, View } from './screen.ts';

/** The states of a gesture, as react-native-gesture-handler numbers them. */
const STATE = { undetermined: 0, failed: 1, began: 2, cancelled: 3, active: 4, end: 5 };

interface Gesture {
  kind: string;
  /** Distances in points, by the names that the native half reads. */
  limits: { readonly [name: string]: unknown };
}

/** The gestures of the app by their numbers. Its native half learns of each. */
export const gestures = new Map<number, Gesture>();

interface Place {
  x: number;
  y: number;
}

/** Taps a view without a gesture of its own, in the middle of the screen. The time is in milliseconds. */
export function tap(screen: ReturnType<typeof createScreen>, view: View, at: number) {
  for (const event of ['topTouchStart', 'topTouchEnd']) {
    const finger = { identifier: 0, pageX: 180, pageY: 370, timestamp: at, target: 1 };
    const touches = event === 'topTouchStart' ? [finger] : [];
    screen.tell(view, event, { ...finger, touches, changedTouches: [finger] });
  }
}

/**
 * Touches a view, and says of it what the native half of gesture-handler would say. Places are measured from
 * where every view begins here. A page that scrolls ends no gesture: each has to give up by itself.
 */
export function touch(screen: ReturnType<typeof createScreen>, view: View, start: Place) {
  const area = screen.findAround(view, 'RNGestureHandlerDetector');
  const tags = area?.props.handlerTags;
  const heard = Array.isArray(tags) ? tags.flatMap((tag) => listen(tag)) : [];
  if (!area || heard.length === 0) throw new Error('Nothing there can be touched');

  let place = start;
  function listen(tag: number) {
    const gesture = gestures.get(tag);
    return gesture ? [{ ...gesture, tag, state: STATE.undetermined }] : [];
  }
  type Heard = (typeof heard)[number];

  function become(gesture: Heard, state: number) {
    const news = {
      handlerTag: gesture.tag,
      state,
      oldState: gesture.state,
      handlerData: place,
    };
    gesture.state = state;
    screen.tell(area!, 'topGestureHandlerStateChange', news);
  }
  /** The first gesture that acts ends the others. */
  function activate(gesture: Heard) {
    become(gesture, STATE.active);
    for (const other of heard) {
      if (other.state === STATE.began) become(other, STATE.cancelled);
    }
  }
  const waiting = () => heard.filter(({ state }) => state === STATE.began);

  for (const gesture of heard) become(gesture, STATE.began);
  return {
    move(x: number, y = start.y) {
      place = { x, y };
      const way = { X: x - start.x, Y: y - start.y };
      for (const gesture of waiting()) {
        if (isBeyond(gesture, 'failOffset', way) || isBeyond(gesture, 'maxDelta', way)) {
          become(gesture, STATE.failed);
        } else if (gesture.kind === 'PanGestureHandler' && isBeyond(gesture, 'activeOffset', way)) {
          activate(gesture);
        }
      }
      for (const { tag, state } of heard) {
        if (state !== STATE.active) continue;
        const news = { handlerTag: tag, state, handlerData: place };
        screen.tell(area, 'topGestureHandlerEvent', news);
      }
    },
    lift() {
      for (const gesture of waiting()) {
        if (gesture.kind === 'TapGestureHandler') activate(gesture);
        else become(gesture, STATE.failed);
      }
      for (const gesture of heard) {
        if (gesture.state === STATE.active) become(gesture, STATE.end);
      }
    },
  };
}

/** Whether the finger has gone further, across or along, than a limit of the gesture says. */
const isBeyond = ({ limits }: Gesture, limit: string, way: Record<'X' | 'Y', number>): boolean =>
  (['X', 'Y'] as const).some((side) => {
    const of = (name: string, without: number) => Number(limits[name] ?? without);
    const both = of(limit + side, Infinity);
    return (
      way[side] > Math.min(both, of(`${limit}${side}End`, Infinity)) ||
      way[side] < Math.max(-both, of(`${limit}${side}Start`, -Infinity))
    );
  });
