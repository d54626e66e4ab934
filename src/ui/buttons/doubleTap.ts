/** Where in the window a finger or the mouse is, and when: milliseconds by the clock of the events. */
export interface Touch {
  x: number;
  y: number;
  /** When it came down. */
  began: number;
  /** The present moment: later than that when it is lifted. */
  at: number;
}

/** Milliseconds within which the next tap of a double one comes. */
const SOON = 500;
/** How far a finger strays between the taps. */
const NEAR = 24;

interface Taps {
  /** The finger comes down. Whether it means this control holds until it is lifted, however late. */
  begins: (control: string, touch: Touch) => boolean;
  /** The tap is complete: true when the control may act. What began as a tap may end as a scroll instead. */
  ends: (control: string, touch: Touch) => boolean;
}

/**
 * The second tap of a double one belongs to what the first one hit, and never to what has come under
 * the finger since. A control is known by a value of its own, so one switch can be tapped twice.
 */
export function createTaps(): Taps {
  let last: (Touch & { control: string }) | null = null;
  let held: { control: string; isMeant: boolean } | null = null;

  const isMeant = (control: string, { x, y, began }: Touch): boolean =>
    !last ||
    last.control === control ||
    began - last.at >= SOON ||
    Math.hypot(x - last.x, y - last.y) > NEAR;

  return {
    begins(control, touch) {
      held = { control, isMeant: isMeant(control, touch) };
      return held.isMeant;
    },
    ends(control, touch) {
      // A browser clicks what lies under the finger by then, whether or not it came down there.
      const counts = held?.control === control ? held.isMeant : isMeant(control, touch);
      // Whoever taps a third time still means the first control.
      last = { ...touch, control: counts || !last ? control : last.control };
      return counts;
    },
  };
}
