import { createGeneration } from '../../core/shapes/generation';
import { createQueue } from '../../core/shapes/queue';
import {
  DEFAULT_PANEL_PIN,
  MOST_FAILURES,
  normalizePIN,
  type PanelPinRecord,
  validPIN,
  validPINRecord,
} from './pinRecord';

/** Milliseconds. */
const COOLDOWN = 60_000;
const AUTO_LOCK = 120_000;

export interface PinPorts {
  read: () => Promise<unknown>;
  /** Rejects when a new PIN cannot be stored. */
  write: (record: PanelPinRecord) => Promise<void>;
  /** For attempts, which are counted also while nothing can be stored. */
  keep: (record: PanelPinRecord) => Promise<void>;
  /** 64 random hexadecimal digits. */
  randomSalt: () => Promise<string>;
  /** SHA-256 in hexadecimal digits. */
  hash: (text: string) => Promise<string>;
  onLock: () => void;
  onUnlock: () => void;
}

export type PinVerdict = { ok: boolean; cooldownUntil: number } | { ok: false; stale: true };

const STALE: PinVerdict = { ok: false, stale: true };

/**
 * Keeps the administrator's PIN and whether the panel is unlocked. A lock beats everything under way:
 * what began before it unlocks nothing.
 */
export function createPinController(ports: PinPorts) {
  const { read, write, keep, randomSalt, hash, onLock, onUnlock } = ports;
  const queue = createQueue();
  const locks = createGeneration();
  let isUnlocked = false;
  /** Work of the administrator under way, during which the panel does not lock itself. */
  let submissions = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function lock(): void {
    locks.next();
    isUnlocked = false;
    clearTimeout(timer);
    onLock();
  }

  function activity(): void {
    clearTimeout(timer);
    if (isUnlocked && submissions === 0) timer = setTimeout(lock, AUTO_LOCK);
  }

  function unlock(): void {
    isUnlocked = true;
    onUnlock();
    activity();
  }

  /** One after the other: none reads a record that another is about to replace. */
  function inTurn<T>(operation: (isCurrent: () => boolean) => Promise<T>): Promise<T> {
    const asked = locks.current();
    return queue.run(() => operation(() => locks.isCurrent(asked)));
  }

  async function seal(pin: string): Promise<PanelPinRecord> {
    const salt = await randomSalt();
    const digest = await hash(`${salt}:${pin}`);
    return { version: 1, salt, digest, failures: 0, cooldownUntil: 0 };
  }

  return {
    lock,
    dispose: lock,
    activity,
    isUnlocked: () => isUnlocked,
    /** Work of the administrator is under way. */
    isBusy: () => submissions > 0,

    /** True when the PIN is stored, also if a lock came at that very moment. */
    create: (pin: string, confirmation: string, replace = false): Promise<boolean> =>
      inTurn(async (isCurrent) => {
        if (!isCurrent()) return false;
        const wanted = normalizePIN(pin);
        if (!validPIN(wanted) || wanted !== normalizePIN(confirmation)) {
          throw new Error('INVALID_PIN');
        }
        const held = (await read()) ?? null;
        if (!isCurrent()) return false;
        if (held !== null && !validPINRecord(held)) throw new Error('PIN_STORAGE');
        if (held !== null && !replace) throw new Error('PIN_EXISTS');
        if (replace && !isUnlocked) throw new Error('PANEL_POLICY_DENIED');
        const record = await seal(wanted);
        if (!isCurrent()) throw new Error('STALE_PIN');
        await write(record);
        if (isCurrent()) unlock();
        return true;
      }),

    /** The stored record. A new panel gets the PIN that its build came with. */
    ensureDefault: (): Promise<PanelPinRecord> =>
      inTurn(async (isCurrent) => {
        const assertCurrent = () => {
          if (!isCurrent()) throw new Error('STALE_PIN');
        };
        const held = (await read()) ?? null;
        assertCurrent();
        if (held !== null) {
          if (validPINRecord(held)) return held;
          throw new Error('PIN_STORAGE');
        }
        const record = { ...(await seal(DEFAULT_PANEL_PIN)), preset: true };
        assertCurrent();
        await keep(record);
        assertCurrent();
        return record;
      }),

    verify: (pin: string): Promise<PinVerdict> =>
      inTurn(async (isCurrent) => {
        if (!isCurrent()) return STALE;
        const record = await read();
        if (!isCurrent()) return STALE;
        if (!validPINRecord(record)) throw new Error('PIN_STORAGE');
        const now = Date.now();
        if (record.cooldownUntil > now) {
          const cooldownUntil = Math.min(record.cooldownUntil, now + COOLDOWN);
          // The clock was wrong when it began: the waiting time would last for years.
          if (cooldownUntil < record.cooldownUntil) await keep({ ...record, cooldownUntil });
          return { ok: false, cooldownUntil };
        }
        const digest = await hash(`${record.salt}:${normalizePIN(pin)}`);
        if (!isCurrent()) return STALE;
        const ok = validPIN(pin) && isSameText(digest, record.digest);
        const counted = record.cooldownUntil > 0 ? 1 : record.failures + 1;
        const isLimit = !ok && counted >= MOST_FAILURES;
        const cooldownUntil = isLimit ? Date.now() + COOLDOWN : 0;
        await keep({ ...record, failures: ok || isLimit ? 0 : counted, cooldownUntil });
        if (!isCurrent()) return STALE;
        if (ok) unlock();
        return { ok, cooldownUntil };
      }),

    /** Runs work of the administrator. Refused while locked. */
    async submit<T>(work: () => T | Promise<T>): Promise<T> {
      if (!isUnlocked) throw new Error('PANEL_POLICY_DENIED');
      submissions += 1;
      activity();
      try {
        return await work();
      } finally {
        submissions -= 1;
        activity();
      }
    },
  };
}

/** Takes as long wherever the texts differ, so that time tells nothing of the right one. */
function isSameText(one: string, other: string): boolean {
  let difference = one.length ^ other.length;
  for (let at = 0; at < Math.max(one.length, other.length); at += 1) {
    difference |= (one.charCodeAt(at) || 0) ^ (other.charCodeAt(at) || 0);
  }
  return difference === 0;
}
