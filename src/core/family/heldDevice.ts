import { olderChannelVersion } from '../model/channelVersion';
import { deviceKindOf } from '../model/deviceKinds';
import {
  isAnotherDevice,
  mergeDeviceRegistration,
  normalizeRegistration,
  type RegistrationReport,
} from '../model/merge';
import { mergeRuleOf } from '../model/mergeRules';
import { applySettingsFeedback } from '../model/settings';
import type { Channel, Registration, ResourceId, Zone } from '../model/types';
import { keepSame } from '../shapes/keepSame';

/** The channels of which a live report has just told; empty for all other news. */
export type ToldChannels = ReadonlySet<number>;

/** One device of the live home, with the moments of what was told of it. */
export interface HeldDevice {
  readonly registration: Registration;
  readonly zonePK: ResourceId;
  /** The moment in which its last reply was asked for; `EARLIER` for what an earlier run left. */
  readonly repliedAt: number;
  /** The moment of the last live news, by field: `name`, `device.is_online`, `channel.0`. */
  readonly toldAt: ReadonlyMap<string, number>;
}

/** Before the first moment. */
export const EARLIER = 0;

const NEVER: ReadonlyMap<string, number> = new Map();

/** A device of which nothing was told but one reply. */
export function heldSince(
  repliedAt: number,
  registration: Registration,
  zonePK: ResourceId,
): HeldDevice {
  return { registration, zonePK, repliedAt, toldAt: NEVER };
}

/** What is known of a device after a reply that was asked for at that moment. */
export function afterReply(
  held: HeldDevice | undefined,
  reply: Registration,
  { pk: zonePK, name }: Zone,
  askedAt: number,
): HeldDevice {
  if (held && held.repliedAt > askedAt) return held;
  const listed = { ...reply, zone: { pk: zonePK, name } };
  if (!held || isAnotherDevice(held.registration, reply)) {
    return heldSince(askedAt, normalizeRegistration(listed), zonePK);
  }
  const { registration, toldAt } = held;
  const toldSince = (field: string) => (toldAt.get(field) ?? 0) > askedAt;
  const channels = Object.values(listed.device.channels).filter(
    (channel) => !toldSince(`channel.${channel.index}`) || isNewerChannel(registration, channel),
  );
  const news = { ...listed, pk: registration.pk, device: { ...listed.device, channels } };
  const { permission: _, ...merged } = mergeDeviceRegistration(registration, news);
  const next = {
    ...merged,
    // A reply without rights takes them away.
    ...(Object.hasOwn(reply, 'permission') && { permission: reply.permission }),
    ...pick(registration, toldSince),
    device: {
      ...merged.device,
      ...pick(registration.device, (field) => toldSince(`device.${field}`)),
    },
  };
  const latest = keepSame(registration, applyRule(registration, news, next));
  return { registration: latest, zonePK, repliedAt: askedAt, toldAt };
}

/** What is known after a live report. Null when it comes from a device that has been replaced. */
export function afterReport(
  held: HeldDevice,
  report: RegistrationReport,
  moment: number,
): { held: HeldDevice; told: ToldChannels } | null {
  const { registration, toldAt } = held;
  if (isAnotherDevice(registration, report)) return null;
  const { pk: _pk, family: _family, zone: _zone, device, ...fields } = report;
  const told = new Set<number>();
  // A report without a device tells of rights at most.
  const news = device ? { ...fields, device } : pick(fields, (field) => field === 'permission');
  const merged = { ...registration, permission: news.permission ?? registration.permission };
  const next = device ? mergeDeviceRegistration(merged, news, told) : merged;
  const ruled = applyRule(registration, news, next);
  // A channel that the rule has put back as it was does not count as told.
  told.forEach((index) => {
    if (channelOf(ruled, index) === channelOf(registration, index)) told.delete(index);
  });
  const since = noteNews(toldAt, news, told, moment);
  return { held: { ...held, registration: ruled, toldAt: since }, told };
}

/** What is known after the device reported its settings. The same record when they are the same. */
export function afterSettings(held: HeldDevice, settings: unknown, moment: number): HeldDevice {
  const registration = applySettingsFeedback(held.registration, settings);
  if (registration === held.registration) return held;
  return { ...held, registration, toldAt: new Map(held.toldAt).set('device.settings', moment) };
}

function isNewerChannel(held: Registration, { index, version }: Channel): boolean {
  return olderChannelVersion(channelOf(held, index)?.version, version);
}

function channelOf({ device }: Registration, index: unknown): Channel | undefined {
  return Object.values(device.channels).find((channel) => channel.index === index);
}

function applyRule(held: Registration, news: RegistrationReport, merged: Registration) {
  return mergeRuleOf(deviceKindOf(merged).name)?.(held, news, merged) ?? merged;
}

function noteNews(
  toldAt: ReadonlyMap<string, number>,
  { device, ...fields }: RegistrationReport,
  channels: ToldChannels,
  moment: number,
): ReadonlyMap<string, number> {
  const next = new Map(toldAt);
  Object.keys(fields).forEach((field) => next.set(field, moment));
  Object.keys(device ?? {}).forEach((field) => next.set(`device.${field}`, moment));
  channels.forEach((index) => next.set(`channel.${index}`, moment));
  // Channels have moments of their own.
  next.delete('device.channels');
  return next;
}

function pick<T extends object>(record: T, isWanted: (field: string) => boolean): Partial<T> {
  const result: Partial<T> = { ...record };
  for (const field in result) if (!isWanted(field)) delete result[field];
  return result;
}
