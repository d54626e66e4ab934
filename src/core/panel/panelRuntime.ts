import { mergeDeviceRegistration, type RegistrationReport } from '../model/merge';
import { isPlainRecord, sameID } from '../model/records';
import { applySettingsFeedback } from '../model/settings';
import type { Family, Registration, ResourceId } from '../model/types';
import { createStore } from '../shapes/store';
import type { OutgoingMessage } from '../socket/protocol';
import { type PanelRefusal, policyDenied } from './policy';
import { mayRequest } from './requestRules';
import { maySend } from './sendRules';
import type { PanelOwner, PanelRuntimeSnapshot } from './types';

export function createPanelRuntime() {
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
  function publish(patch: Partial<PanelRuntimeSnapshot>): void {
    store.publish({ ...getSnapshot(), ...patch });
  }

  function capture(): PanelOwner {
    const { sessionGeneration, policyGeneration } = getSnapshot();
    return { sessionGeneration, policyGeneration };
  }

  return {
    getSnapshot,
    subscribe,
    publish,
    capture,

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

    /** Raises the generation also when already locked, so that captured owners go stale. */
    lock(): void {
      publish({ adminUnlocked: false, adminGeneration: getSnapshot().adminGeneration + 1 });
    },

    assertAdmin(): void {
      const { enabled, adminUnlocked, foreground, sleeping } = getSnapshot();
      if (!enabled || (adminUnlocked && foreground && !sleeping)) return;
      throw Object.assign(new Error('PANEL_POLICY_DENIED'), policyDenied('administrator'));
    },

    acceptRegistration(report: RegistrationReport): void {
      const { enabled, status, family } = getSnapshot();
      if (!enabled || status !== 'ready' || !family || !report.device?.channels) return;
      const next = replaceRegistration(family, report.pk, (held) =>
        mergeDeviceRegistration(held, report, { fresh: true }),
      );
      if (next !== family) publish({ family: next });
    },

    acceptSettings(pk: ResourceId, settings: unknown): void {
      const { enabled, family } = getSnapshot();
      if (!enabled || !family || !isPlainRecord(settings)) return;
      publish({
        family: replaceRegistration(family, pk, (held) => applySettingsFeedback(held, settings)),
      });
    },

    sendCheck(message: OutgoingMessage, owner?: PanelOwner | null): PanelRefusal | null {
      return maySend(getSnapshot(), message, owner) ? null : policyDenied('command-or-owner');
    },

    requestCheck(method: string, url: string, body?: unknown): PanelRefusal | null {
      return mayRequest(getSnapshot(), method, url, body) ? null : policyDenied('request');
    },
  };
}

/** The same home when it does not hold the registration; rooms that do not hold it stay the same. */
function replaceRegistration(
  family: Family,
  pk: unknown,
  change: (held: Registration) => Registration,
): Family {
  const holds = family.zones.map((zone) =>
    zone.registrations.some((entry) => sameID(entry.pk, pk)),
  );
  if (!holds.includes(true)) return family;
  const zones = family.zones.map((zone, position) =>
    holds[position]
      ? {
          ...zone,
          registrations: zone.registrations.map((entry) =>
            sameID(entry.pk, pk) ? change(entry) : entry,
          ),
        }
      : zone,
  );
  return { ...family, zones };
}

export const panelRuntime = createPanelRuntime();
