import type { Family, ResourceId } from './types';

export const ACCESS_LEVEL = Object.freeze({ EDIT: 1, USE: 2, VIEW: 3, BLOCK: 4 } as const);
export type AccessLevel = (typeof ACCESS_LEVEL)[keyof typeof ACCESS_LEVEL];

export interface DeviceAccess {
  level: AccessLevel;
  known: boolean;
  canView: boolean;
  canUse: boolean;
  canEdit: boolean;
}

export type FamilySelectionStatus =
  'restoring' | 'empty' | 'ready' | 'switching' | 'refreshing' | 'error';

export interface DeviceAccessContext {
  registrationID: ResourceId | null;
  level?: number;
  ready: boolean;
  homeID?: ResourceId | null;
  /** The live selection, so that a moved device or a changed right counts at once. */
  getScope?: () => { selectedFamily: Family | null; status: FamilySelectionStatus };
}
