import { type DeviceKindName, deviceKindOf } from '../../../core/model/deviceKinds';
import type { Registration } from '../../../core/model/types';
import { isOldCoolerCondition } from '../../model/oldCooler';
import type { SceneValue } from '../../model/scene';
import type { DeviceTrigger } from '../../model/sceneDraft';
import { type SceneChannel, sceneChannelFor } from '../../model/sceneTargets';
import { type TriggerProperty, triggerPropertiesFor } from '../../model/triggerProperties';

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
  const stored = initial?.condition;
  const same = properties.find(({ key }) => key === stored?.key);
  const first = withProperty(same ?? properties[0] ?? null);
  if (!initial || !stored) return first;
  if (isOldCoolerCondition(initial, reg)) return { ...first, isReady: false };
  if (!same) return first;
  // A value that is offered no more stays until another one is chosen.
  return { ...first, op: allowed(same, stored.op), val: stored.val };
}

/** Another channel: what it offers as well stays chosen. */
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
