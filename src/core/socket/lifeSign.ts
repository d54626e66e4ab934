import { sameID } from '../model/records';
import type { ResourceId } from '../model/types';

/** Milliseconds without a frame until a device is asked. */
const QUIET = 30_000;
/** Milliseconds until another one is asked, and until the silence of both is final. */
const PATIENCE = 10_000;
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
/** Questions without an answer after which a connection is dead, even if no device ever answered. */
const ENOUGH = 6;
/** It never takes more: after a long outage the line must be good again within minutes. */
const MOST = 12;
const STEP = 1_000;
/** Milliseconds between two steps that mean that the phone slept. */
const SLEEP = 5_000;

export interface LifeSignPorts {
  /** The devices of the home on the screen. */
  devices: () => readonly ResourceId[];
  /** Asks for the state of a device. False when the question did not leave. */
  ask: (device: ResourceId) => boolean;
  /** Has the home read: the service answers nobody who lost the right to a device. */
  doubt: () => void;
  /** False when an answer is overdue, true when the service speaks again after that. */
  onChange: (isAnswering: boolean) => void;
  /** Two questions in a row met with silence, or one did for which somebody `isWaiting`. */
  onDead: (isWaiting: boolean) => void;
}

/** Somebody waits to hear whether the connection works. */
interface Inquiry {
  askedAt: number;
  /** An answer of theirs proves it at once, another frame only when it comes later. */
  asked: ResourceId[];
  /** It kept silent already, and is asked last. */
  readonly suspect: ResourceId | undefined;
  readonly resolve: (isAnswering: boolean) => void;
}

/**
 * Notices a connection that died without a word, as when a router forgot it. While frames arrive it
 * sends nothing. After a silence it asks devices that answered before.
 */
export function createLifeSign({ devices, ask, doubt, onChange, onDead }: LifeSignPorts) {
  /** Devices that reported before: the silence of another one proves nothing. */
  const witnesses = new Set<string>();
  /** Devices that were asked since the last frame, in vain. */
  let asked: ResourceId[] = [];
  /** Questions to devices that never answered, since the last frame. */
  let unproven = 0;
  /** `ENOUGH` at first, and `MOST` while new connections are no better. */
  let enough = ENOUGH;
  let isOverdue = false;
  /** The home was read since the last question. */
  let isDoubted = false;
  /** When each device was asked that has not answered yet. */
  const questions = new Map<string, number>();
  /** Milliseconds that the last answer took. A connection that is only slow is not given up at once. */
  let lastAnswer = 0;
  let inquiries: Inquiry[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;
  /** By the clock that goes on while the phone sleeps. All other times are by one that nobody can set. */
  let lastStep = 0;
  let openedAt = 0;
  let lastFrame = 0;
  let dueAt = 0;

  function step(): void {
    const slept = Date.now() - lastStep > SLEEP;
    lastStep = Date.now();
    const left = dueAt - performance.now();
    const home = devices();
    const isAnyLost = (all: readonly ResourceId[]) => all.some((device) => !home.includes(device));
    if (slept) {
      // Sleep is no silence: the questions are put anew.
      asked = [];
      questions.clear();
      askNext();
    } else if (isAnyLost(asked)) {
      asked = [];
      askNext();
    } else if (left <= 0) {
      if (asked.length < 2) askNext();
      else onDead(false);
    } else if (asked.length > 0) {
      judge(PATIENCE - left);
    }
    inquiries.forEach((inquiry) => {
      if (!slept && !isAnyLost(inquiry.asked)) pursue(inquiry);
      else if (!begin(inquiry)) end([inquiry], false);
    });
  }

  /** Of a question that was put so many milliseconds ago. */
  function judge(silence: number): void {
    if (!isDoubted && silence >= suspiciousAfter()) {
      isDoubted = true;
      doubt();
    }
    if (silence >= overdueAfter()) tell(false);
  }

  /** Whether the last frame can tell of what was sent in that moment. */
  const isHeardAfter = (moment: number) => lastFrame - moment > Math.max(ON_ITS_WAY, lastAnswer);

  const isQuick = () => lastAnswer < OVERDUE;
  const overdueAfter = () => (isQuick() ? OVERDUE : SLOW_OVERDUE);
  const suspiciousAfter = () => (lastAnswer < SUSPICIOUS ? SUSPICIOUS : overdueAfter());

  function put(device: ResourceId): boolean {
    const isSent = ask(device);
    if (isSent) questions.set(String(device), performance.now());
    return isSent;
  }

  /** Asks a device that was not asked yet, if there is one. */
  function askNext(): void {
    dueAt = performance.now() + PATIENCE;
    isDoubted = false;
    const home = devices();
    const others = home.filter(
      (device) => witnesses.has(String(device)) && !asked.includes(device),
    );
    const next = [...others, ...asked].find(put);
    if (next !== undefined) {
      asked.push(next);
      return;
    }
    // A user who was removed from the home gets no answers. Reading the home tells.
    if (unproven > 0) doubt();
    // Silence proves nothing before any device has answered, so all of them are asked in turn.
    const at = unproven % (home.length || 1);
    if ([...home.slice(at), ...home.slice(0, at)].some(put)) unproven += 1;
    if (unproven <= enough) return;
    enough = MOST;
    onDead(false);
  }

  /** False when nobody may be asked. */
  function begin(inquiry: Inquiry): boolean {
    inquiry.askedAt = performance.now();
    inquiry.asked = [];
    return askFurther(inquiry);
  }

  /** Asks one device more, since a single one may be gone. Those that answered before come first. */
  function askFurther({ asked: before, suspect }: Inquiry): boolean {
    // The answer to an earlier question would say nothing of this one.
    const waits = [suspect, ...asked, ...inquiries.flatMap((inquiry) => inquiry.asked)];
    const rank = (device: ResourceId) =>
      waits.includes(device) ? 2 : Number(!witnesses.has(String(device)));
    const next = devices()
      .filter((device) => !before.includes(device))
      .sort((one, other) => rank(one) - rank(other))
      .find(put);
    if (next !== undefined) before.push(next);
    return next !== undefined;
  }

  function pursue(inquiry: Inquiry): void {
    if (performance.now() - inquiry.askedAt < overdueAfter()) {
      if (inquiry.asked.length === 1) doubt();
      askFurther(inquiry);
      return;
    }
    end([inquiry], false);
    if (asked.length === 0) {
      asked = inquiry.asked.slice(0, 1);
      dueAt = inquiry.askedAt + PATIENCE;
    }
    tell(false);
    giveUp();
  }

  function end(ended: readonly Inquiry[], isAnswering: boolean): void {
    inquiries = inquiries.filter((inquiry) => !ended.includes(inquiry));
    ended.forEach(({ resolve }) => resolve(isAnswering));
  }

  /** Somebody was let down: the next press shall find a connection that works. */
  function giveUp(): void {
    if (!isOverdue || !isQuick()) return;
    lastAnswer = SLOW_OVERDUE;
    onDead(true);
  }

  function inquire(suspect?: ResourceId): Promise<boolean> {
    if (!timer || isOverdue) {
      giveUp();
      return Promise.resolve(false);
    }
    return new Promise((resolve) => {
      const inquiry: Inquiry = { askedAt: 0, asked: [], suspect, resolve };
      if (begin(inquiry)) inquiries.push(inquiry);
      else resolve(false);
    });
  }

  function tell(isAnswering: boolean): void {
    if (isOverdue !== isAnswering) return;
    isOverdue = !isAnswering;
    onChange(isAnswering);
  }

  function stop(): void {
    clearInterval(timer);
    timer = undefined;
    isOverdue = false;
    end(inquiries, false);
  }

  return {
    /** A connection opened. */
    start(): void {
      stop();
      asked = [];
      questions.clear();
      unproven = 0;
      lastStep = Date.now();
      openedAt = performance.now();
      lastFrame = 0;
      dueAt = openedAt + QUIET;
      timer = setInterval(step, STEP);
      if (!isQuick()) askNext();
    },

    /** The connection was lost or closed. */
    stop,

    /** A frame arrived, perhaps the report of a device. */
    hear(device?: ResourceId): void {
      lastFrame = performance.now();
      const questionAt = questions.get(String(device));
      if (questionAt !== undefined) lastAnswer = lastFrame - questionAt;
      questions.delete(String(device));
      dueAt = lastFrame + QUIET;
      // The silence of devices that were asked proves nothing until they have answered again.
      asked.forEach((silent) => witnesses.delete(String(silent)));
      asked = [];
      unproven = 0;
      enough = ENOUGH;
      if (device !== undefined) witnesses.add(String(device));
      const isProof = ({ askedAt, asked: all }: Inquiry) =>
        isHeardAfter(askedAt) || all.some((one) => sameID(one, device));
      end(inquiries.filter(isProof), true);
      tell(true);
    },

    /**
     * Whether anything arrived since that moment, by `performance.now()`, over the connection of that
     * moment. If not, it asks at once, `device` last, and answers within seconds.
     */
    async isAnswering(device: ResourceId, since: number): Promise<boolean> {
      if (since < openedAt) return false;
      return (timer && isHeardAfter(since)) || inquire(device);
    },

    /** Whether all that was sent until now has arrived: the service answers in the order of the questions. */
    hasArrived: (): Promise<boolean> => inquire(),

    /** A command was refused, perhaps because an answer is overdue. */
    giveUp,
  };
}
