import type { ApiReply, FailedReply } from '../core/api/apiBinding';
import type { LiveHome } from '../core/family/liveHome';
import { tellLostHome } from '../core/family/lostHome';
import type { FamilySelectionStatus, FamilySummary } from '../core/model/types';
import type { SelectedFamilyOperations } from '../core/selection/createSelectedFamily';
import {
  FAMILY_SELECTION_STATUS,
  type FamilyReference,
  homeInUse,
  isSameFamily,
} from '../core/selection/selection';
import { createRetry, SHORT_WAITS } from '../core/shapes/retry';
import { createStore } from '../core/shapes/store';
import { USER_WS_STATES, type UserWebSocketState } from '../core/socket/protocol';

/** Stands in the list of homes for the one that is still to be made. */
export const CREATE_HOME_PK = 0;

export interface HomesPorts {
  selection: Pick<
    SelectedFamilyOperations,
    'getSelectedFamilySnapshot' | 'loadFamily' | 'refreshSelectedFamily' | 'clearSelectedFamily'
  >;
  home: Pick<LiveHome, 'getSnapshot'>;
  requestFamilies: () => Promise<ApiReply<FamilySummary[]>>;
  openHomeCreation: () => void;
}

interface HomesState {
  /** A list load has ended, with the home that it chose. */
  hasLooked: boolean;
  /** Somebody waits for the outcome: at the start, and after "Try again". */
  isLooking: boolean;
  /** Why the list could not be read. It stands while the app tries that again by itself. */
  failure: FailedReply | null;
}

/** Finds the homes of the account and sees to it that one of them is selected and up to date. */
export function createHomes({ selection, home, requestFamilies, openHomeCreation }: HomesPorts) {
  const store = createStore<HomesState>({ hasLooked: false, isLooking: true, failure: null });
  const retry = createRetry(tryAgain, SHORT_WAITS);
  let setRestored = () => {};
  const restored = new Promise<void>((resolve) => (setRestored = resolve));
  let isFirstHome = false;
  let isClosed = false;
  let lastConnection: UserWebSocketState = USER_WS_STATES.IDLE;

  const change = (fields: Partial<HomesState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  /** `choose` gets the list, unless another home was chosen while it was on its way. */
  async function readList(
    choose: (families: readonly FamilySummary[]) => Promise<unknown>,
  ): Promise<void> {
    const { generation: askedIn } = selection.getSelectedFamilySnapshot();
    const reply = await requestFamilies();
    // The list is asked for while the home of the last run is still loading.
    await restored;
    // A newer load took over, and ends this too.
    if (!reply.ok && reply.cancelled) return;
    if (reply.ok) {
      const { generation } = selection.getSelectedFamilySnapshot();
      if (reply.data.length === 0) await loseFamily();
      else if (generation === askedIn) await choose(reply.data);
    }
    change({ hasLooked: true, isLooking: false, failure: reply.ok ? null : reply });
    keepLooking();
  }

  function loseFamily(): Promise<void> {
    tellLostHome(homeInUse(selection.getSelectedFamilySnapshot()));
    return selection.clearSelectedFamily();
  }

  async function chooseFrom(families: readonly FamilySummary[], isQuiet = false): Promise<void> {
    const state = selection.getSelectedFamilySnapshot();
    const { requestedFamily, selectedFamily, preferredFamily } = state;
    const listed = (family: FamilyReference | null) =>
      families.find((entry) => isSameFamily(entry, family));
    const last = homeInUse(state);
    if (last && !listed(last)) await loseFamily();
    const chosen =
      listed(requestedFamily) ?? listed(selectedFamily) ?? listed(preferredFamily) ?? families[0];
    if (chosen) await selection.loadFamily(chosen, { isQuiet });
  }

  function getFamilyList(): Promise<void> {
    change({ isLooking: true, failure: null });
    return readList((families) => chooseFrom(families));
  }

  /** Reads the list anew. The home on the screen stays, unless it is no longer listed. */
  const listHomes = () =>
    readList(async (families) => {
      const { selectedFamily } = selection.getSelectedFamilySnapshot();
      const isListed = families.some((family) => isSameFamily(family, selectedFamily));
      if (!isListed) await chooseFrom(families);
    });

  /** Whether the home on the screen is confirmed. */
  function isFound(): boolean {
    const { error } = selection.getSelectedFamilySnapshot();
    const isListed = store.getSnapshot().failure === null;
    return isListed && home.getSnapshot().isConfirmed && error === null;
  }

  /** Looks for a home by itself until there is one, also for those who wait to be let into it. */
  function keepLooking(): void {
    if (isFound()) retry.reset();
    else if (!isClosed) retry.later();
  }

  function tryAgain(): void {
    const isUnderWay = UNDER_WAY.has(selection.getSelectedFamilySnapshot().status);
    // On a slow line the next try would only break off the last one.
    if (isUnderWay || isFound()) keepLooking();
    else void readList((families) => chooseFrom(families, true));
  }

  async function refreshSelected() {
    const result = await selection.refreshSelectedFamily();
    keepLooking();
    return result;
  }

  /** Whether the home is now the one on the screen. */
  async function selectFamily(family: FamilyReference): Promise<boolean> {
    if (family.pk === CREATE_HOME_PK) {
      openHomeCreation();
      return false;
    }
    const result = await selection.loadFamily(family);
    return result.ok && result.confirmed;
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    getFamilyList,
    listHomes,
    selectFamily,
    refreshSelected,

    /** Side by side: whoever pulled waits for both. */
    async refresh(this: void) {
      const [result] = await Promise.all([refreshSelected(), listHomes()]);
      return result;
    },

    /** The screen has gone. */
    close(this: void): void {
      isClosed = true;
      retry.stop();
    },

    /** The selection has its first outcome: the home of the last run, or none. */
    selectionRestored: () => setRestored(),

    /**
     * Called when the screen comes to the front and when another home, or none, is shown there. The
     * home that the screen waited for has only just been loaded; one that was loaded behind another
     * screen may have been changed there.
     */
    homeShown(familyID: string | null): void {
      if (familyID === null) {
        // Homes may have been lost or gained elsewhere.
        if (store.getSnapshot().hasLooked) void getFamilyList();
        else isFirstHome = true;
        return;
      }
      // The home of the last run is on the screen before it has been read, which is under way.
      const { initialized } = selection.getSelectedFamilySnapshot();
      if (!isFirstHome && initialized) void refreshSelected();
      isFirstHome = false;
    },

    /** Nobody knows what changed before the live connection stood, or while it was gone. */
    connectionChanged(state: UserWebSocketState): void {
      const last = lastConnection;
      lastConnection = state;
      if (state !== USER_WS_STATES.CONNECTED || last === state) return;
      if (BEFORE_FIRST.has(last)) void restored.then(refreshSelected);
      else void getFamilyList();
    },
  };
}

const UNDER_WAY: ReadonlySet<FamilySelectionStatus> = new Set([
  FAMILY_SELECTION_STATUS.RESTORING,
  FAMILY_SELECTION_STATUS.SWITCHING,
  FAMILY_SELECTION_STATUS.REFRESHING,
]);

const BEFORE_FIRST: ReadonlySet<UserWebSocketState> = new Set([
  USER_WS_STATES.IDLE,
  USER_WS_STATES.CONNECTING,
]);
