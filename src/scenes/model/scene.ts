import * as v from 'valibot';
import { isPlainRecord } from '../../core/model/records';
import { fittingEntries, resourceID } from '../../core/model/schemas';
import type { PlainRecord, ResourceId } from '../../core/model/types';

/** How often a time trigger runs, in the numbers of the service. */
export const REPEAT = Object.freeze({
  ONCE: 1,
  DAILY: 2,
  WEEKLY: 3,
  MONTHLY: 4,
  YEARLY: 5,
} as const);

/** What a device is set to, or compared with. */
export type SceneValue = number | string | boolean;

export interface SceneMoment {
  readonly pk: ResourceId;
  /** The first run: "YYYY-MM-DDTHH:mm:ss" and an offset, in which the repeats are counted. */
  readonly time: string;
  /** One of `REPEAT`, unless the service has learned another one since. */
  readonly repeat: number;
}

/** Starts the scene when what the channel reports under `key` begins to compare so with `val`. */
export interface SceneCondition {
  readonly key: string;
  readonly op: string;
  readonly val: SceneValue;
  /** Set for gateways: the condition counts only for this datapoint, as it was described then. */
  readonly datapoint_id?: string;
  readonly revision?: number;
}

export interface StoredCondition {
  readonly pk: ResourceId;
  readonly channel: ResourceId;
  readonly condition: SceneCondition;
}

export interface StoredAction {
  readonly pk: ResourceId;
  readonly channel: ResourceId;
  readonly value: SceneValue | null;
  readonly data: PlainRecord;
}

/** A scene as the service keeps it. */
export interface Scene {
  readonly pk: ResourceId;
  readonly name: string;
  readonly description: string;
  readonly familyPK: ResourceId | null;
  /** Whether it runs by itself. Without a trigger it never does. */
  readonly isActive: boolean;
  readonly moments: readonly SceneMoment[];
  readonly conditions: readonly StoredCondition[];
  readonly actions: readonly StoredAction[];
}

/** The `state` of a scene that runs only by hand. */
const SWITCHED_OFF = 2;

export const isStateActive = (state: unknown): boolean => state !== SWITCHED_OFF;

export const hasTriggers = ({ moments, conditions }: Pick<Scene, 'moments' | 'conditions'>) =>
  moments.length + conditions.length > 0;

/** The scene after its automatic run was switched, here or by someone else. */
export const withActive = (scene: Scene, isActive: boolean): Scene => ({
  ...scene,
  isActive: isActive && hasTriggers(scene),
});

/** Some apps store 1 and 0 as true and false, and devices take them for the same. */
export const asNumber = <Value>(value: Value) =>
  typeof value === 'boolean' ? Number(value) : value;

export const isSceneValue = (value: unknown): value is SceneValue =>
  ['number', 'string', 'boolean'].includes(typeof value);

const text = v.fallback(v.string(), '');
const textOr = (usual: string) => v.fallback(v.pipe(v.string(), v.nonEmpty()), usual);
const value = v.custom<SceneValue>(isSceneValue);

const entriesOf = <Entry>(schema: v.GenericSchema<unknown, Entry>) => {
  const list = v.array(v.unknown());
  return v.fallback(
    v.pipe(
      list,
      v.transform((all) => fittingEntries(all, schema)),
    ),
    [],
  );
};

const trigger = { pk: resourceID, active: v.fallback(v.boolean(), true) };
/** No channel has an empty text for its pk. */
const channel = v.fallback(resourceID, '');

const moment = v.object({
  ...trigger,
  time: text,
  repeat: v.fallback(v.pipe(v.unknown(), v.transform(Number)), NaN),
});
const comparison = v.object({
  key: textOr('value'),
  op: textOr('=='),
  val: v.fallback(value, 1),
  datapoint_id: v.fallback(v.optional(v.pipe(v.string(), v.nonEmpty())), undefined),
  revision: v.fallback(v.optional(v.pipe(v.number(), v.integer())), undefined),
});
const condition = v.object({
  ...trigger,
  channel,
  condition: v.fallback(comparison, { key: 'value', op: '==', val: 1 }),
});
const action = v.object({
  pk: resourceID,
  channel,
  value: v.fallback(v.nullable(value), null),
  data: v.fallback(v.custom<PlainRecord>(isPlainRecord), {}),
});

const storedScene = v.object({
  pk: resourceID,
  name: text,
  description: text,
  family: v.fallback(v.nullable(v.object({ pk: resourceID })), null),
  state: v.optional(v.unknown()),
  moments: entriesOf(moment),
  conditions: entriesOf(condition),
  actions: entriesOf(action),
});

/** Null for a record that cannot be told from others. What else is missing is taken as empty. */
export function readScene(record: unknown): Scene | null {
  const { success, output } = v.safeParse(storedScene, record);
  if (!success) return null;
  const { family, state, moments, conditions, ...scene } = output;
  const isOff = [...moments, ...conditions].some(({ active }) => !active);
  return withActive(
    {
      ...scene,
      familyPK: family?.pk ?? null,
      isActive: true,
      moments: moments.map(({ active: _active, ...stored }) => stored),
      conditions: conditions.map(({ active: _active, ...stored }) => stored),
    },
    isStateActive(state) && !isOff,
  );
}
