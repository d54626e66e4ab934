/** Where in the window a finger or the mouse is, and when: milliseconds by the clock of the events. */
export interface Touch {
  x: number;
  y: number;
  at: number;
}

/** Milliseconds within which the next tap of a double one comes. */
const SOON = 500;
/** Milliseconds after which somebody taps steadily, and means what has come under the finger. */
const LONGEST = 900;
/** How far a finger strays between the taps, and during one. */
const NEAR = 24;
/** After a tap that hit nothing, a finger that moves further than this has missed a control and aims anew. */
const AIMS = 12;

/** Stands for whatever is no control: a text field, a picture, the bare page. */
const GROUND = '';

interface Tap extends Touch {
  /** What the first tap of a double one hit. */
  control: string;
  /** When that tap was complete. */
  first: number;
}

const isNear = (a: Touch, b: Touch, reach = NEAR) => Math.hypot(a.x - b.x, a.y - b.y) <= reach;

/**
 * The second tap of a double one belongs to what the first one hit, and never to what has come under
 * the finger since. A control is known by a value of its own, so one switch can be tapped twice.
 */
export function createTaps() {
  let last: Tap | null = null;
  let held: { control: string; isMeant: boolean } | null = null;
  /** Where the present touch came down. */
  let down: Touch = { x: 0, y: 0, at: 0 };
  /** Where it was lifted, once it has become a tap. */
  let lifted: Touch | null = null;
  /** A control has heard of that tap. */
  let isTaken = false;
  /** What it hits where no control hears of it. */
  let under = GROUND;

  const isMeant = (control: string): boolean =>
    !last ||
    last.control === control ||
    down.at - last.at >= SOON ||
    down.at - last.first >= LONGEST ||
    !isNear(down, last, last.control === GROUND ? AIMS : NEAR);

  function remember(touch: Touch, control: string, counts: boolean): void {
    // Whoever taps a third time still means the first control.
    last = counts || !last ? { ...touch, control, first: touch.at } : { ...last, ...touch };
  }

  return {
    /** Every touch, whatever it hits, before any control hears of it. */
    touches(touch: Touch): void {
      if (!isTaken) {
        if (lifted) remember(lifted, under, isMeant(under));
        // After a scroll the finger means what that has brought.
        else last = null;
      }
      lifted = null;
      isTaken = false;
      under = GROUND;
      down = touch;
    },

    /** The finger comes down on a control that is disabled: the next tap may find it ready, and means it. */
    finds(control: string): void {
      under = control;
    },

    /** Every touch that was no scroll, before or after its control hears that it is complete. */
    lifts(touch: Touch): void {
      if (isNear(down, touch)) lifted = touch;
    },

    /** The finger comes down. Whether it means this control holds until it is lifted, however late. */
    begins(control: string): boolean {
      held = { control, isMeant: isMeant(control) };
      return held.isMeant;
    },

    /** The tap is complete: true when the control may act. What began as a tap may end as a scroll instead. */
    ends(control: string, touch: Touch): boolean {
      // A browser clicks what lies under the finger by then, whether or not it came down there.
      const counts = held?.control === control ? held.isMeant : isMeant(control);
      remember(touch, control, counts);
      isTaken = true;
      return counts;
    },
  };
}

export const taps = createTaps();
