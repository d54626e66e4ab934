import { useId } from 'react';
import { taps, type Touch } from './doubleTap';

/** What the events of fingers, mouse and keys have in common, on phones and in browsers. */
interface PressEvent {
  /** A press by a key may come in the browser's own event, which has none. */
  nativeEvent?: {
    pageX?: number;
    pageY?: number;
    /** The time of the event, as a phone names it and as a browser does. */
    timestamp?: number;
    timeStamp?: number;
    type?: string;
    /** In a browser, the number of the click in a quick series; 0 when a key made it. */
    detail?: number;
  };
}

/** The time is that of the touch itself: the app may have been busy drawing what came in between. */
function touchOf({ nativeEvent = {} }: PressEvent): Touch | null {
  const { pageX: x, pageY: y, timestamp, timeStamp, type, detail } = nativeEvent;
  const at = timestamp ?? timeStamp;
  if (x === undefined || y === undefined || at === undefined) return null;
  return type === 'click' && detail === 0 ? null : { x, y, at };
}

interface Tap {
  /** Asked when the finger comes down. */
  begins: (event: PressEvent) => boolean;
  /** Asked before the control acts. */
  ends: (event: PressEvent) => boolean;
  /** Told instead of both while the control is disabled. It leaves the touch to others. */
  finds: () => false;
}

/**
 * Asked by whatever takes a touch, before it acts: false for the second tap of a double one that began
 * elsewhere, or on this control while it had another purpose. A press by a key or a screen reader
 * has no place, and is always meant.
 */
export function useTap(purpose = ''): Tap {
  const control = useId() + purpose;
  return {
    begins: (event) => !touchOf(event) || taps.begins(control),
    ends(event) {
      const touch = touchOf(event);
      return !touch || taps.ends(control, touch);
    },
    finds() {
      taps.finds(control);
      return false;
    },
  };
}
