import { liveHome, type LiveHome } from '../family/liveHome';
import type { OutgoingMessage } from '../model/types';
import { createStore } from '../shapes/store';
import { type PanelRefusal, policyDenied } from './policy';
import { mayRequest } from './requestRules';
import { maySend } from './sendRules';
import type { PanelOwner, PanelRuntimeSnapshot } from './types';

export function createPanelRuntime(
  home: Pick<LiveHome, 'getSnapshot' | 'subscribe' | 'clear'> = liveHome,
) {
  const store = createStore<PanelRuntimeSnapshot>({
    enabled: false,
    status: 'loading',
    config: null,
    family: null,
    sessionGeneration: 0,
    policyGeneration: 0,
    adminGeneration: 0,
    adminUnlocked: false,
    foreground: true,
    sleeping: false,
    voiceEntitled: false,
    availableSceneIDs: [],
    accessibleHomes: [],
  });
  const { getSnapshot, subscribe } = store;

  /** Notifies also when the patch changes nothing: validations wait for the news itself. */
  function publish(patch: Partial<Omit<PanelRuntimeSnapshot, 'family'>>): void {
    store.publish({ ...getSnapshot(), ...patch, family: home.getSnapshot().family });
  }

  // The rules judge by the live home itself. On a phone they allow everything, and nobody asks.
  home.subscribe(({ family }) => {
    const { enabled, family: known } = getSnapshot();
    if (enabled && family !== known) publish({});
  });

  function capture(): PanelOwner {
    const { sessionGeneration, policyGeneration } = getSnapshot();
    return { sessionGeneration, policyGeneration };
  }

  /** Raises the generation also when already locked, so that captured owners go stale. */
  function lock(): void {
    publish({ adminUnlocked: false, adminGeneration: getSnapshot().adminGeneration + 1 });
  }

  return {
    getSnapshot,
    subscribe,
    publish,
    capture,
    lock,

    /** The panel has no home to show. An administrator who is already mending that goes on. */
    close(status: 'unavailable' | 'error'): void {
      if (getSnapshot().status === 'ready') lock();
      publish({ status, availableSceneIDs: [] });
      home.clear();
    },

    captureAdmin: (): PanelOwner => ({
      ...capture(),
      adminGeneration: getSnapshot().adminGeneration,
    }),

    owns(owner: PanelOwner | null | undefined, requireAdmin = false): boolean {
      const state = getSnapshot();
      if (!state.enabled) return true;
      return (
        !!owner &&
        owner.sessionGeneration === state.sessionGeneration &&
        owner.policyGeneration === state.policyGeneration &&
        (!requireAdmin || (state.adminUnlocked && owner.adminGeneration === state.adminGeneration))
      );
    },

    assertAdmin(): void {
      const { enabled, adminUnlocked, foreground, sleeping } = getSnapshot();
      if (!enabled || (adminUnlocked && foreground && !sleeping)) return;
      throw Object.assign(new Error('PANEL_POLICY_DENIED'), policyDenied('administrator'));
    },

    sendCheck(message: OutgoingMessage, owner?: PanelOwner | null): PanelRefusal | null {
      return maySend(getSnapshot(), message, owner) ? null : policyDenied('command-or-owner');
    },

    requestCheck(method: string, url: string, body?: unknown): PanelRefusal | null {
      return mayRequest(getSnapshot(), method, url, body) ? null : policyDenied('request');
    },
  };
}

export const panelRuntime = createPanelRuntime();
