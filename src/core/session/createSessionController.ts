import { createQueue } from '../shapes/queue';
import { createStore, type ReadableStore } from '../shapes/store';

export type SessionStatus =
  'idle' | 'restoring' | 'validating' | 'authenticating' | 'authenticated' | 'unauthenticated';

/** Why the user is signed out, or why a sign-in failed. */
export type SessionNotice = 'expired' | 'storageFailed' | 'invalidLogin' | 'cleanupFailed';

export interface SessionSnapshot {
  /** Rises with every restore, sign-in and sign-out; work of an older one is dropped. */
  readonly generation: number;
  readonly status: SessionStatus;
  /** Set while validating and authenticated. */
  readonly token: string | null;
  readonly notice: SessionNotice | null;
}

/**
 * The mark "revoked" guards the stored token: it stands from before a token is written until the
 * sign-in is complete, and again from sign-out on. A token found beside it is never used.
 */
export interface SessionStorage {
  readToken: () => Promise<unknown>;
  writeToken: (token: string) => Promise<unknown>;
  removeToken: () => Promise<unknown>;
  isRevoked: () => Promise<unknown>;
  markRevoked: () => Promise<unknown>;
  clearRevoked: () => Promise<unknown>;
  clearFamily: () => Promise<unknown>;
}

/** A newer operation took over; nothing was changed and nothing is to be shown. */
export interface Overtaken {
  ok: false;
  cancelled: true;
}

export type SessionResult = { ok: true } | { ok: false; cancelled?: true };
export type RestoreResult = { ok: true; token: string | null; generation: number } | Overtaken;

export interface SessionController extends ReadableStore<SessionSnapshot> {
  getToken: () => string | null;
  isCurrent: (generation: number) => boolean;
  /** Rejects when the storage cannot be read. */
  restore: () => Promise<RestoreResult>;
  /** `generation` is the one under which the service gave the token. */
  signIn: (token: unknown, generation: number | undefined) => Promise<SessionResult>;
  signOut: (notice?: SessionNotice | null, generation?: number) => Promise<SessionResult>;
  expire: (generation: number) => Promise<SessionResult>;
  /** Completes a restore after the service accepted the token. */
  confirmRestore: (generation: number) => boolean;
  retryCleanup: () => Promise<SessionResult>;
}

const OVERTAKEN: Overtaken = { ok: false, cancelled: true };

const succeeds = async (step: () => Promise<unknown>): Promise<boolean> => {
  try {
    await step();
    return true;
  } catch {
    return false;
  }
};

const isToken = (value: unknown): value is string => typeof value === 'string' && !!value.trim();

export function createSessionController(storage: SessionStorage): SessionController {
  const store = createStore<SessionSnapshot>(
    Object.freeze({ generation: 0, status: 'idle', token: null, notice: null }),
  );
  const queue = createQueue();
  /** Every token that this app has read or written. In a browser, other tabs store theirs as well. */
  const ours = new Set<string>();

  const change = (fields: Partial<SessionSnapshot>) =>
    store.publish(Object.freeze({ ...store.getSnapshot(), ...fields }));
  const isCurrent = (generation: number | undefined) =>
    generation === store.getSnapshot().generation;

  /** Everyone who holds the old generation stops before this returns, and before any storage work. */
  function begin(status: SessionStatus, notice: SessionNotice | null = null): number {
    const generation = store.getSnapshot().generation + 1;
    change({ generation, status, token: null, notice });
    return generation;
  }

  async function isOfAnotherTab(): Promise<boolean> {
    if (ours.size === 0) return false;
    const stored = await storage.readToken().catch(() => null);
    return isToken(stored) && !ours.has(stored);
  }

  async function clearPersisted(): Promise<boolean> {
    // Before anything is read: the secure store may never answer, and the next start would use the token.
    const marking = succeeds(storage.markRevoked);
    if (await isOfAnotherTab()) {
      await marking;
      return succeeds(storage.clearRevoked);
    }
    const steps = [marking, succeeds(storage.removeToken), succeeds(storage.clearFamily)];
    return (await Promise.all(steps)).every(Boolean);
  }

  async function readPersisted(generation: number): Promise<RestoreResult> {
    if (!isCurrent(generation)) return OVERTAKEN;
    const stored = (await storage.isRevoked()) ? null : await storage.readToken();
    if (!isCurrent(generation)) return OVERTAKEN;
    const token = isToken(stored) ? stored : null;
    if (token) ours.add(token);
    change({ status: token ? 'validating' : 'unauthenticated', token });
    return { ok: true, token, generation };
  }

  /** False when a newer operation took over on the way. */
  async function persist(token: string, generation: number): Promise<boolean> {
    ours.add(token);
    const steps = [
      storage.markRevoked,
      () => storage.writeToken(token),
      storage.clearFamily,
      storage.clearRevoked,
    ];
    for (const step of steps) {
      if (!isCurrent(generation)) return false;
      await step();
    }
    return isCurrent(generation);
  }

  async function completeSignIn(token: string, generation: number): Promise<SessionResult> {
    try {
      if (!(await persist(token, generation))) return OVERTAKEN;
    } catch {
      await clearPersisted();
      if (!isCurrent(generation)) return OVERTAKEN;
      change({ status: 'unauthenticated', token: null, notice: 'storageFailed' });
      return { ok: false };
    }
    change({ status: 'authenticated', token, notice: null });
    return { ok: true };
  }

  async function completeSignOut(generation: number): Promise<SessionResult> {
    const cleared = await clearPersisted();
    if (!isCurrent(generation)) return OVERTAKEN;
    if (!cleared) change({ notice: 'cleanupFailed' });
    return { ok: cleared };
  }

  async function signOut(
    notice: SessionNotice | null = null,
    generation = store.getSnapshot().generation,
  ): Promise<SessionResult> {
    if (!isCurrent(generation)) return OVERTAKEN;
    const signedOut = store.getSnapshot().status === 'unauthenticated';
    if (notice === 'expired' && signedOut) return OVERTAKEN;
    const begun = begin('unauthenticated', notice);
    return queue.run(() => completeSignOut(begun));
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    getToken: () => store.getSnapshot().token,
    isCurrent,
    async restore() {
      const generation = begin('restoring');
      return queue.run(() => readPersisted(generation));
    },
    async signIn(token, generation) {
      if (!isCurrent(generation)) return OVERTAKEN;
      if (!isToken(token)) {
        change({ notice: 'invalidLogin' });
        return { ok: false };
      }
      const begun = begin('authenticating');
      return queue.run(() => completeSignIn(token, begun));
    },
    signOut,
    expire: (generation) => signOut('expired', generation),
    confirmRestore(generation) {
      if (!isCurrent(generation) || store.getSnapshot().status !== 'validating') return false;
      change({ status: 'authenticated', notice: null });
      return true;
    },
    retryCleanup: () => signOut(),
  };
}
