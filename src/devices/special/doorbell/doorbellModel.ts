import type { MergeRule } from '../../../core/model/mergeRules';
import type { Channel, PlainRecord } from '../../../core/model/types';
import { isPlainRecord } from '../../../core/model/records';
import { toAsciiDigits } from '../../../i18n/digits';
import { mendChannelZero } from '../channelZero';

/** These fields, and those below, stand in the order of the screen, which patches keep. */
export const DOORBELL_BRIGHTNESS_KEYS = Object.freeze([
  'free_brightness',
  'welcome_brightness',
  'trigger_brightness',
] as const);
export const DOORBELL_DISTANCE_KEYS = Object.freeze([
  'trigger_distance_mm',
  'welcome_distance_mm',
] as const);
export const DOORBELL_CONFIG_KEYS = Object.freeze([
  ...DOORBELL_BRIGHTNESS_KEYS,
  ...DOORBELL_DISTANCE_KEYS,
] as const);
export type DoorbellBrightnessKey = (typeof DOORBELL_BRIGHTNESS_KEYS)[number];
export type DoorbellDistanceKey = (typeof DOORBELL_DISTANCE_KEYS)[number];
export type DoorbellConfigKey = (typeof DOORBELL_CONFIG_KEYS)[number];

export const DOORBELL_MODES = Object.freeze(['free', 'welcome', 'trigger'] as const);
export type DoorbellMode = (typeof DOORBELL_MODES)[number];

/** What a scene can wait for: moments, not states. */
export const DOORBELL_SCENE_EVENTS = Object.freeze([
  Object.freeze({ id: 'ring', key: 'ring_event', val: true } as const),
  Object.freeze({ id: 'free', key: 'mode_event', val: 'free' } as const),
  Object.freeze({ id: 'welcome', key: 'mode_event', val: 'welcome' } as const),
  Object.freeze({ id: 'trigger', key: 'mode_event', val: 'trigger' } as const),
]);
export type DoorbellSceneEvent = (typeof DOORBELL_SCENE_EVENTS)[number];

/** Brightness in percent, distances in millimetres. */
export const DOORBELL_LIMITS = Object.freeze({
  brightness: { minimum: 0, maximum: 100 },
  distance: { minimum: 1, maximum: 3000 },
});
/** Millimetres by which the welcome zone is at least deeper than the trigger zone. */
const LEAST_GAP = 20;

export type DoorbellConfig = Readonly<Record<DoorbellConfigKey, number>>;
/** What is being edited: numbers, or texts as they were typed. */
export type DoorbellDraft = Readonly<Record<DoorbellConfigKey, number | string>>;
export type DoorbellPatch = Partial<DoorbellConfig>;

export interface DoorbellFeedback {
  readonly mode: DoorbellMode | null;
  readonly ringing: boolean | null;
  readonly distanceMm: number | null;
}

export type DoorbellError = 'brightness_range' | 'distance_range' | 'threshold_gap';
export type DoorbellErrors = Partial<Record<DoorbellConfigKey, DoorbellError>>;

/** Values that still have to prove themselves. */
type Values = Partial<Readonly<Record<DoorbellConfigKey, unknown>>>;

export type DoorbellValidation = { errors: DoorbellErrors } & (
  { valid: true; normalized: DoorbellConfig } | { valid: false; normalized: Values }
);

/** Also reads what was typed in Persian or Arabic digits. */
export function normalizeDoorbellInteger(value: unknown): number | null {
  if (typeof value === 'number') return Number.isInteger(value) ? value : null;
  if (typeof value !== 'string') return null;
  const digits = toAsciiDigits(value).trim();
  const number = /^\d+$/.test(digits) ? Number(digits) : NaN;
  return Number.isSafeInteger(number) ? number : null;
}

/** `coerce` also takes numbers as they were typed. */
export function validateDoorbellConfig(
  config: Values | null | undefined,
  { coerce = false }: { coerce?: boolean } = {},
): DoorbellValidation {
  const normalized: Values = Object.fromEntries(
    DOORBELL_CONFIG_KEYS.map((key) => [
      key,
      coerce ? normalizeDoorbellInteger(config?.[key]) : config?.[key],
    ]),
  );
  const errors = findErrors(normalized);
  return isFlawless(normalized, errors)
    ? { valid: true, normalized, errors }
    : { valid: false, normalized, errors };
}

function isFlawless(_values: Values, errors: DoorbellErrors): _values is DoorbellConfig {
  return Object.keys(errors).length === 0;
}

function findErrors(values: Values): DoorbellErrors {
  const errors: DoorbellErrors = {};
  const { brightness, distance } = DOORBELL_LIMITS;
  for (const key of DOORBELL_BRIGHTNESS_KEYS) {
    if (!isWithin(values[key], brightness)) errors[key] = 'brightness_range';
  }
  for (const key of DOORBELL_DISTANCE_KEYS) {
    if (!isWithin(values[key], distance)) errors[key] = 'distance_range';
  }
  const { trigger_distance_mm: trigger, welcome_distance_mm: welcome } = values;
  const isTooClose = Number(welcome) < Number(trigger) + LEAST_GAP;
  if (!errors.trigger_distance_mm && !errors.welcome_distance_mm && isTooClose) {
    errors.welcome_distance_mm = 'threshold_gap';
  }
  return errors;
}

interface Limits {
  minimum: number;
  maximum: number;
}

function isWithin(value: unknown, { minimum, maximum }: Limits): boolean {
  return Number.isInteger(value) && Number(value) >= minimum && Number(value) <= maximum;
}

export function hasContactlessDoorbellCapability(channel: Channel | null | undefined): boolean {
  const data = channel?.data;
  return isPlainRecord(data) && DOORBELL_CONFIG_KEYS.every((key) => Object.hasOwn(data, key));
}

/** Null unless the device reports all five values, and valid ones. */
export function readDoorbellConfig(channel: Channel | null | undefined): DoorbellConfig | null {
  if (!hasContactlessDoorbellCapability(channel)) return null;
  const { valid, normalized } = validateDoorbellConfig(channel?.data);
  return valid ? normalized : null;
}

export function readDoorbellFeedback(channel: Channel | null | undefined): DoorbellFeedback {
  const { mode, ringing, distance_mm: distance }: PlainRecord = channel?.data ?? {};
  return {
    mode: DOORBELL_MODES.find((known) => known === mode) ?? null,
    ringing: typeof ringing === 'boolean' ? ringing : null,
    distanceMm: isWithin(distance, { minimum: 0, maximum: Infinity }) ? Number(distance) : null,
  };
}

/** A report whose configuration cannot be read still tells who stands at the door. */
export const mergeDoorbellRegistration: MergeRule = (held, _news, merged) =>
  mendChannelZero(held, merged, (before, after) => {
    const config = readDoorbellConfig(before);
    if (!config || readDoorbellConfig(after)) return after;
    return { ...after, version: before.version, data: { ...after.data, ...config } };
  });

/** What has to be sent to save the changed fields. The first rule that is broken raises its error. */
export function buildDoorbellUpdate(
  authoritative: Values | null | undefined,
  draft: Values | null | undefined,
  dirtyKeys: readonly string[] = [],
): DoorbellPatch {
  const current = validateDoorbellConfig(authoritative);
  if (!current.valid) throw new Error('invalid authoritative state');
  const wanted = validateDoorbellConfig(draft, { coerce: true });
  if (!wanted.valid) throw new Error('invalid doorbell configuration');
  if (!dirtyKeys.every(isConfigKey)) throw new Error('unknown doorbell configuration field');
  const patch: DoorbellPatch = Object.fromEntries(
    DOORBELL_CONFIG_KEYS.filter(
      (key) => dirtyKeys.includes(key) && wanted.normalized[key] !== current.normalized[key],
    ).map((key) => [key, wanted.normalized[key]]),
  );
  if (Object.keys(patch).length === 0) throw new Error('doorbell update has no changes');
  if (!validateDoorbellConfig({ ...current.normalized, ...patch }).valid) {
    throw new Error('invalid merged doorbell configuration');
  }
  return patch;
}

export function isConfigKey(key: unknown): key is DoorbellConfigKey {
  return DOORBELL_CONFIG_KEYS.some((known) => known === key);
}

/** Where a slider stands while its field is edited: at the device's value while that is no number. */
export function sliderPosition(
  draft: unknown,
  fallback: number | undefined,
  { minimum, maximum }: Limits,
): number {
  const value = normalizeDoorbellInteger(draft);
  return value === null ? (fallback ?? minimum) : Math.min(maximum, Math.max(minimum, value));
}

export interface DoorbellSceneCondition {
  key: DoorbellSceneEvent['key'];
  op: '==';
  val: DoorbellSceneEvent['val'];
}

export function buildDoorbellSceneCondition(id: unknown): DoorbellSceneCondition {
  const event = DOORBELL_SCENE_EVENTS.find((known) => known.id === id);
  if (!event) throw new Error('unknown doorbell scene event');
  return { key: event.key, op: '==', val: event.val };
}

export function doorbellSceneEventId(condition: unknown): DoorbellSceneEvent['id'] | null {
  if (!isPlainRecord(condition) || condition['op'] !== '==') return null;
  const { key, val } = condition;
  return DOORBELL_SCENE_EVENTS.find((event) => event.key === key && event.val === val)?.id ?? null;
}

export const buildDoorbellSceneRingAction = () => ({ action: 'ring' }) as const;

export function isDoorbellSceneRingAction(data: unknown): boolean {
  return isPlainRecord(data) && Object.keys(data).length === 1 && data['action'] === 'ring';
}
