import type { ResourceId } from '../model/types';

/** Milliseconds until an answer is overdue. It usually takes a fraction of this. */
const OVERDUE = 3_000;
/** The same over a connection that has not shown yet that it is any quicker. */
const SLOW_OVERDUE = 9_000;
/** Milliseconds that a frame can have been on its way, at least: it says nothing of what was sent meanwhile. */
const ON_ITS_WAY = 1_000;
/**
 * Milliseconds after which the home is read: it tells whether the user lost it before this is overdue. Where
 * answers always take longer, that waits until they are overdue: it would be read at every question.
 */
const SUSPICIOUS = 1_000;

/** How long devices take to answer over this connection. One that is only slow is not given up at once. */
export function createAnswerTime() {
  /** When each device was asked that has not answered yet. */
  const questions = new Map<string, number>();
  /** Milliseconds that the last answer took. */
  let latest = 0;

  const isQuick = () => latest < OVERDUE;
  const overdue = () => (isQuick() ? OVERDUE : SLOW_OVERDUE);

  return {
    isQuick,
    overdue,
    suspicious: () => (latest < SUSPICIOUS ? SUSPICIOUS : overdue()),
    /** What arrives sooner than this may have left before it was asked for. */
    onItsWay: () => Math.max(ON_ITS_WAY, latest),

    begin: (device: ResourceId) => void questions.set(String(device), performance.now()),
    end(device: ResourceId): void {
      const began = questions.get(String(device));
      if (began !== undefined) latest = performance.now() - began;
      questions.delete(String(device));
    },
    /** The questions under way get no answer any more, or one that says nothing of the connection. */
    forget: () => questions.clear(),
    /** The next connection counts as slow until it has shown that it is quick. */
    expectSlow: () => void (latest = SLOW_OVERDUE),
  };
}
