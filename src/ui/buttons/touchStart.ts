/** When the finger or the mouse came down last. A phone says it with each touch. */
export const lastTouchStart = (): number | undefined => undefined;
