import type { Registration, Zone } from './types';

export const ACCESS_LEVEL = Object.freeze({ EDIT: 1, USE: 2, VIEW: 3, BLOCK: 4 } as const);
export type AccessLevel = (typeof ACCESS_LEVEL)[keyof typeof ACCESS_LEVEL];

export interface DeviceAccess {
  /** BLOCK when the level is not known. */
  level: AccessLevel;
  known: boolean;
  /** Holds also while the home is loading; the other two do not. */
  canView: boolean;
  canUse: boolean;
  canEdit: boolean;
}

const LEVELS: ReadonlySet<unknown> = new Set(Object.values(ACCESS_LEVEL));

export function isAccessLevel(value: unknown): value is AccessLevel {
  return LEVELS.has(value);
}

/** One record for each case, so that who compares by identity sees no change where there is none. */
const granted = new Map<string, DeviceAccess>();

export function accessForLevel(level: unknown, ready = true): DeviceAccess {
  const known = isAccessLevel(level) ? level : null;
  const key = `${known} ${ready}`;
  const access = granted.get(key) ?? describeAccess(known, ready);
  granted.set(key, access);
  return access;
}

function describeAccess(level: AccessLevel | null, ready: boolean): DeviceAccess {
  const canEdit = level === ACCESS_LEVEL.EDIT;
  return Object.freeze({
    level: level ?? ACCESS_LEVEL.BLOCK,
    known: level !== null,
    canView: level !== null && level !== ACCESS_LEVEL.BLOCK,
    canUse: ready && (canEdit || level === ACCESS_LEVEL.USE),
    canEdit: ready && canEdit,
  });
}

export function viewableZoneRegistrations(zone: Zone | null | undefined): readonly Registration[] {
  return zone && accessForLevel(zone.permission?.level).canView ? zone.registrations : [];
}
