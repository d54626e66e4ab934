import { type DeviceKindName, deviceKindOf } from '../../../core/model/deviceKinds';
import type { Registration } from '../../../core/model/types';
import { isOldCoolerCondition } from '../../model/oldCooler';
import type { SceneCondition, SceneValue } from '../../model/scene';
import type { DeviceTrigger } from '../../model/sceneDraft';
import { type SceneChannel, sceneChannelFor } from '../../model/sceneTargets';
import {
  propertyLabel,
  type TriggerProperty,
  triggerPropertiesFor,
} from '../../model/triggerProperties';

/** The condition that is being put together. */
export interface ConditionChoice {
  /** Null on a channel that has no state to wait for. */
  readonly property: TriggerProperty | null;
  readonly op: string;
  readonly val: SceneValue;
  /** False for a condition of old, until someone has said what it shall test now. */
  readonly isReady: boolean;
}

export const withProperty = (property: TriggerProperty | null): ConditionChoice => ({
  property,
  op: property?.ops[0] ?? '==',
  val: property?.default ?? 0,
  isReady: property !== null,
});

export function startCondition(reg: Registration, initial: DeviceTrigger | null): ConditionChoice {
  const channel = sceneChannelFor(reg, initial?.channelPk);
  const properties = triggerPropertiesFor(deviceKindOf(reg).name, channel?.index);
  const first = withProperty(properties[0] ?? null);
  if (!initial || !first.property) return first;
  if (isOldCoolerCondition(initial, reg)) return { ...first, isReady: false };
  // What is offered no more stays as it was stored until something else is chosen.
  const { key, op, val } = initial.condition;
  const property = properties.find((known) => known.key === key) ?? onlyStored(initial.condition);
  return { property, op, val, isReady: true };
}

const onlyStored = ({ key, op }: SceneCondition): TriggerProperty => ({
  type: 'choice',
  key,
  label: propertyLabel(key),
  ops: [op],
  default: 0,
  options: [],
});

/** The condition as it is stored; null while a choice is missing. */
export const conditionOf = ({ property, op, val, isReady }: ConditionChoice) =>
  property && isReady ? { key: property.key, op, val } : null;

export function offeredProperties(
  kind: DeviceKindName,
  channel: SceneChannel | null,
  { property }: ConditionChoice,
): readonly TriggerProperty[] {
  const properties = triggerPropertiesFor(kind, channel?.index);
  const isKnown = !property || properties.some(({ key }) => key === property.key);
  return isKnown ? properties : [...properties, property];
}

export const offeredOps = ({ property, op }: ConditionChoice): readonly string[] =>
  !property || property.ops.includes(op) ? (property?.ops ?? []) : [...property.ops, op];

/** The choice for another channel: what that one offers as well stays chosen. */
export function withChannel(
  { property, op, val, isReady }: ConditionChoice,
  kind: DeviceKindName,
  { index }: SceneChannel,
): ConditionChoice {
  const properties = triggerPropertiesFor(kind, index);
  const same = properties.find(({ key }) => key === property?.key);
  if (!same) return withProperty(properties[0] ?? null);
  const isOffered = same.type === 'number' || same.options.some((option) => option.val === val);
  return {
    property: same,
    op: allowed(same, op),
    val: isOffered ? val : same.default,
    isReady,
  };
}

const allowed = ({ ops }: TriggerProperty, op: string) =>
  ops.includes(op) ? op : (ops[0] ?? '==');

/** One step of a number, within its bounds. */
export function withStep(choice: ConditionChoice, direction: 1 | -1): ConditionChoice {
  const { property, val } = choice;
  if (property?.type !== 'number') return choice;
  const next = Number(val) + direction * property.step;
  return { ...choice, val: Math.min(property.max, Math.max(property.min, next)) };
}
