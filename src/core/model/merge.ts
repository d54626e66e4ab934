import { channelVersion, olderChannelVersion } from './channelVersion';
import { type DeviceKindName, deviceKindOf } from './deviceKinds';
import { idText, isPlainRecord, sameID } from './records';
import type { Channel, ChannelContainer, Device, Family, PlainRecord, Registration } from './types';

/** What the service tells of an installed device when it changes: any part of the registration. */
export type RegistrationReport = Partial<Omit<Registration, 'device'>> & {
  device?: Partial<Device>;
};

/** As the service may send a channel: older forms hold state outside `data`. */
type RawChannel = Channel & { value?: unknown; schema?: unknown };

function channelIndex(value: unknown): number | null {
  const index = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  return typeof index === 'number' && Number.isSafeInteger(index) && index >= 0 ? index : null;
}

export function normalizeChannel(channel: RawChannel, kind?: DeviceKindName): Channel {
  if (!isPlainRecord(channel)) return channel;
  const data = isPlainRecord(channel.data) ? { ...channel.data } : {};
  const result: RawChannel = { ...channel, data };
  delete result.value;
  if (typeof result.name !== 'string') delete result.name;
  const index = channelIndex(channel.index);
  if (index !== null) result.index = index;
  // The channels of a cooler have no single value.
  if (kind === 'cooler') {
    delete result.schema;
    delete data['value'];
    delete data['schema'];
  }
  return result;
}

/** A list stays a list and a keyed record a keyed record. */
export function normalizeChannels(channels: readonly Channel[], kind?: DeviceKindName): Channel[];
export function normalizeChannels(
  channels: ChannelContainer,
  kind?: DeviceKindName,
): ChannelContainer;
export function normalizeChannels(
  channels: ChannelContainer,
  kind?: DeviceKindName,
): ChannelContainer {
  if (isList(channels)) return channels.map((channel) => normalizeChannel(channel, kind));
  if (!isPlainRecord(channels)) return channels;
  return Object.fromEntries(
    Object.entries(channels).map(([key, channel]) => [key, normalizeChannel(channel, kind)]),
  );
}

function isList(channels: ChannelContainer | undefined): channels is readonly Channel[] {
  return Array.isArray(channels);
}

export function normalizeRegistration(registration: Registration): Registration {
  if (!registration.device) return registration;
  const channels = normalizeChannels(registration.device.channels, deviceKindOf(registration).name);
  return {
    ...registration,
    name: textName(registration.name),
    device: { ...registration.device, channels },
  };
}

/** A name that is no text would break the screen that shows it. */
function textName(name: unknown, fallback = ''): string {
  return typeof name === 'string' ? name : fallback;
}

export function normalizeFamilyDeep(family: Family): Family {
  if (!Array.isArray(family.zones)) return family;
  return {
    ...family,
    zones: family.zones.map((zone) => ({
      ...zone,
      registrations: zone.registrations.map(normalizeRegistration),
    })),
  };
}

/** Collects the channels whose state the report told. */
type ToldChannels = Set<number>;

/**
 * The held registration with a report laid over it, channel by channel and never backwards in
 * version. Channels that the report does not touch stay the same objects.
 */
export function mergeDeviceRegistration(
  current: Registration,
  report: RegistrationReport,
  told?: ToldChannels,
): Registration {
  if (!report.device) return current;
  const device = { ...current.device, ...report.device };
  const channels = mergeChannels(current.device.channels, report.device.channels ?? [], {
    kind: deviceKindOf({ device }).name,
    told,
  });
  return {
    ...current,
    ...report,
    name: textName(report.name, current.name),
    device: { ...device, channels },
  };
}

interface Identified {
  pk?: unknown;
  device?: { pk?: unknown; device_id?: unknown };
}

/** True for news of a device that was replaced. What one side does not tell counts as the same. */
export function isAnotherDevice(held: Identified, report: Identified): boolean {
  const pairs = [
    [held.pk, report.pk],
    [held.device?.pk, report.device?.pk],
    [held.device?.device_id, report.device?.device_id],
  ];
  return pairs.some(([a, b]) => idText(a) !== null && idText(b) !== null && !sameID(a, b));
}

interface ChannelMerge {
  kind: DeviceKindName;
  told: ToldChannels | undefined;
}

function mergeChannels(
  held: ChannelContainer,
  reported: ChannelContainer,
  merge: ChannelMerge,
): ChannelContainer {
  const slots = new Map(Object.entries(held));
  const keys = new Map<number | null, string>();
  slots.forEach((channel, key) => {
    const index = channelIndex(channel.index);
    if (!keys.has(index)) keys.set(index, key);
  });
  for (const [reportedKey, report] of Object.entries(reported)) {
    const index = isPlainRecord(report) ? channelIndex(report.index) : null;
    if (index === null) continue;
    // Another channel may hold the reported key: a new one must not take its place.
    const key = keys.get(index) ?? (slots.has(reportedKey) ? `#${index}` : reportedKey);
    const channel = mergeChannel(slots.get(key), report, merge);
    if (!channel) continue;
    if (Object.hasOwn(report, 'data')) merge.told?.add(index);
    slots.set(key, channel);
    keys.set(index, key);
  }
  return isList(held) ? [...slots.values()] : Object.fromEntries(slots);
}

/** Null when the report changes nothing. */
function mergeChannel(
  held: Channel | undefined,
  report: RawChannel,
  { kind }: ChannelMerge,
): Channel | null {
  if (!Object.hasOwn(report, 'data')) return held ? describeChannel(held, report, kind) : null;
  if (!isPlainRecord(report.data)) return null;
  const version = report.version ?? null;
  if (version !== null && channelVersion(version) === null) return null;
  if (olderChannelVersion(version, held?.version)) return null;
  return normalizeChannel({ ...held, ...report, version: version ?? held?.version }, kind);
}

/** A report without data renames or relabels; state and version stay. */
function describeChannel(held: Channel, report: RawChannel, kind: DeviceKindName): Channel {
  const { version: _version, value: _value, schema: _schema, ...description } = report;
  return normalizeChannel({ ...held, ...description, data: held.data }, kind);
}

/** The channel's own `value`, whatever it holds, or the fallback when it has none. */
export function channelValue(channel: Channel | null | undefined, fallback?: unknown): unknown {
  const data = channel?.data;
  return isPlainRecord(data) && Object.hasOwn(data, 'value') ? data['value'] : fallback;
}

export function mergeChannelData(channel: Channel | null | undefined, patch: unknown): Channel {
  const result = normalizeChannel(channel ?? { data: {} });
  return isPlainRecord(patch)
    ? Object.assign(result, { data: { ...result.data, ...patch } })
    : result;
}

/** True when the channel's data hold every field of the patch, strictly equal. */
export function channelPatchMatches(channel: Channel | null | undefined, patch: unknown): boolean {
  const data: PlainRecord = isPlainRecord(channel?.data) ? channel.data : {};
  return Object.entries(isPlainRecord(patch) ? patch : {}).every(
    ([key, value]) => data[key] === value,
  );
}

export function channelPatchAcknowledged(
  channel: Channel | null | undefined,
  patch: unknown,
  confirmed = false,
): boolean {
  return confirmed && channelPatchMatches(channel, patch);
}
