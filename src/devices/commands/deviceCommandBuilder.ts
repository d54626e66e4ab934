import { type CommandFields, commandFieldsOf, deviceKindOf } from '../../core/model/deviceKinds';
import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import { readFlag, readNumber } from '../tiles/deviceMetric';
import { isInRange } from './commandFields';
import { isManagementCommand } from './managementCommands';

export type BuiltCommand =
  | {
      ok: true;
      /** What goes to the device. */
      data: PlainRecord;
      /** What the device's report must show. */
      patch: PlainRecord;
    }
  | { ok: false; reason: 'unsupported' | 'invalid-command' | 'incomplete-state' };

/** Seconds; the device counts them in 32 bits. */
const LONGEST_TIMER = 2 ** 32 - 1;

export function isRemote(registration: Registration): boolean {
  return deviceKindOf(registration).keys !== undefined;
}

/** Where a remote says whether it has a code for the slot. */
export const slotKey = (slot: unknown) => `ch${String(slot)}`;

export function buildDeviceCommand(
  registration: Registration,
  channel: Channel,
  patch: PlainRecord = {},
): BuiltCommand {
  const kind = deviceKindOf(registration);
  const fields = commandFieldsOf(kind, channel.index);
  if (!fields) {
    return kind.sendsWholeRecord
      ? { ok: true, data: { ...channel.data, ...patch }, patch: { ...patch } }
      : { ok: false, reason: 'unsupported' };
  }
  const data = pickFields(fields, patch);
  if (!data) return { ok: false, reason: 'invalid-command' };
  if (kind.keys) {
    return 'pairing' in data && 'channel' in data
      ? { ok: true, data, patch: data }
      : { ok: false, reason: 'invalid-command' };
  }
  if (!deviceStateReady(registration, channel)) return { ok: false, reason: 'incomplete-state' };
  if (!kind.hasTimer || !Object.hasOwn(patch, 'duration')) {
    return { ok: true, data, patch: data };
  }
  const { duration } = patch;
  return isInRange({ min: 0, max: LONGEST_TIMER }, duration)
    ? { ok: true, data: { ...data, duration }, patch: data }
    : { ok: false, reason: 'invalid-command' };
}

/** Null when a value is out of range or nothing of the patch belongs to the device. */
function pickFields(fields: CommandFields, patch: PlainRecord): PlainRecord | null {
  const held = Object.entries(fields).filter(([name]) => Object.hasOwn(patch, name));
  if (held.length === 0 || !held.every(([name, field]) => isInRange(field, patch[name]))) {
    return null;
  }
  return Object.fromEntries(held.map(([name]) => [name, patch[name]]));
}

/** Whether the channel has reported enough to be commanded. */
export function deviceStateReady(registration: Registration, channel: Channel): boolean {
  const kind = deviceKindOf(registration);
  const fields = commandFieldsOf(kind, channel.index);
  if (kind.name === 'wcSwitch') return !!fields && wcChannelReady(registration, channel);
  if (!fields || kind.keys) return true;
  return Object.entries(fields).every(
    ([name, field]) =>
      Object.hasOwn(channel.data, name) && isInRange(field, channel.data[name], field.reportedMin),
  );
}

export function deviceCommandFeedbackMatches(
  registration: Registration,
  channel: Channel,
  payload: PlainRecord,
): boolean {
  if (!deviceStateReady(registration, channel)) return false;
  // The pulse ends by itself: what was sent never stays to be seen.
  if (isWcPulse(registration, channel.index)) return isOff(channel.data.value);
  const fields = commandFieldsOf(deviceKindOf(registration), channel.index) ?? {};
  return Object.entries(payload).every(([name, sent]) => {
    const reported = channel.data[name];
    const field = fields[name];
    if (field?.boolean) return isInRange(field, reported) && Number(reported) === Number(sent);
    // Where no table says which keys are flags, what was sent does: such a device answers true with 1.
    const isFlag = !field && typeof sent === 'boolean' && readNumber(reported) !== null;
    return isFlag ? readFlag(reported) === sent : reported === sent;
  });
}

/** Whether it sets nothing but levels, of which the last wish counts. */
export function isOfLevels(registration: Registration, patch: PlainRecord): boolean {
  const { levels = [] } = deviceKindOf(registration);
  return Object.keys(patch).every((key) => levels.includes(key));
}

/** Whether it stops something that moves, which can wait for nothing. */
export function stopsMovement(
  registration: Registration,
  { index }: Channel,
  patch: PlainRecord,
): boolean {
  const fields = commandFieldsOf(deviceKindOf(registration), index) ?? {};
  return (
    !isManagementCommand(registration, patch) &&
    Object.entries(patch).some(([key, value]) => fields[key]?.stopsAt?.some((at) => at === value))
  );
}

const isOff = (value: unknown) => value === 0 || value === false;
const isOnOrOff = (value: unknown) => isOff(value) || value === 1 || value === true;

/** The place of a channel among the outputs that the device always has. */
function outputIndex(registration: Registration, index: unknown): number | null {
  const { outputs = 0 } = deviceKindOf(registration);
  const number = typeof index === 'string' && /^\d$/.test(index) ? Number(index) : index;
  const isOutput = Number.isInteger(number) && Number(number) >= 0 && Number(number) < outputs;
  return isOutput ? Number(number) : null;
}

export function isWcSwitch(registration: Registration): boolean {
  return deviceKindOf(registration).name === 'wcSwitch';
}

export function isWcPulse(registration: Registration, index: unknown): boolean {
  return deviceKindOf(registration).pulses?.includes(Number(index)) ?? false;
}

export function wcChannelLayoutValid(registration: Registration): boolean {
  const channels = Object.values(registration.device.channels);
  const indices = new Set(channels.map(({ index }) => outputIndex(registration, index)));
  const { outputs } = deviceKindOf(registration);
  return channels.length === outputs && indices.size === outputs && !indices.has(null);
}

export function wcChannelReady(registration: Registration, channel: Channel): boolean {
  const index = outputIndex(registration, channel.index);
  return (
    isWcSwitch(registration) &&
    wcChannelLayoutValid(registration) &&
    index !== null &&
    (index === 1 || isOnOrOff(channel.data.value))
  );
}
