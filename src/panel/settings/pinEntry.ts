import type { PanelPolicyOperations } from '../../core/panel/panelContexts';
import type { createPanelRuntime } from '../../core/panel/panelRuntime';
import type { PanelOwner, PanelRuntimeSnapshot } from '../../core/panel/types';
import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { panelText } from '../../i18n/panelText';
import { codeDigits } from '../../ui/form/inputs/digitInput';

export const PIN_LENGTH = 6;
/** No wait is longer, whatever the clock says. */
const MOST_SECONDS = 60;

export interface PinEntryState {
  /** ASCII digits. Both are emptied after every attempt. */
  pin: string;
  confirmation: string;
  message: string | null;
  isChecking: boolean;
  isComplete: boolean;
  /** Seconds until another attempt may be made. */
  secondsLeft: number;
}

interface Needs {
  runtime: ReturnType<typeof createPanelRuntime>;
  panel: Pick<PanelPolicyOperations, 'verifyPIN' | 'changePIN' | 'lock'>;
  /** Sets a new PIN in place of asking for the present one. */
  change: boolean;
  /** Heard also when the form is gone: a changed PIN locks the panel, which takes the form away. */
  onSuccess: () => void;
}

export interface PinEntry extends ReadableStore<PinEntryState> {
  /** Returns what ends it: an attempt that is still under way then unlocks nothing. */
  start: () => () => void;
  type: (field: 'pin' | 'confirmation', text: string) => void;
  submit: () => Promise<void>;
}

const isAwake = ({ foreground, sleeping }: PanelRuntimeSnapshot) => foreground && !sleeping;
const isInvalid = (error: unknown) => error instanceof Error && error.message === 'INVALID_PIN';

export function createPinEntry({ runtime, panel, change, onSuccess }: Needs): PinEntry {
  const store = createStore<PinEntryState>({
    pin: '',
    confirmation: '',
    message: null,
    isChecking: false,
    isComplete: false,
    secondsLeft: 0,
  });
  const visits = createGeneration();
  let attempt: PanelOwner | null = null;
  let timer: ReturnType<typeof setInterval> | undefined;

  function show(fields: Partial<PinEntryState>) {
    const next = { ...store.getSnapshot(), ...fields };
    const needed = change ? [next.pin, next.confirmation] : [next.pin];
    const isComplete = needed.every((digits) => digits.length === PIN_LENGTH);
    store.publish({ ...next, isComplete });
  }
  const forget = () => {
    const { pin, confirmation } = store.getSnapshot();
    if (pin || confirmation) show({ pin: '', confirmation: '' });
  };

  /** Counts by itself: the clock of a wall panel may be set meanwhile. */
  function wait(until: number) {
    clearInterval(timer);
    const seconds = Math.ceil((until - Date.now()) / 1000);
    show({ message: panelText('cooldown'), secondsLeft: Math.min(MOST_SECONDS, seconds) });
    timer = setInterval(() => {
      const secondsLeft = store.getSnapshot().secondsLeft - 1;
      if (secondsLeft <= 0) clearInterval(timer);
      show(secondsLeft <= 0 ? { secondsLeft: 0, message: null } : { secondsLeft });
    }, 1000);
  }

  /** A lock keeps an attempt that nobody waits for any more from unlocking the panel. */
  function abandon() {
    const { adminUnlocked, adminGeneration } = runtime.getSnapshot();
    const isOurs = attempt && runtime.owns(attempt) && attempt.adminGeneration === adminGeneration;
    attempt = null;
    if (isOurs && adminUnlocked === change) panel.lock();
  }

  function reset() {
    visits.next();
    abandon();
    show({ pin: '', confirmation: '', message: null, isChecking: false });
  }

  /** What the attempt did to the panel, and nothing else, tells that it succeeded. */
  function hasSucceeded(owner: PanelOwner): boolean {
    const { adminUnlocked, adminGeneration } = runtime.getSnapshot();
    const expected = (owner.adminGeneration ?? 0) + (change ? 1 : 0);
    return runtime.owns(owner) && adminUnlocked !== change && adminGeneration === expected;
  }

  async function check(): Promise<{ ok: boolean; cooldownUntil?: number | null }> {
    const { pin, confirmation } = store.getSnapshot();
    return change ? { ok: await panel.changePIN(pin, confirmation) } : panel.verifyPIN(pin);
  }

  async function submit() {
    const { isChecking, isComplete, secondsLeft } = store.getSnapshot();
    if (isChecking || secondsLeft > 0 || !isComplete || !isAwake(runtime.getSnapshot())) return;
    const owner = runtime.captureAdmin();
    if (change && !runtime.owns(owner, true)) return;
    const visit = visits.current();
    const isLive = () =>
      visits.isCurrent(visit) &&
      runtime.owns(owner) &&
      isAwake(runtime.getSnapshot()) &&
      runtime.getSnapshot().adminGeneration === owner.adminGeneration;
    const refusal = panelText(change ? 'pinError' : 'wrongPin');
    attempt = owner;
    show({ isChecking: true, message: null });
    try {
      const { ok, cooldownUntil } = await check();
      if (ok && hasSucceeded(owner)) onSuccess();
      else if (!isLive()) return;
      else if (cooldownUntil && cooldownUntil > Date.now()) wait(cooldownUntil);
      else if (!ok) show({ message: refusal });
    } catch (error) {
      if (isLive()) show({ message: isInvalid(error) ? refusal : panelText('storageError') });
    } finally {
      if (attempt === owner) attempt = null;
      if (visits.isCurrent(visit)) show({ pin: '', confirmation: '', isChecking: false });
    }
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    submit,
    type: (field, text) => show({ [field]: codeDigits(text, PIN_LENGTH), message: null }),
    start() {
      let known = runtime.getSnapshot();
      const unsubscribe = runtime.subscribe((state) => {
        const isOther =
          state.sessionGeneration !== known.sessionGeneration ||
          state.policyGeneration !== known.policyGeneration;
        const isLocked = state.adminGeneration !== known.adminGeneration;
        known = state;
        if (isOther) reset();
        else if (isLocked || !isAwake(state)) forget();
      });
      return () => {
        unsubscribe();
        clearInterval(timer);
        reset();
      };
    },
  };
}
