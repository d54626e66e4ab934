import { isPlainRecord, isResourceID } from '../../core/model/records';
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

/** Null for a record that cannot be told from others. What else is missing is taken as empty. */
export function readScene(value: unknown): Scene | null {
  if (!isPlainRecord(value) || !isResourceID(value.pk)) return null;
  const { pk, family, state } = value;
  const moments = entriesOf(value.moments);
  const conditions = entriesOf(value.conditions);
  const scene: Scene = {
    pk,
    name: textOf(value.name),
    description: textOf(value.description),
    familyPK: isPlainRecord(family) && isResourceID(family.pk) ? family.pk : null,
    isActive: true,
    moments: moments.map((moment) => ({
      pk: moment.pk,
      time: textOf(moment.time),
      repeat: Number(moment.repeat),
    })),
    conditions: conditions.map((entry) => ({
      pk: entry.pk,
      channel: channelOf(entry),
      condition: readCondition(entry.condition),
    })),
    actions: entriesOf(value.actions).map((entry) => ({
      pk: entry.pk,
      channel: channelOf(entry),
      value: isSceneValue(entry.value) ? entry.value : null,
      data: isPlainRecord(entry.data) ? entry.data : {},
    })),
  };
  const isOff = [...moments, ...conditions].some(({ active }) => active === false);
  return withActive(scene, isStateActive(state) && !isOff);
}

function readCondition(stored: unknown): SceneCondition {
  const { key, op, val, datapoint_id: datapoint, revision } = isPlainRecord(stored) ? stored : {};
  return {
    key: textOf(key) || 'value',
    op: textOf(op) || '==',
    val: isSceneValue(val) ? val : 1,
    ...(typeof datapoint === 'string' && datapoint && { datapoint_id: datapoint }),
    ...(typeof revision === 'number' && Number.isInteger(revision) && { revision }),
  };
}

type Entry = PlainRecord & { pk: ResourceId };

const isEntry = (entry: unknown): entry is Entry => isPlainRecord(entry) && isResourceID(entry.pk);

const entriesOf = (list: unknown): Entry[] => (Array.isArray(list) ? list.filter(isEntry) : []);

/** No channel has an empty text for its pk. */
const channelOf = ({ channel }: Entry): ResourceId => (isResourceID(channel) ? channel : '');

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const isSceneValue = (value: unknown): value is SceneValue =>
  ['number', 'string', 'boolean'].includes(typeof value);
