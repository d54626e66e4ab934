import type { ApiReply } from '../core/api/apiBinding';
import type { SelectedFamilyOperations } from '../core/family/createSelectedFamily';
import { type FamilyReference, isSameFamily } from '../core/family/selection';
import type { FamilySummary } from '../core/model/types';
import { createStore } from '../core/shapes/store';
import { USER_WS_STATES, type UserWebSocketState } from '../core/socket/protocol';

/** Stands in the list of homes for the one that is still to be made. */
export const CREATE_HOME_PK = 0;

export interface HomesPorts {
  selection: Pick<
    SelectedFamilyOperations,
    'getSelectedFamilySnapshot' | 'loadFamily' | 'refreshSelectedFamily' | 'clearSelectedFamily'
  >;
  requestFamilies: () => Promise<ApiReply<FamilySummary[]>>;
  openHomeCreation: () => void;
}

/** Finds the homes of the account and sees to it that one of them is selected and up to date. */
export function createHomes({ selection, requestFamilies, openHomeCreation }: HomesPorts) {
  /** True once a list load has ended, with the home that it chose. */
  const listLoaded = createStore(false);
  let setRestored = () => {};
  const restored = new Promise<void>((resolve) => (setRestored = resolve));
  let isFirstHome = false;
  let lastConnection: UserWebSocketState = USER_WS_STATES.IDLE;

  async function getFamilyList(): Promise<void> {
    const { generation } = selection.getSelectedFamilySnapshot();
    const reply = await requestFamilies();
    // The list is asked for while the home of the last run is still loading.
    await restored;
    // A newer load took over, and ends this too.
    if (!reply.ok && reply.cancelled) return;
    if (reply.ok) await chooseFrom(reply.data, generation);
    listLoaded.publish(true);
  }

  async function chooseFrom(families: readonly FamilySummary[], askedIn: number): Promise<void> {
    const [first] = families;
    if (!first) return selection.clearSelectedFamily();
    const { generation, requestedFamily, selectedFamily, preferredFamily } =
      selection.getSelectedFamilySnapshot();
    // A home that was chosen while the list was on its way stands.
    if (generation !== askedIn) return;
    const listed = (family: FamilyReference | null) =>
      families.find((entry) => isSameFamily(entry, family));
    if (selectedFamily && !listed(selectedFamily)) await selection.clearSelectedFamily();
    await selectFamily(
      listed(requestedFamily) ?? listed(selectedFamily) ?? listed(preferredFamily) ?? first,
    );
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
    listLoaded: { getSnapshot: listLoaded.getSnapshot, subscribe: listLoaded.subscribe },
    getFamilyList,
    selectFamily,
    refreshSelected: () => selection.refreshSelectedFamily(),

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
        if (listLoaded.getSnapshot()) void getFamilyList();
        else isFirstHome = true;
        return;
      }
      // The home of the last run is on the screen before it has been read, which is under way.
      const { initialized } = selection.getSelectedFamilySnapshot();
      if (!isFirstHome && initialized) void selection.refreshSelectedFamily();
      isFirstHome = false;
    },

    /** Nobody knows what changed before the live connection stood, or while it was gone. */
    connectionChanged(state: UserWebSocketState): void {
      const last = lastConnection;
      lastConnection = state;
      if (state !== USER_WS_STATES.CONNECTED || last === state) return;
      if (BEFORE_FIRST.has(last)) void restored.then(() => selection.refreshSelectedFamily());
      else void getFamilyList();
    },
  };
}

const BEFORE_FIRST: ReadonlySet<UserWebSocketState> = new Set([
  USER_WS_STATES.IDLE,
  USER_WS_STATES.CONNECTING,
]);
