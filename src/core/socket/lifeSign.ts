import type { ResourceId } from '../model/types';

/** Milliseconds without a frame until a device is asked. */
const QUIET = 30_000;
/** Milliseconds until another one is asked, and until the silence of both is final. */
const PATIENCE = 10_000;
/** Milliseconds until an answer is overdue. It usually takes a fraction of this. */
const OVERDUE = 3_000;
/** Milliseconds after which the home is read: it tells whether the user lost it before this is overdue. */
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
  /** Two questions in a row met with silence. */
  onDead: () => void;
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
  let waiting: ((isAnswering: boolean) => void)[] = [];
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
    const lost = asked.filter((device) => !devices().includes(device));
    if (slept) {
      // Sleep is no silence: whoever was asked before it is asked anew.
      askNext(asked.splice(0)[0]);
    } else if (lost.length > 0) {
      asked = [];
      askNext();
    } else if (left <= 0) {
      if (asked.length < 2) askNext();
      else onDead();
    } else if (asked.length > 0 && left <= PATIENCE - SUSPICIOUS && !isDoubted) {
      isDoubted = true;
      doubt();
    } else if (asked.length > 0 && left <= PATIENCE - OVERDUE) {
      tell(false);
    }
  }

  /** Asks a device that was not asked yet, if there is one. The suspected one comes last. */
  function askNext(suspect?: ResourceId): void {
    dueAt = performance.now() + PATIENCE;
    isDoubted = false;
    const home = devices();
    const others = home.filter(
      (device) => witnesses.has(String(device)) && device !== suspect && !asked.includes(device),
    );
    const next = [...others, ...asked, suspect].find(
      (device) => device !== undefined && ask(device),
    );
    if (next !== undefined) {
      asked.push(next);
      return;
    }
    settle(false);
    // A user who was removed from the home gets no answers. Reading the home tells.
    if (unproven > 0) doubt();
    // Silence proves nothing before any device has answered, so all of them are asked in turn.
    const at = unproven % (home.length || 1);
    if ([...home.slice(at), ...home.slice(0, at)].some(ask)) unproven += 1;
    if (unproven <= enough) return;
    enough = MOST;
    onDead();
  }

  function settle(isAnswering: boolean): void {
    waiting.splice(0).forEach((resolve) => resolve(isAnswering));
  }

  function tell(isAnswering: boolean): void {
    settle(isAnswering);
    if (isOverdue !== isAnswering) return;
    isOverdue = !isAnswering;
    onChange(isAnswering);
  }

  function stop(): void {
    clearInterval(timer);
    timer = undefined;
    settle(false);
  }

  return {
    /** A connection opened. */
    start(): void {
      stop();
      asked = [];
      unproven = 0;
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
      // The silence of devices that were asked proves nothing until they have answered again.
      asked.forEach((silent) => witnesses.delete(String(silent)));
      asked = [];
      unproven = 0;
      enough = ENOUGH;
      if (device !== undefined) witnesses.add(String(device));
      tell(true);
    },

    /**
     * Whether anything arrived since that moment, by `performance.now()`, over the connection of that
     * moment. If not, it asks at once, `device` last, and answers within seconds.
     */
    async isAnswering(device: ResourceId, since: number): Promise<boolean> {
      if (!timer || isOverdue || since < openedAt) return false;
      if (lastFrame > since) return true;
      if (asked.length === 0) askNext(device);
      return asked.length > 0 && new Promise((resolve) => waiting.push(resolve));
    },
  };
}
