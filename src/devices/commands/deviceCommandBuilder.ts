import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import {
  BATHROOM_SWITCH,
  type CommandFields,
  fieldsFor,
  isBathroomIndex,
  isInRange,
} from './commandFields';

export type BuiltCommand =
  | {
      ok: true;
      /** What goes to the device. */
      data: PlainRecord;
      /** What the device's report must show. */
      patch: PlainRecord;
    }
  | { ok: false; reason: 'unsupported' | 'invalid-command' | 'incomplete-state' };

const HOTEL_ROOMS = new Set([25, 27]);
const REMOTES = new Set([11, 22]);
const TIMED_OUTLETS = new Set([0, 8, 19]);
/** Seconds; the device counts them in 32 bits. */
const LONGEST_TIMER = 2 ** 32 - 1;

export function deviceType(registration: Registration): number {
  return Number(registration.device.ui_type ?? registration.device.product?.ui_type);
}

export function isRemote(registration: Registration): boolean {
  return REMOTES.has(deviceType(registration));
}

export function buildDeviceCommand(
  registration: Registration,
  channel: Channel,
  patch: PlainRecord = {},
): BuiltCommand {
  const type = deviceType(registration);
  const fields = fieldsFor(type, channel.index);
  if (!fields) {
    return HOTEL_ROOMS.has(type)
      ? { ok: true, data: { ...channel.data, ...patch }, patch: { ...patch } }
      : { ok: false, reason: 'unsupported' };
  }
  const data = pickFields(fields, patch);
  if (!data) return { ok: false, reason: 'invalid-command' };
  if (REMOTES.has(type)) {
    return 'pairing' in data && 'channel' in data
      ? { ok: true, data, patch: data }
      : { ok: false, reason: 'invalid-command' };
  }
  if (!deviceStateReady(registration, channel)) return { ok: false, reason: 'incomplete-state' };
  if (!TIMED_OUTLETS.has(type) || !Object.hasOwn(patch, 'duration')) {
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
  const type = deviceType(registration);
  const fields = fieldsFor(type, channel.index);
  if (type === BATHROOM_SWITCH) return !!fields && wcChannelReady(registration, channel);
  if (!fields || REMOTES.has(type)) return true;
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
  const fields = fieldsFor(deviceType(registration), channel.index) ?? {};
  return Object.entries(payload).every(([name, sent]) => {
    const reported = channel.data[name];
    const field = fields[name];
    return field?.boolean
      ? isInRange(field, reported) && Number(reported) === Number(sent)
      : reported === sent;
  });
}

const isOff = (value: unknown) => value === 0 || value === false;
const isOnOrOff = (value: unknown) => isOff(value) || value === 1 || value === true;

function wcIndex(index: unknown): number | null {
  const number = typeof index === 'string' && /^[0-3]$/.test(index) ? Number(index) : index;
  return isBathroomIndex(number) ? number : null;
}

export function isWcSwitch(registration: Registration): boolean {
  return deviceType(registration) === BATHROOM_SWITCH;
}

export function isWcPulse(registration: Registration, index: unknown): boolean {
  return isWcSwitch(registration) && wcIndex(index) === 1;
}

export function wcChannelLayoutValid(registration: Registration): boolean {
  const indices = Object.values(registration.device.channels).map(({ index }) => wcIndex(index));
  return indices.length === 4 && !indices.includes(null) && new Set(indices).size === 4;
}

export function wcChannelReady(registration: Registration, channel: Channel): boolean {
  const index = wcIndex(channel.index);
  return (
    isWcSwitch(registration) &&
    wcChannelLayoutValid(registration) &&
    index !== null &&
    (index === 1 || isOnOrOff(channel.data.value))
  );
}
