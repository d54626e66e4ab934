import { liveHome } from '../../core/family/liveHome';
import type { PanelPolicyOperations } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import type { PanelRuntimeSnapshot } from '../../core/panel/types';
import { keepSame } from '../../core/shapes/keepSame';
import { createStore } from '../../core/shapes/store';
import type { HomeReading } from './accountReading';

/** What only the panel's own screens need to know. */
export type PanelFacts = Pick<
  PanelPolicyOperations,
  'hasPIN' | 'presetPIN' | 'storageReady' | 'rulesUnreadable'
>;

/** What screens know of the panel beside its home. */
export interface PanelPolicyState extends Omit<PanelRuntimeSnapshot, 'family'>, PanelFacts {
  /** The session for which the panel was ready last. */
  readySession: number | null;
}

function withoutFamily(): Omit<PanelRuntimeSnapshot, 'family'> {
  const { family: _, ...state } = panelRuntime.getSnapshot();
  return state;
}

/** The home that hangs on the wall, or none. The panel's policy decides which one. */
export function createWall() {
  const store = createStore<PanelPolicyState>({
    ...withoutFamily(),
    hasPIN: null,
    presetPIN: false,
    storageReady: false,
    rulesUnreadable: false,
    readySession: null,
  });
  const { publish, getSnapshot: panel } = panelRuntime;

  /** Takes over what is new of the panel, and this. */
  function change(patch: Partial<PanelPolicyState> = {}): void {
    const held = store.getSnapshot();
    const next = keepSame(held, { ...held, ...withoutFamily(), ...patch });
    if (next !== held) store.publish(next);
  }

  function show({ home, askedAt }: HomeReading, { isConfirmed }: { isConfirmed: boolean }): void {
    liveHome.takeHome(home, askedAt);
    liveHome.show({ isShown: true, isConfirmed });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    change,
    show,

    isReady: (): boolean => {
      const { status, sessionGeneration } = panel();
      return status === 'ready' && store.getSnapshot().readySession === sessionGeneration;
    },

    /** The scenes could not be read: new ones cannot be run, and deleted ones are still offered. */
    lacksScenes: (): boolean => panel().sceneError === true && !panel().scenePermission,

    /** While a home is checked a press waits; afterwards it is sent. */
    setChecking: (validating: boolean): void => {
      publish({ validating });
      if (liveHome.getSnapshot().family) liveHome.show({ isShown: true, isConfirmed: !validating });
    },

    /** The home gives way to another one, which is still to come. */
    clear(): void {
      publish({
        status: 'loading',
        availableSceneIDs: [],
        policyGeneration: panel().policyGeneration + 1,
      });
      liveHome.clear();
    },

    /** Puts up a home, or none, with all that belongs to it at once. */
    hang(reading: HomeReading | null, patch: Partial<PanelRuntimeSnapshot>): void {
      if (reading) show(reading, { isConfirmed: true });
      else liveHome.clear();
      change({ readySession: panel().sessionGeneration, rulesUnreadable: false });
      publish({
        ...patch,
        status: reading ? 'ready' : 'unavailable',
        policyGeneration: panel().policyGeneration + 1,
        validating: false,
      });
    },
  };
}
