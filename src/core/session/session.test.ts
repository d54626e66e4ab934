/*
 * Checks the session controller and the app id store against storage held in memory. createPhone
 * supplies a fake storage whose steps are logged and can be broken or interrupted by name; the
 * tests compare results, snapshots, the order of storage calls and what is left behind. A fresh
 * controller starts at generation 0, and an accepted restore, sign-in or sign-out raises it by
 * one, hence the small literal numbers passed in. The app id test at the end stands apart and uses
 * a plain map.
 */
import { describe, expect, it, vi } from 'vitest';
import { createAppIdStore } from './appIdStore';
import { createSessionController, type SessionSnapshot } from './createSessionController';

// Vitest lifts these calls above the imports. That matters because appIdStore imports randomId and
// builds its shared store as soon as it loads.
vi.mock('../../platform/dataStore');
vi.mock('../../platform/randomId');
vi.mock('../../platform/secureStore');

/**
 * A phone's storage: what lies in it survives a new controller, single calls can fail, and
 * something else can happen during one.
 */
function createPhone(stored: { token?: string; revoked?: boolean } = {}) {
  const kept = { ...stored };
  const calls: string[] = [];
  let broken: string | null = null;
  let interruption: [name: string, act: () => unknown] | null = null;
  // The order inside a step counts: the call is logged first, so one that hangs or fails still
  // shows in calls; then comes the interruption, then the failure, and the work last. A broken
  // step therefore changes nothing in kept, and one step can be both interrupted and broken.
  const step = <T>(name: string, work: (value: string) => T) =>
    async function (value = '') {
      calls.push(name);
      await Promise.resolve();
      if (interruption?.[0] === name) {
        const [, act] = interruption;
        // Cleared before act runs, so an interruption fires once and a later call of the same step
        // goes through, whereas broken stays set until breakAt(null).
        interruption = null;
        await act();
      }
      if (name === broken) throw new Error(name);
      return work(value);
    };
  const start = () =>
    createSessionController({
      readToken: step('readToken', () => kept.token ?? null),
      writeToken: step('writeToken', (token) => (kept.token = token)),
      removeToken: step('removeToken', () => delete kept.token),
      isRevoked: step('isRevoked', () => kept.revoked ?? null),
      markRevoked: step('markRevoked', () => (kept.revoked = true)),
      clearRevoked: step('clearRevoked', () => delete kept.revoked),
      clearFamily: step('clearFamily', () => true),
    });
  return {
    kept,
    calls,
    start,
    breakAt: (name: string | null) => (broken = name),
    during: (name: string, act: () => unknown) => (interruption = [name, act]),
  };
}

/**
 * Leaves the controller at generation 1 with the token 'first' stored. The log is emptied so that
 * a test sees just the calls that follow.
 */
async function signedIn() {
  const phone = createPhone();
  const session = phone.start();
  await session.signIn('first', 0);
  phone.calls.length = 0;
  return { phone, session };
}

const state = ({ status, token, notice }: SessionSnapshot) => [status, token, notice];

describe('sign-in', () => {
  it('guards the token from before it is written until all is stored', async () => {
    const phone = createPhone();
    const session = phone.start();
    const seen: unknown[] = [];
    session.subscribe((snapshot) => seen.push(state(snapshot)));
    expect(await session.signIn('token', 0)).toEqual({ ok: true });
    expect(phone.calls).toEqual(['markRevoked', 'writeToken', 'clearFamily', 'clearRevoked']);
    expect(seen).toEqual([
      ['authenticating', null, null],
      ['authenticated', 'token', null],
    ]);
  });

  it('refuses a token of an overtaken session, and an empty one with a notice', async () => {
    const { session } = await signedIn();
    const before = session.getSnapshot();
    // Generation 0 is out of date here, since the sign-in of the helper raised it to 1. The
    // refusal publishes nothing, so even the snapshot object stays the same.
    expect(await session.signIn('late', 0)).toEqual({ ok: false, cancelled: true });
    expect(session.getSnapshot()).toBe(before);
    expect(await session.signIn(' ', before.generation)).toEqual({ ok: false });
    expect(session.getSnapshot()).toEqual({ ...before, notice: 'invalidLogin' });
  });

  it.each(['markRevoked', 'writeToken', 'clearFamily', 'clearRevoked'])(
    'leaves nothing that a later start would restore when %s fails',
    async (name) => {
      const phone = createPhone();
      const session = phone.start();
      // The step stays broken during the cleanup that follows the failed sign-in. With markRevoked
      // broken no mark can be set, so safety rests on removing the token; the cleanup steps do not
      // wait for one another's success.
      phone.breakAt(name);
      expect(await session.signIn('token', 0)).toEqual({ ok: false });
      expect(state(session.getSnapshot())).toEqual(['unauthenticated', null, 'storageFailed']);
      expect(phone.kept.token).toBeUndefined();
      phone.breakAt(null);
      expect(await phone.start().restore()).toMatchObject({ ok: true, token: null });
    },
  );

  it('right after a sign-out survives the clearing of the old session', async () => {
    const { phone, session } = await signedIn();
    const signOut = session.signOut();
    // signOut raises the generation to 2 before it returns its promise, so this reads 2 and the
    // sign-in becomes 3. The queue still clears 'first' before 'second' is written, and the
    // sign-out then finds itself overtaken.
    const signIn = session.signIn('second', session.getSnapshot().generation);
    expect(await signOut).toEqual({ ok: false, cancelled: true });
    expect(await signIn).toEqual({ ok: true });
    expect(phone.kept).toEqual({ token: 'second' });
  });
});

describe('restore', () => {
  it('hands out the stored token and is complete once the service confirmed it', async () => {
    const session = createPhone({ token: 'kept' }).start();
    const restored = await session.restore();
    expect(restored).toEqual({ ok: true, token: 'kept', generation: 1 });
    expect(state(session.getSnapshot())).toEqual(['validating', 'kept', null]);
    expect(session.confirmRestore(0)).toBe(false);
    expect(session.confirmRestore(1)).toBe(true);
    // The generation still fits, but the status has left 'validating', so a second confirmation is
    // refused.
    expect(session.confirmRestore(1)).toBe(false);
    expect(state(session.getSnapshot())).toEqual(['authenticated', 'kept', null]);
  });

  it('never reads a revoked token', async () => {
    const phone = createPhone({ token: 'kept', revoked: true });
    expect(await phone.start().restore()).toMatchObject({ token: null });
    expect(phone.calls).toEqual(['isRevoked']);
  });

  it('fails with the storage and can be asked again', async () => {
    const phone = createPhone({ token: 'kept' });
    const session = phone.start();
    phone.breakAt('readToken');
    await expect(session.restore()).rejects.toThrow('readToken');
    // The failed restore leaves the queue usable, and the next one opens a generation of its own.
    phone.breakAt(null);
    expect(await session.restore()).toMatchObject({ token: 'kept' });
  });
});

describe('sign-out', () => {
  it('takes effect at once, whatever the storage does', async () => {
    const { phone, session } = await signedIn();
    phone.breakAt('removeToken');
    const done = session.signOut();
    expect(state(session.getSnapshot())).toEqual(['unauthenticated', null, null]);
    // The snapshot has changed already while no storage step has begun: the new state must not
    // wait for the storage.
    expect(phone.calls).toEqual([]);
    expect(await done).toEqual({ ok: false });
    expect(session.getSnapshot().notice).toBe('cleanupFailed');

    const { generation } = session.getSnapshot();
    // Already signed out, so a late expiry is turned away even with the current generation;
    // otherwise it would replace the 'cleanupFailed' notice.
    expect(await session.expire(generation)).toEqual({ ok: false, cancelled: true });
    expect(session.getSnapshot().notice).toBe('cleanupFailed');

    phone.breakAt(null);
    expect(await session.retryCleanup()).toEqual({ ok: true });
    expect(session.getSnapshot()).toMatchObject({ generation: generation + 1, notice: null });
    expect(phone.kept).toEqual({ revoked: true });
  });

  it('holds at the next start, though the secure store never answered', async () => {
    const { phone, session } = await signedIn();
    // This promise never settles, so the sign-out hangs for good. The mark was requested before
    // this read, and the new controller below has its own queue and stops at the mark.
    phone.during('readToken', () => new Promise(() => {}));
    void session.signOut();
    await vi.waitFor(() => expect(phone.calls).toContain('readToken'));
    expect(await phone.start().restore()).toMatchObject({ ok: true, token: null });
  });

  it('leaves alone what another tab of the browser has stored since', async () => {
    const { phone, session } = await signedIn();
    const other = phone.start();
    await other.signIn('of the other tab', 0);
    // This controller knows just 'first', so the differing stored token counts as foreign: the
    // expiry takes its own mark back and removes nothing. The other controller wrote that token
    // itself and may clear it afterwards.
    await session.expire(session.getSnapshot().generation);
    expect(state(session.getSnapshot())).toEqual(['unauthenticated', null, 'expired']);
    expect(phone.kept).toEqual({ token: 'of the other tab' });
    await other.signOut();
    expect(phone.kept).toEqual({ revoked: true });
  });

  it('by an expired token spares a newer session', async () => {
    const { session } = await signedIn();
    const { generation } = session.getSnapshot();
    await session.signIn('second', generation);
    // The second sign-in moved the generation from 1 to 2, so an expiry reported for 1 is
    // overtaken, while the one for 2 below takes effect.
    expect(await session.expire(generation)).toEqual({ ok: false, cancelled: true });
    expect(session.getToken()).toBe('second');
    await session.expire(generation + 1);
    expect(state(session.getSnapshot())).toEqual(['unauthenticated', null, 'expired']);
  });
});

describe('a sign-out in the middle', () => {
  const cancelled = { ok: false, cancelled: true };

  /** Signs out during one step of the storage and waits for both. */
  async function interrupt(
    phone: ReturnType<typeof createPhone>,
    name: string,
    begin: (session: ReturnType<typeof phone.start>) => Promise<unknown>,
  ) {
    const session = phone.start();
    let signOut: Promise<unknown> | undefined;
    // The braces keep the sign-out's promise from being returned. If the step waited for it, both
    // would hang: the sign-out's cleanup is queued behind the very operation this step belongs to.
    phone.during(name, () => {
      signOut = session.signOut();
    });
    expect(await begin(session)).toEqual(cancelled);
    expect(await signOut).toEqual({ ok: true });
    expect(state(session.getSnapshot())).toEqual(['unauthenticated', null, null]);
    expect(phone.kept).toEqual({ revoked: true });
  }

  it.each(['isRevoked', 'readToken'])('of a restore wins over %s', async (name) => {
    await interrupt(createPhone({ token: 'kept' }), name, (session) => session.restore());
  });

  it.each(['markRevoked', 'writeToken', 'clearFamily'])(
    'of a sign-in wins over %s, and the mark on the token stays',
    async (name) => {
      const phone = createPhone();
      await interrupt(phone, name, (session) => session.signIn('token', 0));
      // Lifting the mark is the last step of a sign-in, and the generation is checked before it,
      // so the overtaken sign-in stops short of it. A token still written by the interrupted step
      // is removed by the sign-out's cleanup.
      expect(phone.calls).not.toContain('clearRevoked');
    },
  );

  it('of a sign-in that fails leaves no word of the failure', async () => {
    const phone = createPhone();
    phone.breakAt('writeToken');
    // The sign-out starts first and then the write throws. The failed sign-in finds its generation
    // outdated after cleaning up, so it reports cancelled and publishes no 'storageFailed'.
    await interrupt(phone, 'writeToken', (session) => session.signIn('token', 0));
  });
});

it('creates one installation id, and a new one only when the first was never stored', async () => {
  const kept = new Map<string, unknown>();
  const set = vi.fn(async (key: string, value: unknown) => void kept.set(key, value));
  const secure = {
    set,
    get: async (key: string) => kept.get(key) ?? null,
    remove: async (key: string) => void kept.delete(key),
  };
  let made = 0;
  const store = createAppIdStore(secure, () => `id ${++made}`);
  set.mockRejectedValueOnce(new Error('locked'));
  const failed = store.ensureAppId();
  // Queued before the first call has failed. That call used up 'id 1' without storing it, so the
  // next creates 'id 2' and the one after gets the same from memory.
  const others = [store.getAppId(), store.createAppId()];
  await expect(failed).rejects.toThrow('locked');
  expect(await Promise.all(others)).toEqual(['id 2', 'id 2']);
  // A new store has nothing in memory, so getting 'id 2' rather than 'other' proves that the id
  // was read from storage.
  expect(await createAppIdStore(secure, () => 'other').getAppId()).toBe('id 2');
  await store.removeAppId();
  expect(await store.getAppId()).toBe('id 3');
});
