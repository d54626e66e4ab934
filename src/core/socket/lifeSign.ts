import type { ResourceId } from '../model/types';
import { createAnswerTime } from './answerTime';
import { createInquiries } from './inquiries';

/** Milliseconds without a frame until a device is asked. */
const QUIET = 30_000;
/** Milliseconds until another one is asked, and until the silence of both is final. */
const PATIENCE = 10_000;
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
  const answerTime = createAnswerTime();
  const inquiries = createInquiries({
    devices,
    ask: put,
    isWitness: (device) => witnesses.has(String(device)),
    isAsked: (device) => asked.includes(device),
    overdue: answerTime.overdue,
    onSuspicion: doubt,
    onSilence: takeOver,
  });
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
    if (slept) {
      // Sleep is no silence: the questions are put anew.
      asked = [];
      answerTime.forget();
      askNext();
    } else if (asked.some((device) => !home.includes(device))) {
      asked = [];
      askNext();
    } else if (left <= 0) {
      if (asked.length < 2) askNext();
      else onDead(false);
    } else if (asked.length > 0) {
      judge(PATIENCE - left);
    }
    inquiries.step(slept);
  }

  /** Of a question that was put so many milliseconds ago. */
  function judge(silence: number): void {
    if (!isDoubted && silence >= answerTime.suspicious()) {
      isDoubted = true;
      doubt();
    }
    if (silence >= answerTime.overdue()) tell(false);
  }

  /** Whether the last frame can tell of what was sent in that moment. */
  const isHeardAfter = (moment: number) => lastFrame - moment > answerTime.onItsWay();

  function put(device: ResourceId): boolean {
    const isSent = ask(device);
    if (isSent) answerTime.begin(device);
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

  /** Takes over the question of somebody who waited for its answer in vain. */
  function takeOver({ asked: silent, askedAt }: { asked: readonly ResourceId[]; askedAt: number }) {
    if (asked.length === 0) {
      asked = silent.slice(0, 1);
      dueAt = askedAt + PATIENCE;
    }
    tell(false);
    replaceSilent();
  }

  /** Gives up a connection that let somebody down: the next press shall find one that works. */
  function replaceSilent(): void {
    if (!isOverdue || !answerTime.isQuick()) return;
    answerTime.expectSlow();
    onDead(true);
  }

  async function inquire(suspect?: ResourceId): Promise<boolean> {
    if (timer && !isOverdue) return inquiries.add(suspect);
    replaceSilent();
    return false;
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
    inquiries.close();
  }

  return {
    /** A connection opened. */
    start(): void {
      stop();
      asked = [];
      answerTime.forget();
      unproven = 0;
      lastStep = Date.now();
      openedAt = performance.now();
      lastFrame = 0;
      dueAt = openedAt + QUIET;
      timer = setInterval(step, STEP);
      if (!answerTime.isQuick()) askNext();
    },

    /** The connection was lost or closed. */
    stop,

    /** A frame arrived, perhaps the report of a device. */
    hear(device?: ResourceId): void {
      lastFrame = performance.now();
      if (device !== undefined) answerTime.end(device);
      dueAt = lastFrame + QUIET;
      // The silence of devices that were asked proves nothing until they have answered again.
      asked.forEach((silent) => witnesses.delete(String(silent)));
      asked = [];
      unproven = 0;
      enough = ENOUGH;
      if (device !== undefined) witnesses.add(String(device));
      inquiries.hear(device, isHeardAfter);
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

    /** For a command that was refused, perhaps because an answer is overdue. */
    replaceSilent,
  };
}
