import { runtimeConfig } from '../../core/config/runtimeConfig';
import { liveHome } from '../../core/family/liveHome';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import type { PanelIdleController, PanelPolicyOperations } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import {
  homeAccessible,
  homeAllowed,
  migratePolicy,
  validPolicy,
  voiceEntitled,
} from '../../core/panel/policy';
import type { PanelPolicy, PanelRuntimeSnapshot } from '../../core/panel/types';
import { sessionStore } from '../../core/session/sessionStore';
import { createRetry } from '../../core/shapes/retry';
import type { ReadableStore, Unsubscribe } from '../../core/shapes/store';
import { randomHex, sha256 } from '../../platform/digest';
import { createPinController } from '../pin/createPinController';
import {
  chooseHome,
  type HomeReading,
  nameHome,
  readHome,
  readHomes,
  readSceneIDs,
} from './accountReading';
import { type Claim, createClaims, denied } from './claims';
import { createLossNotice } from './createLossNotice';
import { createRulesSaving, type NewRules } from './createRulesSaving';
import { createWall, type PanelFacts, type PanelPolicyState } from './createWall';
import { followSurroundings } from './followSurroundings';
import { createPanelStorage } from './panelStorage';

/** Milliseconds between two tries to read the home. */
const RETRY_WAITS = { first: 3_000, longest: 30_000 };
/** Milliseconds for which a home that was confirmed before stays closed while it is checked. */
const PATIENCE = 3_000;
/** Milliseconds between two readings of a home that nobody doubts. */
const READING_INTERVAL = 15 * 60_000;

type Operations = Omit<PanelPolicyOperations, keyof PanelFacts>;

export interface PanelPolicyController extends ReadableStore<PanelPolicyState> {
  operations: Operations;
  /** Returns the function that ends and locks it. */
  start: (idle: PanelIdleController | null) => Unsubscribe;
}

/**
 * Decides what a wall panel may show: it checks the administrator's policy against the account and
 * tells the panel's rules. The administrator is locked out whenever the panel is left.
 */
export function createPanelPolicy(): PanelPolicyController {
  const wall = createWall();
  const { change, isReady, lacksScenes, setChecking } = wall;
  const { claim, revoke } = createClaims();
  const kept = createPanelStorage();
  const rules = createRulesSaving(kept.policy);
  const losses = createLossNotice(kept.lostHome);
  const retry = createRetry(again, RETRY_WAITS);
  const { publish, getSnapshot: panel } = panelRuntime;

  let isStarted = false;
  /** A check has begun and has brought nothing yet, perhaps because something overtook it. */
  let isOwed = false;
  let idle: PanelIdleController | null = null;
  let begunSession: number | null = null;
  let wasReady = false;
  let seenLock = panel().adminGeneration;

  const pin = createPinController({
    ...kept.pin,
    randomSalt: () => randomHex(32),
    hash: sha256,
    onLock() {
      seenLock = panel().adminGeneration + 1;
      panelRuntime.lock();
    },
    onUnlock: () => publish({ adminUnlocked: true }),
  });

  const isSignedIn = () => sessionStore.getSnapshot().status === 'authenticated';

  /** False when nothing could be learned. Never rejects. A quiet check leaves the home usable meanwhile. */
  async function check({ isQuiet = false } = {}): Promise<boolean> {
    if (!isStarted || !isSignedIn()) return true;
    const mine = claim();
    isOwed = true;
    retry.stop();
    if (!isQuiet) setChecking(true);
    const patience = setTimeout(() => {
      if (mine.isCurrent() && isReady()) setChecking(false);
    }, PATIENCE);
    try {
      await examine(mine);
      return true;
    } catch {
      if (mine.isCurrent()) {
        settleFailure();
        return false;
      }
      // The panel was closed during the check, and nobody else looks for a home.
      if (mine.isLatest()) retry.later();
      return true;
    } finally {
      clearTimeout(patience);
    }
  }

  async function examine(mine: Claim): Promise<void> {
    const policy = await readPolicy(mine);
    publish({ config: policy, voiceEntitled: voiceEntitled(runtimeConfig.getSnapshot()) });
    const accessibleHomes = await readHomes(mine);
    publish({ accessibleHomes });
    await losses.note(mine, policy, accessibleHomes);
    const homeID = chooseHome(policy, accessibleHomes);
    // The right to the home may be given back: the panel still knows which one it was.
    if (homeID === null) return settle('unavailable');
    const config = { ...policy, ...nameHome(homeID, accessibleHomes) };
    if (homeID !== policy.homeID) {
      clearWall();
      mine.renew();
      publish({ config });
    }
    const reading = await readHome(mine, homeID);
    if (!reading) return settle('unavailable');
    // More is still read: a press waits until that is done.
    wall.show(reading, { isConfirmed: !panel().validating });
    const isWritten = homeID === policy.homeID && config.homeName === policy.homeName;
    if (!isWritten) await rules.keep(config, mine);
    const scenes = await readSceneIDs(mine, config, reading);
    change({ readySession: panel().sessionGeneration });
    publish(scenes);
    settle('ready');
  }

  async function readPolicy(mine: Claim): Promise<PanelPolicy> {
    await mine.hold(rules.settled());
    const [record, stored] = await mine.hold(
      Promise.all([pin.ensureDefault(), kept.policy.read()]),
    );
    const facts = { hasPIN: true, presetPIN: record.preset === true, storageReady: true };
    const policy = readableRules(stored);
    change({ ...facts, rulesUnreadable: !policy });
    if (!policy) throw new Error('PANEL_STORAGE');
    if (policy !== stored) await rules.keep(policy, mine);
    return policy;
  }

  /** The home on the wall gives way to another one. */
  function clearWall(): void {
    pin.lock();
    wall.clear();
  }

  function settle(status: 'ready' | 'unavailable' | 'error'): void {
    if (status === 'ready') {
      publish({ status });
      if (lacksScenes()) retry.later();
      else retry.reset();
    } else {
      panelRuntime.close(status);
      retry.later();
    }
    isOwed = false;
    setChecking(false);
  }

  /** What could not be learned takes nothing away: a lost connection is no lost access. */
  function settleFailure(): void {
    const { family, config } = panel();
    if (!isReady() || !sameID(family?.pk, config?.homeID)) return settle('error');
    isOwed = false;
    setChecking(false);
    retry.later();
  }

  /** Checks once more by itself, without taking anything from whoever uses the panel. */
  function again(): void {
    const { foreground, adminUnlocked } = panel();
    if (!foreground) return;
    if (pin.isBusy() || (adminUnlocked && !isReady())) retry.later();
    else void check({ isQuiet: isReady() });
  }

  /** Reads the home again: much is changed on phones, and nobody tells the panel. Asleep it need not know. */
  function lookAgain(): void {
    if (isSignedIn() && !panel().sleeping && !isOwed) again();
  }

  function followDoubt(): void {
    if (isReady() && !isOwed) again();
  }

  function followPanel(): void {
    const { adminGeneration, status } = panel();
    // Somebody else locked the panel: what began before must not unlock it.
    if (adminGeneration !== seenLock) pin.lock();
    const isLost = wasReady && status !== 'ready' && status !== 'loading';
    wasReady = status === 'ready';
    change();
    // There may be another home to show.
    if (isLost && !isOwed) retry.later();
  }

  /** Whoever signs in next is not told that they lost the home on the wall. */
  async function forgetAccount(): Promise<void> {
    const policy = readableRules(await kept.policy.read().catch(() => null));
    if (policy?.homeID) await losses.forget(policy.homeID);
  }

  function followSession(): void {
    const { generation, status } = sessionStore.getSnapshot();
    if (status === 'unauthenticated') void forgetAccount();
    if (generation !== panel().sessionGeneration) {
      revoke();
      retry.reset();
      isOwed = false;
      publish({ sessionGeneration: generation, config: null, accessibleHomes: [] });
      clearWall();
      setChecking(false);
    }
    if (!isSignedIn() || begunSession === generation) return;
    begunSession = generation;
    void check();
  }

  const happenings = {
    appComes() {
      if (isSignedIn()) void check();
    },
    appGoes() {
      revoke();
      retry.stop();
      pin.lock();
    },
    panelSleeps: pin.lock,
    panelWakes: lookAgain,
    networkReturns() {
      if (!isSignedIn()) return;
      retry.reset();
      again();
    },
    lineReturns() {
      if (isReady()) lookAgain();
    },
  };

  function start(controller: PanelIdleController | null): Unsubscribe {
    isStarted = true;
    idle = controller;
    begunSession = null;
    const stops = [
      panelRuntime.subscribe(followPanel),
      sessionStore.subscribe(followSession),
      liveHome.whenDoubted(followDoubt),
      followSurroundings(idle, happenings),
    ];
    followSession();
    const reading = setInterval(lookAgain, READING_INTERVAL);
    return () => {
      isStarted = false;
      clearInterval(reading);
      revoke();
      retry.stop();
      pin.dispose();
      stops.forEach((stop) => stop());
      // Whoever starts it again sees no home before that was checked.
      change({ readySession: null });
    };
  }

  async function protectedSubmit<T>(action: () => T | Promise<T>): Promise<T> {
    const release = idle?.acquireBlock('panel-administrator-submission');
    try {
      return await pin.submit(action);
    } finally {
      release?.();
    }
  }

  /** The home on the wall stays until the other one is here, and for good if that cannot be read. */
  async function moveTo(config: PanelPolicy & { homeID: string }): Promise<void> {
    const mine = claim();
    isOwed = true;
    retry.stop();
    setChecking(true);
    try {
      const reading = await readHome(mine, config.homeID);
      if (reading) {
        await rules.keep(config, mine);
        pin.lock();
        adopt(reading, { config, availableSceneIDs: [] });
      }
    } catch {
      if (!mine.isLatest()) return;
    }
    setChecking(false);
    // The new home's scenes are still unknown. If the old home had to stay, it may be gone as well.
    await check({ isQuiet: true });
  }

  /** Puts a home on the wall, or none, with all that belongs to it at once. */
  function adopt(reading: HomeReading | null, patch: Partial<PanelRuntimeSnapshot>): void {
    revoke();
    isOwed = false;
    wall.hang(reading, patch);
  }

  async function save(wanted: NewRules): Promise<void> {
    panelRuntime.assertAdmin();
    if (!validPolicy(wanted.policy)) throw denied('scope');
    const mine = claim(true);
    try {
      const { reading, state } = await rules.save(mine, wanted);
      adopt(reading, state);
      retry.reset();
      if (!reading || lacksScenes()) retry.later();
    } catch (error) {
      // A check that the save has overtaken would never come to an end.
      if (isOwed && mine.isLatest()) void check();
      throw error;
    }
  }

  const operations: Operations = {
    activity: pin.activity,
    lock: pin.lock,
    verifyPIN: pin.verify,
    protectedSubmit,

    reload() {
      retry.reset();
      // Whoever presses "Try again" sees that it does.
      if (panel().status !== 'ready') publish({ status: 'loading' });
      return check();
    },

    async switchHome(homeID: ResourceId, owner = panelRuntime.capture()) {
      const { foreground, sleeping, network, validating, config, accessibleHomes } = panel();
      if (!panelRuntime.owns(owner) || !foreground || sleeping || network === false) {
        throw denied('home-switch-owner');
      }
      if (isReady() && !validating && sameID(config?.homeID, homeID)) return;
      if (!homeAllowed(config, homeID) || !homeAccessible(panel(), homeID)) throw denied('home');
      await moveTo({ ...config, ...nameHome(String(homeID), accessibleHomes) });
    },

    save: (policy, legacyKeys = [], importHomeID = policy.homeID) =>
      protectedSubmit(() => save({ policy, legacyKeys, importHomeID })),

    changePIN: (wanted, confirmation) =>
      protectedSubmit(async () => {
        panelRuntime.assertAdmin();
        const isChanged = await pin.create(wanted, confirmation, true);
        if (isChanged) change({ presetPIN: false });
        // One lock alone ends a change, so that the form knows it by that.
        if (isChanged && pin.isUnlocked()) pin.lock();
        return isChanged;
      }),
  };

  return { getSnapshot: wall.getSnapshot, subscribe: wall.subscribe, start, operations };
}

function readableRules(stored: unknown): PanelPolicy | null {
  try {
    return migratePolicy(stored);
  } catch {
    return null;
  }
}
