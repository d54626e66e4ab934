import { idText, sameID } from '../model/records';
import type { FamilySelectionStatus, FamilySummary } from '../model/types';

export const FAMILY_SELECTION_STATUS = Object.freeze({
  /** The home chosen in an earlier run is being read and loaded. */
  RESTORING: 'restoring',
  EMPTY: 'empty',
  READY: 'ready',
  /** Another home is loading; none is shown. */
  SWITCHING: 'switching',
  /** The shown home is loading anew. */
  REFRESHING: 'refreshing',
  ERROR: 'error',
} as const satisfies Record<string, FamilySelectionStatus>);

/** Enough of a home to ask for it and to name it. */
export type FamilyReference = Pick<FamilySummary, 'pk' | 'name'>;

/** What a failure has to say: the service's text, or true when there is none. */
export type SelectionError = string | true | null;

/** Which home is on the screen, and how its choice stands. What is known of it is in the live home. */
export interface FamilySelection {
  /**
   * The home that screens show and act on: while the status is ready or refreshing, and from the start
   * on if the last run left something to show.
   */
  selectedFamily: FamilyReference | null;
  /** The home to choose first from a list: the one confirmed last, or stored in an earlier run. */
  preferredFamily: FamilyReference | null;
  /** While a home loads: the one to return to if that fails. */
  previousFamily: FamilyReference | null;
  /** The home that was asked for and is not there yet. It stays here for another try if no other is shown. */
  requestedFamily: FamilyReference | null;
  /** The home that somebody chose in vain, while the one before it stays. It stands until it is answered. */
  missedFamily: FamilyReference | null;
  status: FamilySelectionStatus;
  error: SelectionError;
  /** Names the operation that opened the selection; late answers carry an older one. */
  generation: number;
  /** Stays true from the first outcome on. */
  initialized: boolean;
}

/** Given out when a load begins, and asked for when it ends. */
export interface FamilySelectionTicket {
  readonly generation: number;
  readonly familyID: string;
  readonly previousFamily: FamilyReference | null;
}

type Identified = { pk?: unknown } | null | undefined;

export function familyID(family: Identified): string | null {
  return idText(family?.pk);
}

export const referenceTo = ({ pk, name }: FamilyReference): FamilyReference => ({ pk, name });

export function isValidFamily(family: unknown): family is FamilyReference {
  return typeof family === 'object' && familyID(family) !== null;
}

export function isSameFamily(a: Identified, b: Identified): boolean {
  return sameID(a?.pk, b?.pk);
}

/**
 * The home that was shown last. While another one loads it is still this one, so whoever follows it
 * sees no change of home when a switch fails.
 */
export function shownFamilyID(state: FamilySelection): string | null {
  return familyID(state.selectedFamily ?? state.previousFamily);
}

/** The home that people take to be open: the last on the screen, also in the run before, or the one asked for. */
export function homeInUse(state: FamilySelection): FamilyReference | null {
  const { selectedFamily, previousFamily, preferredFamily, requestedFamily } = state;
  return selectedFamily ?? previousFamily ?? preferredFamily ?? requestedFamily;
}

export function createFamilySelectionState(
  ofLastRun: FamilyReference | null = null,
): FamilySelection {
  return {
    selectedFamily: ofLastRun,
    preferredFamily: ofLastRun,
    previousFamily: null,
    requestedFamily: null,
    missedFamily: null,
    status: FAMILY_SELECTION_STATUS.RESTORING,
    error: null,
    generation: 0,
    initialized: false,
  };
}

/** Each step returns the very record it was given when it refuses. */

export function syncPanelFamilySelection(
  state: FamilySelection,
  family: FamilyReference | null,
  generation: number,
  force = false,
): FamilySelection {
  const homes = { selectedFamily: family, preferredFamily: family };
  if (!force && state.initialized && isSameFamily(state.selectedFamily, family)) {
    return { ...state, ...homes };
  }
  const status = family ? FAMILY_SELECTION_STATUS.READY : FAMILY_SELECTION_STATUS.ERROR;
  return { ...createFamilySelectionState(), ...homes, status, generation, initialized: true };
}

export function beginFamilySelection(
  state: FamilySelection,
  requested: FamilyReference,
  generation: number,
): FamilySelection {
  if (!isValidFamily(requested)) return state;
  const isReload = isSameFamily(state.selectedFamily, requested);
  return {
    ...state,
    selectedFamily: isReload ? state.selectedFamily : null,
    // A second switch while one is under way still returns to the home that was shown.
    previousFamily: state.selectedFamily ?? state.previousFamily,
    requestedFamily: requested,
    missedFamily: isReload ? state.missedFamily : null,
    status: isReload ? FAMILY_SELECTION_STATUS.REFRESHING : FAMILY_SELECTION_STATUS.SWITCHING,
    error: null,
    generation,
    initialized: true,
  };
}

export function completeFamilySelection(
  state: FamilySelection,
  ticket: FamilySelectionTicket | null,
  family: FamilyReference,
): FamilySelection {
  if (state.generation !== ticket?.generation || familyID(family) !== ticket.familyID) return state;
  return {
    ...state,
    selectedFamily: family,
    preferredFamily: family,
    previousFamily: null,
    requestedFamily: null,
    status: FAMILY_SELECTION_STATUS.READY,
    error: null,
    initialized: true,
  };
}

export function failFamilySelection(
  state: FamilySelection,
  ticket: FamilySelectionTicket | null,
  error: SelectionError = null,
  accessUnavailable = false,
): FamilySelection {
  if (state.generation !== ticket?.generation) return state;
  // The shown home may have been renewed while it reloaded: the newest copy stays.
  const shown = state.selectedFamily ?? state.previousFamily;
  const isLost = accessUnavailable && familyID(shown) === ticket.familyID;
  const fallback = isLost ? null : shown;
  const isOther = fallback !== null && familyID(fallback) !== ticket.familyID;
  return {
    ...state,
    selectedFamily: fallback,
    previousFamily: null,
    // Nothing asks for the other home again by itself, and nothing is wrong with the one that stays.
    ...(isOther
      ? { requestedFamily: null, missedFamily: state.requestedFamily, error: null }
      : { error: error ?? true }),
    status: fallback ? FAMILY_SELECTION_STATUS.READY : FAMILY_SELECTION_STATUS.ERROR,
    initialized: true,
  };
}

/** Nothing is selected and nothing is asked for. */
export function emptyFamilySelection(generation: number): FamilySelection {
  const status = FAMILY_SELECTION_STATUS.EMPTY;
  return { ...createFamilySelectionState(), status, generation, initialized: true };
}

/** The home on the screen stays as it was read before. */
export function cancelFamilyRefresh(state: FamilySelection, generation: number): FamilySelection {
  const status = FAMILY_SELECTION_STATUS.READY;
  return { ...state, previousFamily: null, requestedFamily: null, status, error: null, generation };
}

/** Drops a home that the user can no longer reach, but keeps its name for another try. */
export function dropSelectedFamily(
  state: FamilySelection,
  reference: FamilyReference,
  generation: number,
): FamilySelection {
  return {
    ...state,
    selectedFamily: null,
    previousFamily: null,
    preferredFamily: reference,
    requestedFamily: reference,
    status: FAMILY_SELECTION_STATUS.ERROR,
    error: true,
    generation,
  };
}
