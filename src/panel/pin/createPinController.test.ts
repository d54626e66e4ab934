import { createHash } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createPinController } from './createPinController';
import { normalizePIN } from './pinRecord';

vi.mock('../../platform/buildSettings');

const PRESET = '246810';
const PRIVATE = '135791';
const NOON = Date.UTC(2027, 0, 1, 12);

function openPanel(stored: unknown = null) {
  const state = { stored, unlocked: false, locks: 0, writes: 0 };
  /** Runs while the digest is made, as a lock may. */
  let meanwhile = () => {};
  const write = async (record: unknown) => {
    state.writes += 1;
    state.stored = record;
  };
  const pin = createPinController({
    read: async () => state.stored,
    write,
    keep: write,
    randomSalt: async () => 'ab'.repeat(32),
    hash: async (text) => {
      meanwhile();
      return createHash('sha256').update(text).digest('hex');
    },
    onLock: () => {
      state.unlocked = false;
      state.locks += 1;
    },
    onUnlock: () => (state.unlocked = true),
  });
  const during = (event: () => void) => (meanwhile = event);
  return { pin, state, during };
}

async function openPresetPanel() {
  const panel = openPanel();
  await panel.pin.ensureDefault();
  return panel;
}

beforeEach(() => void vi.useFakeTimers({ now: NOON }));
afterEach(() => void vi.useRealTimers());

it('starts with the PIN of its build, stored as a digest and only once', async () => {
  const { pin, state } = await openPresetPanel();
  expect(state.stored).toMatchObject({ failures: 0, cooldownUntil: 0, preset: true });
  expect(JSON.stringify(state.stored)).not.toContain(PRESET);
  expect(state.unlocked).toBe(false);
  await pin.ensureDefault();
  expect(state.writes).toBe(1);
});

it('unlocks with the digits of any keyboard', async () => {
  const { pin, state } = await openPresetPanel();
  for (const typed of [PRESET, '۲۴۶۸۱۰', '٢٤٦٨١٠']) {
    expect(normalizePIN(typed)).toBe(PRESET);
    expect(await pin.verify(typed)).toEqual({ ok: true, cooldownUntil: 0 });
    expect(state.unlocked).toBe(true);
    pin.lock();
  }
});

describe('wrong PINs', () => {
  it('bring a minute of waiting after five, in which the right one does not help', async () => {
    const { pin, state } = await openPresetPanel();
    for (const failures of [1, 2, 3, 4]) {
      expect(await pin.verify('24681')).toEqual({ ok: false, cooldownUntil: 0 });
      expect(state.stored).toMatchObject({ failures });
    }
    const end = NOON + 60_000;
    expect(await pin.verify('000000')).toEqual({ ok: false, cooldownUntil: end });
    const { writes } = state;
    vi.setSystemTime(end - 1);
    expect(await pin.verify(PRESET)).toEqual({ ok: false, cooldownUntil: end });
    expect(state.writes).toBe(writes);
    vi.setSystemTime(end);
    expect(await pin.verify('000000')).toEqual({ ok: false, cooldownUntil: 0 });
    expect(state.stored).toMatchObject({ failures: 1, cooldownUntil: 0, preset: true });
    expect(await pin.verify(PRESET)).toMatchObject({ ok: true });
  });

  it('never cost more than a minute, however wrong the clock was', async () => {
    const { pin } = await openPresetPanel();
    vi.setSystemTime(Date.UTC(2031, 5, 1));
    for (let count = 0; count < 5; count += 1) await pin.verify('000000');
    vi.setSystemTime(NOON);
    expect(await pin.verify(PRESET)).toEqual({ ok: false, cooldownUntil: NOON + 60_000 });
    vi.setSystemTime(NOON + 60_000);
    expect(await pin.verify(PRESET)).toMatchObject({ ok: true });
  });
});

describe('a change of the PIN', () => {
  it('replaces it and ends the preset', async () => {
    const { pin, state } = await openPresetPanel();
    await expect(pin.create(PRIVATE, PRIVATE, true)).rejects.toThrow('PANEL_POLICY_DENIED');
    await pin.verify(PRESET);
    await expect(pin.create(PRIVATE, PRESET, true)).rejects.toThrow('INVALID_PIN');
    await expect(pin.create('13579', '13579', true)).rejects.toThrow('INVALID_PIN');
    await expect(pin.create(PRIVATE, PRIVATE)).rejects.toThrow('PIN_EXISTS');
    expect(await pin.create('۱۳۵۷۹۱', PRIVATE, true)).toBe(true);
    expect(state.stored).not.toHaveProperty('preset');
    pin.lock();
    expect(await pin.verify(PRESET)).toMatchObject({ ok: false });
    expect(await pin.verify(PRIVATE)).toMatchObject({ ok: true });
  });

  it('is not made when a lock comes first', async () => {
    const { pin, state, during } = await openPresetPanel();
    await pin.verify(PRESET);
    const { stored } = state;
    during(pin.lock);
    await expect(pin.create(PRIVATE, PRIVATE, true)).rejects.toThrow('STALE_PIN');
    expect(state).toMatchObject({ stored, unlocked: false });
  });
});

it('stays locked when a lock comes while a PIN is checked', async () => {
  const { pin, state, during } = await openPresetPanel();
  const { writes } = state;
  during(pin.lock);
  expect(await pin.verify(PRESET)).toEqual({ ok: false, stale: true });
  expect(state).toMatchObject({ unlocked: false, writes });
  const late = pin.verify(PRESET);
  pin.lock();
  expect(await late).toEqual({ ok: false, stale: true });
});

it('locks itself after two idle minutes, but not under running work', async () => {
  const { pin, state } = await openPresetPanel();
  await expect(pin.submit(() => 1)).rejects.toThrow('PANEL_POLICY_DENIED');
  await pin.verify(PRESET);
  vi.advanceTimersByTime(119_999);
  pin.activity();
  vi.advanceTimersByTime(119_999);
  expect(state.unlocked).toBe(true);
  let finish = () => {};
  const work = pin.submit(() => new Promise<void>((resolve) => (finish = resolve)));
  vi.advanceTimersByTime(600_000);
  expect(state.unlocked).toBe(true);
  finish();
  await work;
  vi.advanceTimersByTime(119_999);
  expect(state.unlocked).toBe(true);
  vi.advanceTimersByTime(1);
  expect(state.unlocked).toBe(false);
});

it.each([
  { failures: 5 },
  { version: '1' },
  { salt: 'short' },
  { cooldownUntil: -1 },
  { digest: null },
])('trusts no broken record: %o', async (fault) => {
  const { state } = await openPresetPanel();
  const { pin } = openPanel({ ...Object(state.stored), ...fault });
  await expect(pin.verify(PRESET)).rejects.toThrow('PIN_STORAGE');
  await expect(pin.ensureDefault()).rejects.toThrow('PIN_STORAGE');
});
