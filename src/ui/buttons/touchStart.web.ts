import type * as native from './touchStart';

let last: number | undefined;
window.addEventListener('pointerdown', ({ timeStamp }) => (last = timeStamp), { capture: true });

/** A browser lets a control know of a short press only when it is over, and of some with the click alone. */
export const lastTouchStart: typeof native.lastTouchStart = () => last;
