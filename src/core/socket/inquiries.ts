import { sameID } from '../model/records';
import type { ResourceId } from '../model/types';

interface InquiryPorts {
  /** The devices of the home on the screen. */
  devices: () => readonly ResourceId[];
  /** False when the question did not leave. */
  ask: (device: ResourceId) => boolean;
  /** Whether the device answered before. */
  isWitness: (device: ResourceId) => boolean;
  /** Whether a question to it is under way already: the answer to that would say nothing of a new one. */
  isAsked: (device: ResourceId) => boolean;
  /** Milliseconds until an answer is overdue. */
  overdue: () => number;
  /** The first device takes longer than a step: others may have taken it away. */
  onSuspicion: () => void;
  /** Nobody answered in time. */
  onSilence: (inquiry: Pick<Inquiry, 'askedAt' | 'asked'>) => void;
}

/** Somebody waits to hear whether the connection works. */
interface Inquiry {
  askedAt: number;
  /** An answer of theirs proves it at once, another frame only when it comes later. */
  asked: ResourceId[];
  readonly suspect: ResourceId | undefined;
  readonly resolve: (isAnswering: boolean) => void;
}

/** Asks devices for people who wait: one more with each step, since a single one may be gone. */
export function createInquiries(ports: InquiryPorts) {
  let open: readonly Inquiry[] = [];

  /** False when nobody may be asked. */
  function begin(inquiry: Inquiry): boolean {
    inquiry.askedAt = performance.now();
    inquiry.asked = [];
    return askFurther(inquiry);
  }

  function askFurther({ asked, suspect }: Inquiry): boolean {
    const rank = (device: ResourceId) => {
      const isAsked = ports.isAsked(device) || open.some((other) => other.asked.includes(device));
      return device === suspect || isAsked ? 2 : Number(!ports.isWitness(device));
    };
    const next = ports
      .devices()
      .filter((device) => !asked.includes(device))
      .sort((one, other) => rank(one) - rank(other))
      .find(ports.ask);
    if (next !== undefined) asked.push(next);
    return next !== undefined;
  }

  function pursue(inquiry: Inquiry): void {
    if (performance.now() - inquiry.askedAt < ports.overdue()) {
      if (inquiry.asked.length === 1) ports.onSuspicion();
      askFurther(inquiry);
    } else {
      end([inquiry], false);
      ports.onSilence(inquiry);
    }
  }

  function end(ended: readonly Inquiry[], isAnswering: boolean): void {
    open = open.filter((inquiry) => !ended.includes(inquiry));
    ended.forEach(({ resolve }) => resolve(isAnswering));
  }

  return {
    /** Whether the connection works. `suspect` kept silent already, and is asked last. */
    add: (suspect?: ResourceId): Promise<boolean> =>
      new Promise((resolve) => {
        const inquiry: Inquiry = { askedAt: 0, asked: [], suspect, resolve };
        if (begin(inquiry)) open = [...open, inquiry];
        else resolve(false);
      }),

    /** To be called every second. Sleep is no silence: after it the questions are put anew. */
    step(hasSlept: boolean): void {
      const home = ports.devices();
      for (const inquiry of open) {
        // The silence of the one before may have cost the connection, which ended them all.
        if (!open.includes(inquiry)) continue;
        const isAnyGone = inquiry.asked.some((device) => !home.includes(device));
        if (!hasSlept && !isAnyGone) pursue(inquiry);
        else if (!begin(inquiry)) end([inquiry], false);
      }
    },

    /** A frame arrived. `isLater` tells whether it can have left after that moment. */
    hear(device: ResourceId | undefined, isLater: (moment: number) => boolean): void {
      const isProof = ({ askedAt, asked }: Inquiry) =>
        isLater(askedAt) || asked.some((one) => sameID(one, device));
      end(open.filter(isProof), true);
    },

    /** The connection is gone. */
    close: () => end(open, false),
  };
}
