import type { RegistrationUpdateBody } from '../../core/api/endpoints/registrationApi';
import type { Overwrite } from '../../core/api/lostReply';
import { deviceKindOf } from '../../core/model/deviceKinds';
import { sameID } from '../../core/model/records';
import type { Registration, ResourceId } from '../../core/model/types';
import { channelDisplayName } from '../../devices/tiles/channelDisplayName';

export interface ZoneChoice {
  pk: ResourceId;
  name: string;
}

/** A field for each channel stands beside these: `channel_0` and on. */
export type RegistrationValues = Record<string, unknown> & {
  name: string;
  zone: ZoneChoice | null;
};

export const channelFieldName = (index: number) => `channel_${index}`;

/** The channels whose names people see, by number. A gateway shows its datapoints by title instead. */
export function sortedChannels(registration: Registration): { index: number; name?: string }[] {
  const { device } = registration;
  if (deviceKindOf(registration).name === 'modbus') return [];
  return Object.values(device.channels)
    .flatMap(({ index, name }) => (Number.isFinite(index) ? [{ index: Number(index), name }] : []))
    .sort((a, b) => a.index - b.index);
}

export function editableRegistrationPermissions({ permission }: Registration) {
  return {
    canEditName: permission?.edit === true,
    canEditChannels: permission?.edit_channels === true,
    canEditZone: permission?.edit_zone === true,
  };
}

export function buildInitialRegistrationValues(registration: Registration): RegistrationValues {
  const { name, zone } = registration;
  const channels = sortedChannels(registration).map((channel) => [
    channelFieldName(channel.index),
    channelDisplayName(channel),
  ]);
  return {
    ...Object.fromEntries(channels),
    name,
    zone: zone ? { pk: zone.pk, name: zone.name ?? '' } : null,
  };
}

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** What was changed in the form, as the service takes it. */
export const registrationChange = (
  initial: RegistrationValues,
  values: RegistrationValues,
): Overwrite<Registration, RegistrationUpdateBody> => ({
  over: (now) => buildRegistrationUpdatePayload(now, initial, values),
  isIn(now) {
    const body = buildRegistrationUpdatePayload(now, initial, values);
    const nameOf = (index: number) =>
      sortedChannels(now).find((channel) => channel.index === index)?.name;
    return (
      now.name === body?.name &&
      sameID(now.zone?.pk, body.zone_pk) &&
      (body.channels ?? []).every(({ index, name }) => nameOf(index) === name)
    );
  },
});

/**
 * What was changed in the form, over the device as it is now: somebody else may have renamed or moved
 * it meanwhile. Null when nothing may be changed.
 */
export function buildRegistrationUpdatePayload(
  registration: Registration,
  initial: RegistrationValues,
  values: RegistrationValues,
): RegistrationUpdateBody | null {
  const { canEditName, canEditChannels, canEditZone } =
    editableRegistrationPermissions(registration);
  const zone =
    canEditZone && values.zone?.pk !== initial.zone?.pk ? values.zone : registration.zone;
  if (!zone || !(canEditName || canEditChannels || canEditZone)) return null;
  const isChanged = (field: string) => trimmed(values[field]) !== trimmed(initial[field]);
  const channels = sortedChannels(registration)
    .filter(({ index }) => canEditChannels && isChanged(channelFieldName(index)))
    .map(({ index }) => ({ index, name: trimmed(values[channelFieldName(index)]) }));
  return {
    name: trimmed(canEditName && isChanged('name') ? values.name : registration.name),
    zone_pk: zone.pk,
    ...(channels.length > 0 && { channels }),
  };
}
