import { idText, isPlainRecord, sameID } from '../../core/model/records';
import type { Family, FamilySelectionStatus, Registration } from '../../core/model/types';

/** What a card knows of itself and its surroundings at this moment. */
export interface DeviceMenuInput {
  /** As the card shows it, with its access context. */
  registration: Registration;
  family: Pick<Family, 'pk'> | null | undefined;
  sessionGeneration: number;
  familyGeneration: number;
  selectedFamilyID: unknown;
  familyStatus: FamilySelectionStatus;
  panelEnabled: boolean;
  policyGeneration: number;
  /** The card may use its menu now. */
  active: boolean;
}

/** Changes with everything of the registration that the menu depends on. */
export function deviceMenuMetadataKey(registration: Registration): string {
  const { pk, name, family, zone, permission, device, __accessContext: context } = registration;
  return JSON.stringify([
    idText(pk),
    name,
    idText(family?.pk),
    idText(zone?.pk),
    zone?.name,
    permission,
    device.is_online,
    context && [context.registrationID, context.level, context.ready, context.homeID],
  ]);
}

/** Changes when what was loaded for the menu no longer counts. */
export function deviceMenuOwnerKey(input: DeviceMenuInput): string {
  return JSON.stringify([
    idText(input.registration.pk),
    idText(input.family?.pk),
    input.sessionGeneration,
    input.familyGeneration,
    input.selectedFamilyID,
    input.familyStatus,
    input.panelEnabled,
    input.policyGeneration,
    input.active,
    deviceMenuMetadataKey(input.registration),
  ]);
}

/** Whether the service's answer is about this device and whole enough for the screens behind the menu. */
export function validDeviceMenuDetail(
  detail: unknown,
  { registration, family }: Pick<DeviceMenuInput, 'registration' | 'family'>,
): detail is Registration {
  if (!isPlainRecord(detail) || !isPlainRecord(detail['device'])) return false;
  const { product, settings, company } = detail['device'];
  const home = detail['family'];
  return (
    sameID(detail['pk'], registration.pk) &&
    typeof detail['name'] === 'string' &&
    isPlainRecord(product) &&
    typeof product['name'] === 'string' &&
    isPlainRecord(settings) &&
    isPlainRecord(company) &&
    (!detail['permission'] || isPlainRecord(detail['permission'])) &&
    (!home || (isPlainRecord(home) && sameID(home['pk'], family?.pk)))
  );
}

/** A right that either side denies is denied, and a device that either side calls offline is offline. */
export function mergeDeviceMenuDetail(
  { registration: held, family }: Pick<DeviceMenuInput, 'registration' | 'family'>,
  detail: Registration,
): Registration {
  const denied = Object.entries(held.permission ?? {}).filter(([, flag]) => flag === false);
  const isOffline = [held, detail].some(({ device }) => isFalse(device.is_online));
  const online = detail.device.is_online ?? held.device.is_online;
  return {
    ...held,
    ...detail,
    permission: { ...detail.permission, ...Object.fromEntries(denied) },
    device: { ...detail.device, is_online: !isOffline && online },
    family: detail.family ?? family ?? undefined,
    zone: detail.zone ?? held.zone,
  };
}

const isFalse = (flag: unknown) => flag === false || flag === 0;
