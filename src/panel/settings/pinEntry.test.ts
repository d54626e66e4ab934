import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createLiveHome } from '../../core/family/liveHome';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import { panelText } from '../../i18n/panelText';
import { createPinEntry } from './pinEntry';

type Check = { ok: boolean; cooldownUntil?: number; stale?: boolean };

/** The panel's own answer to an attempt arrives when the test gives it. */
function openForm(change: boolean) {
  const runtime = createPanelRuntime(createLiveHome());
  runtime.publish({ enabled: true, status: 'ready', adminUnlocked: change });
  const onSuccess = vi.fn();
  const asked: string[][] = [];
  let answer = { resolve: (_: Check) => {}, reject: (_: Error) => {} };
  const ask = (...typed: string[]) => {
    asked.push(typed);
    return new Promise<Check>((resolve, reject) => (answer = { resolve, reject }));
  };
  const panel = {
    verifyPIN: ask,
    changePIN: (pin: string, again: string) => ask(pin, again).then(({ ok }) => ok),
    lock: vi.fn(() => runtime.lock()),
  };
  const entry = createPinEntry({ runtime, panel, change, onSuccess });
  const close = entry.start();

  async function attempt(result: Check | Error, meanwhile = () => {}) {
    entry.type('pin', '۱۲۳ ۴۵۶');
    entry.type('confirmation', '123456');
    const attempted = entry.submit();
    meanwhile();
    if (result instanceof Error) answer.reject(result);
    else answer.resolve(result);
    await attempted;
  }
  return { runtime, panel, entry, close, asked, onSuccess, attempt };
}

const shown = (form: ReturnType<typeof openForm>) => {
  const { pin, confirmation, message, secondsLeft } = form.entry.getSnapshot();
  expect([pin, confirmation]).toEqual(['', '']);
  return { message, secondsLeft };
};
const nothing = { message: null, secondsLeft: 0 };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('asking for the PIN', () => {
  it('takes six digits of either keyboard, and keeps none of them', async () => {
    const form = openForm(false);
    form.entry.type('pin', '۱۲۳۴۵');
    await form.entry.submit();
    expect(form.asked).toEqual([]);
    await form.attempt({ ok: true }, () => form.runtime.publish({ adminUnlocked: true }));
    expect(form.asked).toEqual([['123456']]);
    expect(form.onSuccess).toHaveBeenCalledTimes(1);
    expect(shown(form)).toEqual(nothing);
  });

  it('says that it is wrong, and after too many attempts how long to wait', async () => {
    const form = openForm(false);
    await form.attempt({ ok: false });
    expect(shown(form)).toEqual({ message: panelText('wrongPin'), secondsLeft: 0 });
    await form.attempt({ ok: false, cooldownUntil: Date.now() + 60_000 });
    expect(shown(form)).toEqual({ message: panelText('cooldown'), secondsLeft: 60 });

    // The clock of the tablet is set back by an hour; the wait ends all the same.
    vi.setSystemTime(Date.now() - 3_600_000);
    vi.advanceTimersByTime(59_000);
    expect(shown(form).secondsLeft).toBe(1);
    vi.advanceTimersByTime(1000);
    expect(shown(form)).toEqual(nothing);
    await form.attempt({ ok: false });
    expect(form.asked).toHaveLength(3);
  });

  it.each<[string, (form: ReturnType<typeof openForm>) => void]>([
    ['leaves', (form) => form.close()],
    ['signs in anew', ({ runtime }) => runtime.publish({ sessionGeneration: 1 })],
  ])('unlocks nothing when somebody %s meanwhile', async (what, interrupt) => {
    const form = openForm(false);
    await form.attempt({ ok: false, stale: true }, () => interrupt(form));
    // Another session has locked the panel by itself.
    expect(form.panel.lock).toHaveBeenCalledTimes(what === 'leaves' ? 1 : 0);
    expect(form.onSuccess).not.toHaveBeenCalled();
    expect(shown(form)).toEqual(nothing);
  });

  it('forgets what was typed when the panel falls asleep', () => {
    const form = openForm(false);
    form.entry.type('pin', '1234');
    form.runtime.publish({ sleeping: true });
    expect(shown(form)).toEqual(nothing);
  });
});

describe('changing the PIN', () => {
  it('succeeds by locking the panel, also when that has taken the form away', async () => {
    const form = openForm(true);
    await form.attempt({ ok: true }, () => {
      form.runtime.lock();
      form.close();
    });
    expect(form.asked).toEqual([['123456', '123456']]);
    expect(form.onSuccess).toHaveBeenCalledTimes(1);
    expect(form.panel.lock).not.toHaveBeenCalled();
  });

  it('reports no success when something else locked the panel as well', async () => {
    const form = openForm(true);
    await form.attempt({ ok: true }, () => {
      form.runtime.lock();
      form.runtime.lock();
    });
    expect(form.onSuccess).not.toHaveBeenCalled();
  });

  it('is given up with the form, which locks the panel', async () => {
    const form = openForm(true);
    await form.attempt({ ok: false }, form.close);
    expect(form.panel.lock).toHaveBeenCalledTimes(1);
    expect(form.onSuccess).not.toHaveBeenCalled();
  });

  it.each([
    ['INVALID_PIN', 'pinError'],
    ['PIN_STORAGE', 'storageError'],
  ] as const)('tells of %s', async (code, text) => {
    const form = openForm(true);
    await form.attempt(new Error(code));
    expect(shown(form)).toEqual({ message: panelText(text), secondsLeft: 0 });
  });
});
