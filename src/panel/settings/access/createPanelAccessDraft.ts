import type { familyApi } from '../../../core/api/endpoints/familyApi';
import { isAccessRefused } from '../../../core/api/http';
import type { LiveHome } from '../../../core/family/liveHome';
import { sameID } from '../../../core/model/records';
import type { Family, FamilySummary, ResourceId } from '../../../core/model/types';
import { isValidDeepFamily, isValidFamilyList } from '../../../core/model/validate';
import type { PanelPolicyOperations } from '../../../core/panel/panelContexts';
import type { createPanelRuntime } from '../../../core/panel/panelRuntime';
import { defaultPolicy, homeAllowed, rulesForHome } from '../../../core/panel/policy';
import type { HomeRules, PanelFeature, PanelPolicy, Selection } from '../../../core/panel/types';
import { createStore, type ReadableStore } from '../../../core/shapes/store';
import type { PanelTextKey } from '../../../i18n/panelText';
import type { LegacyCameraCandidate } from '../../../media/cameras/createCameraRepository';
import type { panelCameraRepository } from '../../../media/cameras/panelCameraRepository';

/** What the editor reads to offer it. It shows nothing that it kept from before. */
export type Reading<T> =
  | { state: 'idle' | 'loading' | 'error' | 'permission'; data?: undefined }
  | { state: 'ready'; data: T };

/** A scene, as far as the editor needs it. */
interface SceneName {
  readonly pk: ResourceId;
  readonly name: string;
}

export interface PanelAccessState {
  draft: PanelPolicy;
  /** The draft differs from the rules in force, or cameras are chosen for import. */
  dirty: boolean;
  /** Also where no rules are in force, since the stored ones cannot be read: any choice is better. */
  canSave: boolean;
  homes: Reading<readonly FamilySummary[]>;
  /** The home whose rules are shown. It need not be the one on the wall. */
  inspectedHomeID: string | null;
  family: Reading<Family>;
  scenes: Reading<readonly SceneName[]>;
  /** Cameras of earlier versions, which can be imported into the inspected home. */
  legacy: Reading<readonly LegacyCameraCandidate[]>;
  legacyKeys: readonly string[];
  pending: boolean;
  saveError: PanelTextKey | null;
}

interface Needs {
  runtime: ReturnType<typeof createPanelRuntime>;
  save: PanelPolicyOperations['save'];
  /** The home on the wall, which hears what is read of it. */
  home: Pick<LiveHome, 'getSnapshot' | 'moment' | 'takeHome'>;
  homes: Pick<typeof familyApi, 'getFamilyList' | 'getFamilyDeep'>;
  readScenes: (
    homeID: string,
    signal: AbortSignal,
    isCurrent: () => boolean,
  ) => Promise<{ ok: true; data: readonly SceneName[] } | { ok: false; status?: number | null }>;
  cameras: Pick<typeof panelCameraRepository, 'legacy'>;
  /** Heard also when the editor is gone: new rules build the signed-in part anew. */
  onSaved: () => void;
}

export interface PanelAccessDraft extends ReadableStore<PanelAccessState> {
  /** Begins to read. Returns what ends the editor. */
  start: () => () => void;
  setHomeMode: (homeMode: Selection) => void;
  toggleHome: (id: ResourceId) => void;
  setFeature: (feature: PanelFeature, isOn: boolean) => void;
  /** Changes the rules of the inspected home, as the next one does. */
  patchRule: (patch: Partial<HomeRules>) => void;
  toggleRule: (field: 'roomIDs' | 'sceneIDs', id: ResourceId) => void;
  toggleLegacy: (sourceKey: string) => void;
  inspectHome: (homeID: ResourceId) => Promise<void>;
  retryHome: () => Promise<void>;
  loadHomes: () => Promise<void>;
  save: () => Promise<void>;
}

const IDLE = { state: 'idle' } as const;
const LOADING = { state: 'loading' } as const;
const FAILED = { state: 'error' } as const;
const REFUSED = { state: 'permission' } as const;
const NOTHING_INSPECTED = { inspectedHomeID: null, family: IDLE, scenes: IDLE, legacy: IDLE };

const SAVE_ERRORS: Readonly<Record<string, PanelTextKey>> = {
  CAMERA_MIGRATION: 'migrationError',
  PANEL_POLICY_DENIED: 'denied',
  PANEL_SCOPE: 'unavailable',
  PANEL_UNREACHABLE: 'noConnection',
};

const toggle = (entries: readonly string[], entry: string) =>
  entries.includes(entry) ? entries.filter((other) => other !== entry) : [...entries, entry];

/**
 * The administrator's draft of what a wall panel may show. It belongs to the unlock under which it
 * was made: after a lock, or another policy, it takes no edit and no late answer any more.
 */
export function createPanelAccessDraft(needs: Needs): PanelAccessDraft {
  const { runtime, cameras, readScenes, onSaved } = needs;
  const { config } = runtime.getSnapshot();
  const baseline = config ?? defaultPolicy();
  const inForce = JSON.stringify(baseline);
  const owner = runtime.captureAdmin();
  const store = createStore<PanelAccessState>({
    draft: baseline,
    dirty: false,
    canSave: !config,
    homes: IDLE,
    ...NOTHING_INSPECTED,
    legacyKeys: [],
    pending: false,
    saveError: null,
  });
  const state = store.getSnapshot;
  let isOpen = false;
  let listing = new AbortController();
  let inspection = new AbortController();
  /** The home for which `legacyKeys` were chosen. */
  let legacyHomeID: string | null = null;

  function show(change: Partial<PanelAccessState>) {
    const next = { ...state(), ...change };
    const dirty = next.legacyKeys.length > 0 || JSON.stringify(next.draft) !== inForce;
    store.publish({ ...next, dirty, canSave: dirty || !config });
  }

  const isOwned = () => isOpen && runtime.owns(owner, true);
  const mayWork = () => isOwned() && !state().pending;

  function edit(change: (draft: PanelPolicy) => Partial<PanelPolicy>) {
    const { draft } = state();
    if (mayWork()) show({ draft: { ...draft, ...change(draft) }, saveError: null });
  }

  function patchRule(change: (rules: HomeRules) => Partial<HomeRules>) {
    const home = state().inspectedHomeID;
    if (home === null) return;
    edit((draft) => {
      const rules = rulesForHome(draft, home);
      return { homeRules: { ...draft.homeRules, [home]: { ...rules, ...change(rules) } } };
    });
  }

  function chooseLegacyFor(homeID: string | null) {
    if (homeID !== legacyHomeID) show({ legacyKeys: [] });
    legacyHomeID = homeID;
  }

  function abandonReading() {
    listing.abort();
    inspection.abort();
  }

  async function loadHomes() {
    if (!mayWork()) return;
    const before = state().inspectedHomeID;
    abandonReading();
    const { signal } = (listing = new AbortController());
    const isCurrent = () => isOwned() && !signal.aborted;
    show({ ...NOTHING_INSPECTED, homes: LOADING });
    const reply = await needs.homes.getFamilyList({ signal, panelOwnerCurrent: isCurrent });
    if (!isCurrent()) return;
    const homes = reply.ok && isValidFamilyList(reply.data) ? reply.data : null;
    show({ homes: homes ? { state: 'ready', data: homes } : FAILED });
    const find = (id: string | null) => homes?.find(({ pk }) => sameID(pk, id));
    const next = find(before) ?? find(baseline.homeID) ?? homes?.[0];
    if (next) void inspectHome(next.pk);
    else chooseLegacyFor(null);
  }

  async function inspectHome(homeID: ResourceId) {
    const { homes } = state();
    if (!mayWork() || !homes.data?.some(({ pk }) => sameID(pk, homeID))) return;
    const id = String(homeID);
    inspection.abort();
    const { signal } = (inspection = new AbortController());
    const isCurrent = () => isOwned() && !signal.aborted;
    show({ inspectedHomeID: id, family: LOADING, scenes: IDLE, legacy: IDLE });
    chooseLegacyFor(id);
    // Beside the panel's own reading: a lost connection here must not take the home off the wall.
    const options = { signal, panelOwnerCurrent: isCurrent, aside: true };
    const askedAt = needs.home.moment();
    const reply = await needs.homes.getFamilyDeep(id, options);
    if (!isCurrent()) return;
    const isHome = reply.ok && isValidDeepFamily(reply.data) && sameID(reply.data.pk, id);
    if (!isHome) return show({ family: isAccessRefused(reply) ? REFUSED : FAILED });
    if (sameID(needs.home.getSnapshot().family?.pk, id)) needs.home.takeHome(reply.data, askedAt);
    show({ family: { state: 'ready', data: reply.data }, scenes: LOADING, legacy: LOADING });
    await Promise.all([inspectScenes(id, signal, isCurrent), inspectLegacy(id, isCurrent)]);
  }

  async function inspectScenes(id: string, signal: AbortSignal, isCurrent: () => boolean) {
    const reply = await readScenes(id, signal, isCurrent);
    if (!isCurrent()) return;
    if (reply.ok) show({ scenes: { state: 'ready', data: reply.data } });
    else show({ scenes: reply.status === 403 ? REFUSED : FAILED });
  }

  async function inspectLegacy(id: string, isCurrent: () => boolean) {
    const found = await cameras.legacy(id, { ...owner, confirmedHomeID: id }).catch(() => null);
    if (!isCurrent()) return;
    if (!found) return show({ legacy: FAILED });
    const isThere = (key: string) => found.some(({ sourceKey }) => sourceKey === key);
    show({
      legacy: { state: 'ready', data: found },
      legacyKeys: state().legacyKeys.filter(isThere),
    });
  }

  const retryHome = async () => {
    const { inspectedHomeID } = state();
    await (inspectedHomeID === null ? loadHomes() : inspectHome(inspectedHomeID));
  };

  /** Starts again what was being read when a save began, which has ended it. Null when nothing was. */
  function interrupted(): (() => Promise<void>) | null {
    const { homes, family, scenes, legacy } = state();
    if (homes.state === 'loading') return loadHomes;
    const isReading = [family, scenes, legacy].some((reading) => reading.state === 'loading');
    return isReading ? retryHome : null;
  }

  /** The panel itself tells whether it is still the same administrator's. */
  function isStillAdministered(): boolean {
    const now = runtime.getSnapshot();
    return (
      now.adminUnlocked &&
      now.foreground &&
      !now.sleeping &&
      now.adminGeneration === owner.adminGeneration &&
      now.sessionGeneration === owner.sessionGeneration
    );
  }

  async function save() {
    if (!mayWork()) return;
    const { draft, legacyKeys, inspectedHomeID, family } = state();
    if (legacyKeys.length > 0 && !family.data) return show({ saveError: 'chooseHome' });
    const resume = interrupted();
    abandonReading();
    show({ pending: true, saveError: null });
    const homeID = homeAllowed(draft, draft.homeID) ? draft.homeID : null;
    try {
      const home = legacyKeys.length > 0 ? inspectedHomeID : undefined;
      await needs.save({ ...draft, homeID }, legacyKeys, home);
      if (isStillAdministered()) onSaved();
      show({ pending: false });
    } catch (error) {
      const code = error instanceof Error ? error.message : '';
      show({ pending: false });
      if (!isOwned()) return;
      show({ saveError: SAVE_ERRORS[code] ?? 'storageError' });
      await resume?.();
    }
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    setHomeMode: (homeMode) => edit(() => ({ homeMode })),
    toggleHome: (id) => edit(({ homeIDs }) => ({ homeIDs: toggle(homeIDs, String(id)) })),
    setFeature: (feature, isOn) =>
      edit(({ features }) => ({ features: { ...features, [feature]: isOn } })),
    patchRule: (patch) => patchRule(() => patch),
    toggleRule: (field, id) =>
      patchRule((rules) => ({ [field]: toggle(rules[field], String(id)) })),
    toggleLegacy(sourceKey) {
      const legacyKeys = toggle(state().legacyKeys, sourceKey);
      if (mayWork()) show({ legacyKeys, saveError: null });
    },
    inspectHome,
    retryHome,
    loadHomes,
    save,
    start() {
      isOpen = true;
      void loadHomes();
      return () => {
        isOpen = false;
        abandonReading();
      };
    },
  };
}
