import { idText, sameID } from './records';
import type { DeviceAccessContext, Registration, Zone } from './types';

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

export function accessForLevel(level: unknown, ready = true): DeviceAccess {
  const known = isAccessLevel(level);
  const canEdit = level === ACCESS_LEVEL.EDIT;
  return {
    level: known ? level : ACCESS_LEVEL.BLOCK,
    known,
    canView: known && level !== ACCESS_LEVEL.BLOCK,
    canUse: ready && (canEdit || level === ACCESS_LEVEL.USE),
    canEdit: ready && canEdit,
  };
}

const noAccess = () => accessForLevel(undefined);

type Identified = Pick<Registration, 'pk'>;

function zoneHolds(zone: Zone | null | undefined, registration: Identified): boolean {
  return !!zone?.registrations?.some((entry) => sameID(entry.pk, registration.pk));
}

/** The zone's level alone decides; the home's own permission is not read. */
export function resolveDeviceAccess(
  registration: Identified,
  _homePermission: unknown,
  zone: Zone | null | undefined,
  ready = true,
): DeviceAccess {
  return zoneHolds(zone, registration)
    ? accessForLevel(zone?.permission?.level, ready)
    : noAccess();
}

export function createDeviceAccessContext(
  registration: Identified,
  _homePermission: unknown,
  zone: Zone | null | undefined,
  options: Partial<Pick<DeviceAccessContext, 'ready' | 'homeID' | 'getScope'>> = {},
): DeviceAccessContext {
  return {
    registrationID: zoneHolds(zone, registration) ? registration.pk : null,
    level: zone?.permission?.level,
    ready: options.ready !== false,
    homeID: options.homeID,
    getScope: options.getScope,
  };
}

/** What the user may do right now with a registration that carries its access context. */
export function deviceControlAccess(
  registration: Pick<Registration, 'pk' | '__accessContext'>,
): DeviceAccess {
  const context = registration.__accessContext;
  if (!context || !sameID(context.registrationID, registration.pk)) return noAccess();
  if (!context.getScope) return accessForLevel(context.level, context.ready);
  const { selectedFamily, status } = context.getScope();
  if (!sameID(selectedFamily?.pk, context.homeID)) return noAccess();
  const zone = selectedFamily?.zones.find((candidate) => zoneHolds(candidate, registration));
  return resolveDeviceAccess(registration, undefined, zone, status === 'ready');
}

/** Takes over the registration's own permission flags, or their absence. */
export function replaceDeviceAccessMetadata<T extends Partial<Registration>>(
  target: T,
  source: Partial<Registration>,
): T {
  const result = { ...target };
  delete result.permission;
  return Object.hasOwn(source, 'permission')
    ? { ...result, permission: source.permission }
    : result;
}

export function viewableZoneRegistrations(zone: Zone | null | undefined): Registration[] {
  if (!zone || !accessForLevel(zone.permission?.level).canView) return [];
  return zone.registrations.filter(({ pk }) => idText(pk) !== null);
}
