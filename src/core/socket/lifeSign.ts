import type { ResourceId } from '../model/types';

/** Milliseconds without a frame until a device is asked. */
const QUIET = 30_000;
/** Milliseconds until another one is asked, and until the silence of both is final. */
const PATIENCE = 10_000;
/** Milliseconds until an answer is overdue. It usually takes a fraction of this. */
const OVERDUE = 3_000;
const STEP = 1_000;
/** Milliseconds between two steps that mean that the phone slept. */
const SLEEP = 5_000;

export interface LifeSignPorts {
  /** Asks for the state of a device. False when the question did not leave. */
  ask: (device: ResourceId) => boolean;
  /** False when an answer is overdue, true when the service speaks again after that. */
  onChange: (isAnswering: boolean) => void;
  /** Two questions in a row met with silence. */
  onDead: () => void;
}

/**
 * Notices a connection that died without a word, as when a router forgot it. While frames arrive it
 * sends nothing. After a silence it asks devices that answered before.
 */
export function createLifeSign({ ask, onChange, onDead }: LifeSignPorts) {
  /** Those that reported over this connection, the latest last. */
  const witnesses = new Set<ResourceId>();
  let lastAsked: ResourceId | null = null;
  /** Since the last frame. */
  let questions = 0;
  let isOverdue = false;
  let waiting: ((isAnswering: boolean) => void)[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;
  /** By the clock that goes on while the phone sleeps. The others are by one that nobody can set. */
  let lastStep = 0;
  let openedAt = 0;
  let lastFrame = 0;
  let dueAt = 0;

  function step(): void {
    const slept = Date.now() - lastStep > SLEEP;
    lastStep = Date.now();
    const left = dueAt - performance.now();
    if (slept) {
      // Sleep is no silence: whoever was asked before it is asked anew.
      questions = 0;
      askNext();
    } else if (left <= 0) {
      if (questions < 2) askNext();
      else onDead();
    } else if (questions > 0 && left <= PATIENCE - OVERDUE) {
      tell(false);
    }
  }

  function askNext(): void {
    dueAt = performance.now() + PATIENCE;
    const others = [...witnesses].reverse().filter((device) => device !== lastAsked);
    const asked = [...others, lastAsked].find((device) => device !== null && ask(device));
    // What was not asked proves nothing.
    if (asked === undefined) return;
    lastAsked = asked;
    questions += 1;
  }

  function tell(isAnswering: boolean): void {
    waiting.splice(0).forEach((resolve) => resolve(isAnswering));
    if (isOverdue !== isAnswering) return;
    isOverdue = !isAnswering;
    onChange(isAnswering);
  }

  function stop(): void {
    clearInterval(timer);
    timer = undefined;
    waiting.splice(0).forEach((resolve) => resolve(false));
  }

  return {
    /** A connection opened. */
    start(): void {
      stop();
      witnesses.clear();
      lastAsked = null;
      questions = 0;
      isOverdue = false;
      lastStep = Date.now();
      openedAt = performance.now();
      lastFrame = 0;
      dueAt = openedAt + QUIET;
      timer = setInterval(step, STEP);
    },

    /** The connection was lost or closed. */
    stop,

    /** A frame arrived, perhaps the report of a device. */
    hear(device?: ResourceId): void {
      lastFrame = performance.now();
      dueAt = lastFrame + QUIET;
      questions = 0;
      lastAsked = null;
      if (device !== undefined) {
        witnesses.delete(device);
        witnesses.add(device);
      }
      tell(true);
    },

    /**
     * Whether anything arrived since that moment, by `performance.now()`, over the connection of that
     * moment. If not, it asks at once, `device` last, and answers within seconds.
     */
    async isAnswering(device: ResourceId, since: number): Promise<boolean> {
      if (!timer || isOverdue || since < openedAt) return false;
      if (lastFrame > since) return true;
      if (questions === 0) {
        lastAsked = device;
        askNext();
      }
      return questions > 0 && new Promise((resolve) => waiting.push(resolve));
    },
  };
}
