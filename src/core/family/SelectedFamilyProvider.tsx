import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { familyApi } from '../api/endpoints/familyApi';
import { panelRuntime } from '../panel/panelRuntime';
import { useStore } from '../shapes/useStore';
import { selectedFamilyStore } from '../storage/selectedFamilyStore';
import {
  createSelectedFamily,
  type SelectedFamily,
  type SelectedFamilyOperations,
} from './createSelectedFamily';
import { createFamilySelectionState, type FamilySelection, shownFamilyID } from './selection';

/** What a screen reads of the selected home, and how it changes it. */
export interface SelectedFamilyValue extends SelectedFamilyOperations {
  selectedFamily: FamilySelection['selectedFamily'];
  preferredFamily: FamilySelection['preferredFamily'];
  previousFamily: FamilySelection['previousFamily'];
  requestedFamily: FamilySelection['requestedFamily'];
  familySelectionStatus: FamilySelection['status'];
  familySelectionError: FamilySelection['error'];
  familyGeneration: number;
  familySelectionInitialized: boolean;
  /**
   * The home that was shown last, also while another one loads. Follow this one to act on a change
   * of home: a failed switch does not change it.
   */
  shownFamilyID: string | null;
}

const overtaken = async () =>
  ({ ok: false, problem: 'CANCEL_ERROR', cancelled: true, data: null }) as const;

const NOTHING_SELECTED = createFamilySelectionState();

/** For screens outside the signed-in part: there is no home, and none can be chosen. */
const NO_HOMES: SelectedFamily = {
  getSnapshot: () => NOTHING_SELECTED,
  subscribe: () => () => undefined,
  start: () => () => undefined,
  operations: {
    getSelectedFamilySnapshot: () => NOTHING_SELECTED,
    beginFamilySelection: () => null,
    confirmFamilySelection: async () => false,
    failFamilySelection: () => false,
    updateSelectedFamily: async () => false,
    invalidateFamilyAccess: () => false,
    clearSelectedFamily: async () => undefined,
    clearFamilySelectionError: () => undefined,
    loadFamily: overtaken,
    refreshSelectedFamily: overtaken,
    cancelFamilyRequest: () => undefined,
  },
};

const SelectedFamilyContext = createContext(NO_HOMES);

/** Lives as long as a session, and on a wall panel as long as one policy: its parent keys it. */
export function SelectedFamilyProvider({ children }: { children: ReactNode }) {
  const [selectedFamily] = useState(() =>
    createSelectedFamily({
      loadDeep: familyApi.getFamilyDeep,
      storage: selectedFamilyStore,
      panel: panelRuntime,
    }),
  );
  useEffect(() => selectedFamily.start(), [selectedFamily]);
  return <SelectedFamilyContext value={selectedFamily}>{children}</SelectedFamilyContext>;
}

/** Redraws with every change of the selection. A card or a field reads `useFamilySelection`. */
export function useSelectedFamily(): SelectedFamilyValue {
  const store = useContext(SelectedFamilyContext);
  const selection = useStore(store);
  return useMemo(
    () => ({
      selectedFamily: selection.selectedFamily,
      preferredFamily: selection.preferredFamily,
      previousFamily: selection.previousFamily,
      requestedFamily: selection.requestedFamily,
      familySelectionStatus: selection.status,
      familySelectionError: selection.error,
      familyGeneration: selection.generation,
      familySelectionInitialized: selection.initialized,
      shownFamilyID: shownFamilyID(selection),
      ...store.operations,
    }),
    [selection, store],
  );
}

/** One part of the selection. `select` returns a part of the record or a plain value, never a new one. */
export function useFamilySelection<T>(select: (selection: FamilySelection) => T): T {
  return useStore(useContext(SelectedFamilyContext), select);
}

/** The operations alone: never redraws. */
export function useFamilyOperations(): SelectedFamilyOperations {
  return useContext(SelectedFamilyContext).operations;
}
