import { deviceKindOf } from '../../core/model/deviceKinds';
import { isWcPulse } from '../../devices/commands/deviceCommandBuilder';
import {
  type DoorbellSceneEvent,
  doorbellSceneEventId,
} from '../../devices/special/doorbell/doorbellModel';
import { localizeDigits, localizeNumber } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { gatewayConditionText } from './gatewayTexts';
import { localMoment, parseMoment, timeOf } from './moment';
import { isOldCoolerCondition } from './oldCooler';
import { REPEAT, type SceneCondition } from './scene';
import type { TimeTrigger } from './sceneDraft';
import { outputLabel, type SceneTarget } from './sceneTargets';
import { joinParts, keepOrder } from './textParts';
import { opSymbol, propertyLabel, triggerPropertiesFor } from './triggerProperties';

const REPEATS: Readonly<Partial<Record<number, PlainTextKey>>> = {
  [REPEAT.ONCE]: 'sceneBuilder.repeatOnce',
  [REPEAT.DAILY]: 'sceneBuilder.repeatDaily',
  [REPEAT.WEEKLY]: 'sceneBuilder.repeatWeekly',
  [REPEAT.MONTHLY]: 'sceneBuilder.repeatMonthly',
  [REPEAT.YEARLY]: 'sceneBuilder.repeatYearly',
};

export const repeatLabel = (repeat: number): string =>
  i18n.t(REPEATS[repeat] ?? 'sceneBuilder.manual');

export function timeSummary({ repeat, time }: Pick<TimeTrigger, 'repeat' | 'time'>): string {
  const start = parseMoment(time);
  const clock = start && localizeDigits(timeOf(localMoment(start.at)).slice(0, 5));
  return joinParts(repeatLabel(repeat), clock);
}

/** The output, and what it is waited for. */
export const conditionSummary = (condition: SceneCondition, target: SceneTarget): string =>
  joinParts(outputLabel(target), conditionSummaryText(condition, target));

export const DOORBELL_EVENT_LABELS: Readonly<Record<DoorbellSceneEvent['id'], PlainTextKey>> = {
  ring: 'doorbell.sceneEventRing',
  free: 'doorbell.sceneEvent_free',
  welcome: 'doorbell.sceneEvent_welcome',
  trigger: 'doorbell.sceneEvent_trigger',
};

export function conditionSummaryText(condition: SceneCondition, target: SceneTarget): string {
  const { registration, channel } = target;
  const { name: kind } = deviceKindOf(registration);
  if (kind === 'modbus') return gatewayConditionText(condition, target);
  if (kind === 'doorbell') {
    const event = doorbellSceneEventId(condition);
    return i18n.t(event ? DOORBELL_EVENT_LABELS[event] : 'doorbell.sceneInvalidCondition');
  }
  if (isWcPulse(registration, channel.index)) {
    return i18n.t('sceneBuilder.wcPulseConditionUnavailable');
  }
  const { key, op, val } = condition;
  if (isOldCoolerCondition({ condition }, registration)) {
    const isOn = Number(val) === 1;
    return i18n.t(`sceneBuilder.coolerLegacyCondition${isOn ? 'Active' : 'Off'}`);
  }
  const property = triggerPropertiesFor(kind, channel.index).find((known) => known.key === key);
  const label = property?.label ?? propertyLabel(key);
  if (property?.type === 'number') {
    return `${label} ${opSymbol(op)} ${keepOrder(localizeNumber(Number(val), 2) + property.unit)}`;
  }
  const option = property?.options.find((known) => known.val === val);
  return `${label}: ${option?.label ?? localizeDigits(String(val))}`;
}
