import type { DeviceKind } from '../../core/model/deviceKinds';
import { isPlainRecord } from '../../core/model/records';
import type { PlainRecord, ResourceId } from '../../core/model/types';
import type { Scene, SceneCondition, SceneValue } from './scene';

export const TRIGGER_KIND = Object.freeze({ DEVICE_STATE: 'device_state', TIME: 'time' } as const);
export const MAX_TRIGGERS = 3;
export const MAX_ACTIONS = 100;

export interface TimeTrigger {
  /** Ids tell the elements of one draft apart, and never leave the app. */
  readonly id: string;
  readonly kind: typeof TRIGGER_KIND.TIME;
  readonly repeat: number;
  /** The first run, as in `SceneMoment`. */
  readonly time: string;
}

export interface DeviceTrigger {
  readonly id: string;
  readonly kind: typeof TRIGGER_KIND.DEVICE_STATE;
  readonly channelPk: ResourceId;
  readonly condition: SceneCondition;
}

export type SceneTrigger = TimeTrigger | DeviceTrigger;

export interface SceneAction {
  readonly id: string;
  readonly channelPk: ResourceId;
  /** Null where `data` says all, or an older app has stored none. */
  readonly value: SceneValue | null;
  /** What the kind of device needs beside the value, or in its place. */
  readonly data: PlainRecord;
  /** How the datapoint of a gateway looked when it was chosen. Kept on this phone alone. */
  readonly presentation?: DatapointPresentation;
}

/** The service keeps only the id of a datapoint, and the revision tells whether it has changed since. */
export interface DatapointPresentation {
  readonly datapoint_id: string;
  readonly revision: number | null;
  readonly title: string;
  readonly group: string;
  readonly widget: string;
  readonly icon: string;
  readonly color: string;
  readonly unit: string;
  readonly decimals: number;
}

/** A scene while it is edited. */
export interface SceneDraft {
  readonly name: string;
  readonly description: string;
  readonly active: boolean;
  readonly triggers: readonly SceneTrigger[];
  readonly actions: readonly SceneAction[];
}

let lastId = 0;
export const uid = (): string => String((lastId += 1));

export const EMPTY_DRAFT: SceneDraft = Object.freeze({
  name: '',
  description: '',
  active: true,
  triggers: [],
  actions: [],
});

/** Moments come first, then conditions, each in the order of the service. */
export function fromScene(scene: Scene): SceneDraft {
  const { name, description, isActive, moments, conditions, actions } = scene;
  return {
    name,
    description,
    active: isActive,
    triggers: [
      ...moments.map(({ time, repeat }) => ({ id: uid(), kind: TRIGGER_KIND.TIME, time, repeat })),
      ...conditions.map(({ channel, condition }) => ({
        id: uid(),
        kind: TRIGGER_KIND.DEVICE_STATE,
        channelPk: channel,
        condition,
      })),
    ],
    actions: actions.map(({ channel, value, data }) => ({
      id: uid(),
      channelPk: channel,
      value,
      data,
    })),
  };
}

export function channelsOfDraft({ triggers, actions }: SceneDraft): ResourceId[] {
  const watched = triggers.flatMap((trigger) => ('channelPk' in trigger ? trigger.channelPk : []));
  return [...watched, ...actions.map(({ channelPk }) => channelPk)];
}

/**
 * The output that an action drives: a scene does one thing with each. Null for remotes, which may send
 * any number of codes.
 */
export function actionTargetKey(
  { channelPk, data }: Pick<SceneAction, 'channelPk' | 'data'>,
  { keys }: Pick<DeviceKind, 'keys'>,
): string | null {
  if (keys) return null;
  const light = hotelSwitchOf(data);
  return light ? `${channelPk}:${light}` : String(channelPk);
}

/** A hotel room has all its lights on one channel, each under a key of its own. */
export const hotelSwitchOf = (data: PlainRecord): string | undefined =>
  Object.keys(data).find((key) => key.startsWith('switch_ch'));

/** Equal for two drafts that would be stored alike. */
export function sceneDraftFingerprint(draft: SceneDraft): string {
  const { triggers, actions } = draft;
  const content = { ...draft, triggers: triggers.map(withoutId), actions: actions.map(withoutId) };
  return stableText(content);
}

/** The same text for equal records, whatever the order of their fields. */
export const stableText = (content: object): string =>
  JSON.stringify(content, (_key, value: unknown) =>
    isPlainRecord(value)
      ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
      : value,
  );

const withoutId = ({ id: _, ...element }: SceneTrigger | SceneAction) => element;
