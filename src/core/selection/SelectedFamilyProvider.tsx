import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { liveHome } from '../family/liveHome';
import { panelRuntime } from '../panel/panelRuntime';
import { useStore } from '../shapes/useStore';
import {
  createSelectedFamily,
  type SelectedFamily,
  type SelectedFamilyOperations,
} from './createSelectedFamily';
import { homesOfService } from './homesOfService';
import type { HomeSources } from './restoreChoice';
import { createFamilySelectionState, type FamilySelection } from './selection';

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
    invalidateFamilyAccess: () => false,
    clearSelectedFamily: async () => undefined,
    clearFamilySelectionError: () => undefined,
    loadFamily: overtaken,
    refreshSelectedFamily: overtaken,
    cancelFamilyRequest: () => undefined,
  },
};

const SelectedFamilyContext = createContext(NO_HOMES);

interface Props {
  sources?: HomeSources;
  children: ReactNode;
}

/** Lives as long as a session, and on a wall panel as long as one policy: its parent keys it. */
export function SelectedFamilyProvider({ sources, children }: Props) {
  const [selectedFamily] = useState(() =>
    createSelectedFamily({
      ...(sources ?? homesOfService()),
      home: liveHome,
      panel: panelRuntime,
    }),
  );
  useEffect(() => selectedFamily.start(), [selectedFamily]);
  return <SelectedFamilyContext value={selectedFamily}>{children}</SelectedFamilyContext>;
}

/**
 * How the choice of the home stands; the home itself is read with `useSelectedFamily`. `select` returns
 * a part of the record or a plain value, never a new one.
 */
export function useFamilySelection<T>(select: (selection: FamilySelection) => T): T {
  return useStore(useContext(SelectedFamilyContext), select);
}

/** What changes the selected home. Never redraws. */
export function useFamilyOperations(): SelectedFamilyOperations {
  return useContext(SelectedFamilyContext).operations;
}
