import { channelVersion, olderChannelVersion } from './channelVersion';
import { idText, isPlainRecord, sameID } from './records';
import { settingsUIType } from './settings';
import type { Channel, ChannelContainer, Device, Family, PlainRecord, Registration } from './types';

/** What the service tells of an installed device when it changes: any part of the registration. */
export type RegistrationReport = Partial<Omit<Registration, 'device'>> & {
  device?: Partial<Device>;
};

/** As the service may send a channel: older forms hold state outside `data`. */
type RawChannel = Channel & { value?: unknown; schema?: unknown };

/** The cooler: its channels have no single value. */
const COOLER = 5;

/** Which live report produced a channel. Weak, so that no receipt keeps a channel alive. */
const receipts = new WeakMap<object, number>();
let lastReceipt = 0;

/** Grows with every channel taken from a live report; 0 for a channel that none produced. */
export function channelReportReceipt(channel: Channel | null | undefined): number {
  return (channel && receipts.get(channel)) || 0;
}

function withReceipt(channel: Channel, receipt: number): Channel {
  if (receipt) receipts.set(channel, receipt);
  return channel;
}

function channelIndex(value: unknown): number | null {
  const index = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  return typeof index === 'number' && Number.isSafeInteger(index) && index >= 0 ? index : null;
}

export function normalizeChannel(channel: RawChannel, uiType?: number): Channel {
  if (!isPlainRecord(channel)) return channel;
  const data = isPlainRecord(channel.data) ? { ...channel.data } : {};
  const result: RawChannel = { ...channel, data };
  delete result.value;
  if (typeof result.name !== 'string') delete result.name;
  const index = channelIndex(channel.index);
  if (index !== null) result.index = index;
  if (uiType === COOLER) {
    delete result.schema;
    delete data['value'];
    delete data['schema'];
  }
  return withReceipt(result, channelReportReceipt(channel));
}

/** A list stays a list and a keyed record a keyed record. */
export function normalizeChannels(channels: readonly Channel[], uiType?: number): Channel[];
export function normalizeChannels(channels: ChannelContainer, uiType?: number): ChannelContainer;
export function normalizeChannels(channels: ChannelContainer, uiType?: number): ChannelContainer {
  if (isList(channels)) return channels.map((channel) => normalizeChannel(channel, uiType));
  if (!isPlainRecord(channels)) return channels;
  return Object.fromEntries(
    Object.entries(channels).map(([key, channel]) => [key, normalizeChannel(channel, uiType)]),
  );
}

function isList(channels: ChannelContainer | undefined): channels is readonly Channel[] {
  return Array.isArray(channels);
}

export function normalizeRegistration(registration: Registration): Registration {
  if (!registration.device) return registration;
  const channels = normalizeChannels(registration.device.channels, settingsUIType(registration));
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

interface MergeOptions {
  /** The report is a live one: its channels get receipts. */
  fresh?: boolean;
}

/**
 * The held registration with a report laid over it, channel by channel and never backwards in
 * version. Channels that the report does not touch stay the same objects.
 */
export function mergeDeviceRegistration(
  current: Registration,
  report: RegistrationReport,
  options?: MergeOptions,
): Registration;
export function mergeDeviceRegistration(
  current: Registration | null | undefined,
  report: Registration,
  options?: MergeOptions,
): Registration;
export function mergeDeviceRegistration(
  current: Registration | null | undefined,
  report: RegistrationReport,
  { fresh = false }: MergeOptions = {},
): RegistrationReport {
  if (!report.device) return current ?? report;
  const held = current && !isAnotherDevice(current, report) ? current : null;
  const device = { ...held?.device, ...report.device };
  const channels = mergeChannels(held?.device.channels ?? [], report.device.channels ?? [], {
    uiType: settingsUIType({ device }),
    fresh,
  });
  return {
    ...held,
    ...report,
    name: textName(report.name, current?.name),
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
  uiType: number;
  fresh: boolean;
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
    slots.set(key, channel);
    keys.set(index, key);
  }
  return isList(held) ? [...slots.values()] : Object.fromEntries(slots);
}

/** Null when the report changes nothing. */
function mergeChannel(
  held: Channel | undefined,
  report: RawChannel,
  { uiType, fresh }: ChannelMerge,
): Channel | null {
  if (!Object.hasOwn(report, 'data')) return held ? describeChannel(held, report, uiType) : null;
  if (!isPlainRecord(report.data)) return null;
  const version = report.version ?? null;
  if (version !== null && channelVersion(version) === null) return null;
  if (olderChannelVersion(version, held?.version)) return null;
  const channel = normalizeChannel(
    { ...held, ...report, version: version ?? held?.version },
    uiType,
  );
  return withReceipt(channel, fresh ? (lastReceipt += 1) : channelReportReceipt(report));
}

/** A report without data renames or relabels; state, version and receipt stay. */
function describeChannel(held: Channel, report: RawChannel, uiType: number): Channel {
  const { version: _version, value: _value, schema: _schema, ...description } = report;
  const described = normalizeChannel({ ...held, ...description, data: held.data }, uiType);
  return withReceipt(described, channelReportReceipt(held));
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
