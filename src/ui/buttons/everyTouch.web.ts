import { taps } from './doubleTap';
import type * as native from './everyTouch';

const touchOf = ({ pageX: x, pageY: y, timeStamp: at }: MouseEvent) => ({ x, y, at });

// Before React hears of them. What is swallowed at the window, after a drag, comes no further than that.
document.addEventListener('pointerdown', (event) => taps.touches(touchOf(event)), {
  capture: true,
});
// No click follows a scroll, nor the touch that stops one. Keys click without a place.
document.addEventListener(
  'click',
  (event) => {
    if (event.detail > 0) taps.lifts(touchOf(event));
  },
  { capture: true },
);

/** The windows of the app are parts of one page, which hears everything by itself. */
export const everyTouch: typeof native.everyTouch = {};
