import { errorText } from '../api/errorText';
import { isAccessRefused } from '../api/http';
import type { ApiFailure, ApiResponse, ApiSuccess } from '../api/response';
import type { LiveHome } from '../family/liveHome';
import { tellLostHome } from '../family/lostHome';
import { sameID } from '../model/records';
import type { Family, ResourceId } from '../model/types';
import type { panelRuntime } from '../panel/panelRuntime';
import { createGeneration } from '../shapes/generation';
import { keepSame } from '../shapes/keepSame';
import { createRetry, SHORT_WAITS } from '../shapes/retry';
import { createStore, type ReadableStore } from '../shapes/store';
import { type HomeSources, messageOf, restoreChoice } from './restoreChoice';
import {
  beginFamilySelection,
  cancelFamilyRefresh,
  completeFamilySelection,
  createFamilySelectionState,
  dropSelectedFamily,
  emptyFamilySelection,
  failFamilySelection,
  familyID,
  type FamilyReference,
  type FamilySelection,
  type FamilySelectionTicket,
  isSameFamily,
  referenceTo,
  syncPanelFamilySelection,
} from './selection';

interface SelectedFamilyDependencies extends HomeSources {
  home: LiveHome;
  panel: typeof panelRuntime;
}

export interface PersistOptions {
  /** False leaves the stored choice as it is. */
  persist?: boolean;
}

export interface LoadOptions extends PersistOptions {
  /** For a try that the app makes by itself: the message of the last failure stays until it ends. */
  isQuiet?: boolean;
}

type LoadProblem = ApiFailure['problem'] | 'INVALID_FAMILY' | 'NO_FAMILY';

export type FamilyLoadResult =
  | (ApiSuccess<Family> & {
      /** False when a newer operation followed at once. */
      confirmed: boolean;
      /** A newer load of the same home delivered what this one asked for. */
      superseded?: true;
    })
  | (Omit<ApiFailure, 'problem'> & { problem: LoadProblem });

/** The operations that change the selected home. They stay the same functions for its whole life. */
export interface SelectedFamilyOperations {
  /** The latest record, ahead of what is drawn. */
  getSelectedFamilySnapshot: () => FamilySelection;
  /** For a screen that learns that the user can no longer reach the home. */
  invalidateFamilyAccess: (pk: ResourceId, generation: number) => boolean;
  clearSelectedFamily: (options?: PersistOptions) => Promise<void>;
  clearFamilySelectionError: () => void;
  loadFamily: (family: FamilyReference, options?: LoadOptions) => Promise<FamilyLoadResult>;
  refreshSelectedFamily: (options?: PersistOptions) => Promise<FamilyLoadResult>;
  /**
   * Stops a refresh of the home on the screen. A list that goes stops its own so, and it also goes because
   * another home was chosen: that choice stands.
   */
  cancelFamilyRequest: () => void;
}

export interface SelectedFamily extends ReadableStore<FamilySelection> {
  operations: SelectedFamilyOperations;
  /** Restores the stored choice, or follows the panel's home. Returns the function that ends it. */
  start: () => () => void;
}

/**
 * The home that the last run left, or the screen before: Android may make it anew at any moment. It is on
 * the screen already while it is read again.
 */
function homeOnScreen(home: LiveHome): FamilyReference | null {
  const { family } = home.getSnapshot();
  return family && referenceTo(family);
}

export function createSelectedFamily({
  loadDeep,
  storage,
  home,
  panel,
}: SelectedFamilyDependencies): SelectedFamily {
  const isPanel = () => panel.getSnapshot().enabled;
  const store = createStore(createFamilySelectionState(isPanel() ? null : homeOnScreen(home)));
  const generations = createGeneration();
  let restoring: AbortController | null = null;
  let loading: AbortController | null = null;

  const retry = createRetry(tryAgain, SHORT_WAITS);

  const read = store.getSnapshot;
  const change = (fields: Partial<FamilySelection>) => publish({ ...read(), ...fields });

  /** The live home shows what is selected, and its rights hold exactly while nothing is read. */
  function publish(next: FamilySelection): void {
    const { selectedFamily, previousFamily, status } = next;
    if (!selectedFamily && !previousFamily && status !== 'restoring') home.clear();
    // A home that was loaded again is the same one to whoever follows only its name.
    store.publish({ ...next, selectedFamily: keepSame(read().selectedFamily, selectedFamily) });
    home.show({ isShown: selectedFamily !== null, isConfirmed: status === 'ready' });
  }

  function abortLoad(): void {
    loading?.abort();
    loading = null;
  }

  function abortAll(): void {
    restoring?.abort();
    restoring = null;
    abortLoad();
  }

  /** Tells whether the home is still the selected one once it is written down. */
  async function remember(family: Family, { persist = true }: PersistOptions): Promise<boolean> {
    const { generation } = read();
    if (persist && !isPanel()) await storage.store({ pk: family.pk, name: family.name });
    return read().generation === generation && isSameFamily(read().selectedFamily, family);
  }

  function restore(): void {
    restoring = new AbortController();
    const { signal } = restoring;
    const shown = read().selectedFamily;
    void restoreChoice({ loadDeep, storage, home, signal, shown, change, generations });
  }

  /** Follows the home that the panel has validated. */
  function followPanel(): () => void {
    let policy: number | null = null;
    const sync = () => {
      const { family, policyGeneration } = panel.getSnapshot();
      const { initialized, selectedFamily } = read();
      const isSame = isSameFamily(selectedFamily, family) || (!selectedFamily && !family);
      if (policy === policyGeneration && initialized && isSame) return;
      abortLoad();
      generations.next();
      policy = policyGeneration;
      const reference = family && referenceTo(family);
      store.publish(syncPanelFamilySelection(read(), reference, generations.current(), true));
    };
    sync();
    return panel.subscribe(sync);
  }

  function begin(
    family: FamilyReference,
    { isQuiet = false }: LoadOptions,
  ): FamilySelectionTicket | null {
    const { enabled, status, config } = panel.getSnapshot();
    if (enabled && (status !== 'ready' || !sameID(family.pk, config?.homeID))) return null;
    const id = familyID(family);
    if (id === null) return null;
    abortAll();
    const generation = generations.next();
    const ticket = { generation, familyID: id, previousFamily: read().selectedFamily };
    const { error } = read();
    const begun = beginFamilySelection(read(), family, generation);
    publish(isQuiet ? { ...begun, error } : begun);
    return ticket;
  }

  function confirm(
    ticket: FamilySelectionTicket,
    family: Family,
    options: PersistOptions,
  ): Promise<boolean> {
    retry.reset();
    publish(completeFamilySelection(read(), ticket, referenceTo(family)));
    return remember(family, options);
  }

  async function clear({ persist = true }: PersistOptions = {}): Promise<void> {
    abortAll();
    publish(emptyFamilySelection(generations.next()));
    if (persist && !isPanel()) await storage.remove();
  }

  async function load(
    family: FamilyReference,
    options: LoadOptions = {},
  ): Promise<FamilyLoadResult> {
    const ticket = begin(family, options);
    if (!ticket) return { ok: false, problem: 'INVALID_FAMILY', data: null };
    const flight = new AbortController();
    loading = flight;
    const owner = panel.capture();
    const askedAt = home.moment();
    const response = await request(family.pk, flight.signal);
    if (flight.signal.aborted || read().generation !== ticket.generation) {
      return { ...response, ok: false, problem: 'CANCEL_ERROR', cancelled: true, stale: true };
    }
    loading = null;
    if (isPanel() && !response.ok && (response.cancelled || response.stale)) {
      const validated = panel.owns(owner) ? validatedPanelHome(family) : null;
      if (!validated) return response;
      const confirmed = await confirm(ticket, validated, { persist: false });
      return { ok: true, data: validated, confirmed, superseded: true };
    }
    if (!response.ok) return settleFailure(ticket, response);
    if (!isSameFamily(response.data, family)) {
      return settleFailure(ticket, { ok: false, problem: 'INVALID_RESPONSE', data: null });
    }
    home.takeHome(response.data, askedAt);
    return { ...response, confirmed: await confirm(ticket, response.data, options) };
  }

  async function request(pk: ResourceId, signal: AbortSignal): Promise<ApiResponse<Family>> {
    try {
      return await loadDeep(pk, { signal });
    } catch (error) {
      return { ok: false, problem: 'CLIENT_ERROR', data: { error: messageOf(error) } };
    }
  }

  /** The panel's own home, if it is the one asked for: only the newest of overlapping loads delivers it. */
  function validatedPanelHome(asked: FamilyReference): Family | null {
    const { status, family } = panel.getSnapshot();
    return status === 'ready' && isSameFamily(family, asked) ? family : null;
  }

  async function settleFailure(
    ticket: FamilySelectionTicket,
    failure: ApiFailure,
  ): Promise<FamilyLoadResult> {
    const isReload = familyID(ticket.previousFamily) === ticket.familyID;
    if (isReload && isAccessRefused(failure) && !failure.permissionReadFailed) {
      tellLostHome(ticket.previousFamily);
      await clear();
    } else {
      const error = errorText(failure) ?? failure.problem;
      publish(failFamilySelection(read(), ticket, error, failure.accessUnavailable === true));
      retry.later();
    }
    return failure;
  }

  /** What could not be read anew is said only until it can be. */
  function tryAgain(): void {
    const { selectedFamily, error, status } = read();
    if (!selectedFamily || error === null) return;
    if (status === 'ready') void load(selectedFamily, { isQuiet: true });
    else retry.later();
  }

  function invalidate(pk: ResourceId, generation: number): boolean {
    const { selectedFamily: lost, generation: current } = read();
    if (!lost || generation !== current || !sameID(lost.pk, pk)) return false;
    abortLoad();
    publish(dropSelectedFamily(read(), lost, generations.next()));
    if (isPanel()) closePanel();
    return true;
  }

  function closePanel(): void {
    panel.lock();
    panel.publish({
      status: 'error',
      availableSceneIDs: [],
      validating: false,
      policyGeneration: panel.getSnapshot().policyGeneration + 1,
    });
  }

  function cancel(): void {
    if (read().status !== 'refreshing') return;
    abortLoad();
    publish(cancelFamilyRefresh(read(), generations.next()));
  }

  function readWhenDoubted(): void {
    if (read().status === 'ready') void operations.refreshSelectedFamily();
  }

  const operations: SelectedFamilyOperations = {
    getSelectedFamilySnapshot: read,
    invalidateFamilyAccess: invalidate,
    clearSelectedFamily: clear,
    clearFamilySelectionError() {
      if (read().missedFamily) change({ missedFamily: null });
    },
    loadFamily: load,
    async refreshSelectedFamily(options) {
      const { selectedFamily } = read();
      if (!selectedFamily) return { ok: false, problem: 'NO_FAMILY', data: null };
      return load(selectedFamily, options);
    },
    cancelFamilyRequest: cancel,
  };

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    operations,
    start() {
      const stop = isPanel() ? followPanel() : home.whenDoubted(readWhenDoubted);
      if (!isPanel()) restore();
      return () => {
        stop();
        retry.stop();
        abortAll();
      };
    },
  };
}
