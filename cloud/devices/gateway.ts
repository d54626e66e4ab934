import { randomUUID } from 'node:crypto';
import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed } from '../records.ts';
import type { Command } from './accept.ts';
import { PLAIN } from './gatewayPoints.ts';
import { change, later } from './reports.ts';

const UUID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;
const DIGITS = /^-?\d+$/;
const TRIGGERED = ['button', 'command', 'pulse'];
const MOST_TEXT_BYTES = 32;
const STEP_MS = 300;
const STEPS = ['accepted', 'pending', 'verified'];

/** What changes from moment to moment; every other key describes the datapoint. */
const STATE_KEYS = ['value', 'quality', 'online', 'sampled_at', 'error', 'write'];

export function takeGatewayCommand(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  { data }: Command,
): string | void {
  const { action, datapoint_id: id, request_id: request } = data;
  if (action !== 'write' && action !== 'trigger') return 'unknown action';
  // A removed datapoint keeps its name and takes nothing, not even the news of a failure.
  if (channel.data.enabled !== true || channel.data.datapoint_id !== id) return 'no such datapoint';
  if (request !== undefined && !(typeof request === 'string' && UUID.test(request))) {
    return 'request_id malformed';
  }
  const problem = objection(installed, channel.data, data);
  // Scenes name no request, so nobody waits for an answer.
  if (request === undefined)
    return problem ?? set(cloud, installed, channel, written(channel.data, data), {});
  const answer = (status: string, error?: string) => ({
    write: {
      request_id: request,
      status,
      ...(error !== undefined && { error: cloud.world.say(error) }),
    },
  });
  if (problem) return change(cloud, installed, channel, answer('failed', problem));
  return walk(cloud, installed, channel, data, answer);
}

type Answer = (status: string, error?: string) => ChannelData;

function walk(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  data: ChannelData,
  answer: Answer,
) {
  const {
    write: steps = STEPS,
    error = 'The device refused the value',
    stepMs = STEP_MS,
  } = installed.conduct.outcome;
  const take = (at: number) => {
    const status = steps[at];
    if (status === undefined) return;
    const value = status === 'verified' ? written(channel.data, data) : {};
    set(cloud, installed, channel, value, answer(status, status === 'failed' ? error : undefined));
    later(cloud, installed, `write ${String(data.request_id)}`, stepMs, () => take(at + 1));
  };
  take(0);
}

function set(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  value: ChannelData,
  feedback: ChannelData,
) {
  const sampled = 'value' in value && { sampled_at: Math.floor(cloud.clock.now() / 1000) };
  change(cloud, installed, channel, { ...value, ...sampled, ...feedback });
}

/** Large integers come as digits and are kept as numbers; a text stays a text. */
function written({ widget }: ChannelData, { action, value }: ChannelData): ChannelData {
  if (action === 'trigger') return {};
  const isLarge = typeof value === 'string' && DIGITS.test(value) && !isSafe(value);
  return { value: isLarge && widget !== 'text' ? BigInt(value) : value };
}

function isSafe(digits: string): boolean {
  return Number.isSafeInteger(Number(digits));
}

/** Why the datapoint does not take this, or undefined. */
function objection(installed: Installed, point: ChannelData, sent: ChannelData) {
  if (installed.settings.lock === 1) return 'The gateway is locked';
  if (point.writable !== true) return 'The datapoint is read-only';
  if (point.online !== true) return 'The datapoint is offline';
  const triggered = TRIGGERED.includes(String(point.widget));
  if (triggered !== (sent.action === 'trigger')) return 'The datapoint does not take this command';
  return triggered || takes(point, sent.value) ? undefined : 'The value is not allowed';
}

function takes(point: ChannelData, value: unknown): boolean {
  switch (point.widget) {
    case 'boolean':
      return typeof value === 'boolean';
    case 'select':
      return Array.isArray(point.options) && point.options.some((entry) => entry.value === value);
    case 'text':
      return typeof value === 'string' && Buffer.byteLength(value) <= MOST_TEXT_BYTES;
    default:
      return takesNumber(point, value);
  }
}

function takesNumber({ value: held, minimum, maximum }: ChannelData, value: unknown): boolean {
  // Counters that pass 2^53 are written in digits, also when they start anew from 0.
  const isCounter = typeof held === 'bigint' || typeof held === 'string';
  const isNumber =
    typeof value === 'string'
      ? DIGITS.test(value) && (isCounter || !isSafe(value))
      : typeof value === 'bigint' || Number.isFinite(value);
  const number = Number(value);
  return (
    isNumber &&
    !(typeof minimum === 'number' && number < minimum) &&
    !(typeof maximum === 'number' && number > maximum)
  );
}

/** What a datapoint may lack. */
const OPTIONAL_KEYS = ['minimum', 'maximum', 'step', 'sampled_at', 'error', 'write'];

/**
 * A change by hand. One that touches the description raises its revision; null takes an optional
 * key away, and `enabled` makes a datapoint of a slot that has none.
 */
export function reconfigure(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  patch: ChannelData,
) {
  const revision = Number(channel.data.revision ?? 0) + 1;
  if (patch.enabled === true && channel.data.enabled !== true) {
    const name = `point_${channel.index}`;
    channel.data = { ...PLAIN, datapoint_id: randomUUID(), key: name, title: name };
  }
  const gone = OPTIONAL_KEYS.filter((key) => patch[key] === null);
  channel.data = without(channel.data, gone);
  const news = without(patch, gone);
  const describes = Object.keys(patch).some((key) => !STATE_KEYS.includes(key));
  if (!describes) return change(cloud, installed, channel, news);
  channel.described = channel.version + 1n;
  if (patch.enabled !== false) return change(cloud, installed, channel, { revision, ...news });
  // A removed datapoint keeps its name and nothing else.
  const { kind, schema, datapoint_id } = channel.data;
  channel.data = { kind, schema, configured: false, enabled: false, datapoint_id };
  return change(cloud, installed, channel, { revision });
}

function without(data: ChannelData, gone: readonly string[]): ChannelData {
  return Object.fromEntries(Object.entries(data).filter(([key]) => !gone.includes(key)));
}
