import { deviceKindOf } from '../../core/model/deviceKinds';
import { isWcPulse } from '../../devices/commands/deviceCommandBuilder';
import {
  type DoorbellSceneEvent,
  doorbellSceneEventId,
} from '../../devices/special/doorbell/doorbellModel';
import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { comparisonText } from './comparisons';
import { datapointConditionFault, gatewayConditionDescription } from './gatewayTexts';
import { localMoment, parseMoment, timeOf } from './moment';
import { isOldCoolerCondition } from './oldCooler';
import { asNumber, REPEAT, type SceneCondition, type SceneValue } from './scene';
import type { TimeTrigger } from './sceneDraft';
import { outputLabel, type SceneTarget } from './sceneTargets';
import { type Description, withUnit } from './textParts';
import { propertyLabel, type TriggerProperty, triggerPropertiesFor } from './triggerProperties';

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
export function conditionDescription(condition: SceneCondition, target: SceneTarget): Description {
  const { text, hasWarning } =
    deviceKindOf(target.registration).name === 'modbus'
      ? gatewayConditionDescription(condition, target)
      : {
          text: conditionText(condition, target),
          hasWarning: conditionFault(condition, target) !== null,
        };
  return { text: joinParts(outputLabel(target), text), hasWarning };
}

/** Why the condition can never come true; null for one that can. */
export function conditionFault(
  condition: SceneCondition,
  target: SceneTarget,
): PlainTextKey | null {
  const { registration, channel } = target;
  const { name: kind } = deviceKindOf(registration);
  if (kind === 'modbus') return datapointConditionFault(condition, target);
  if (kind === 'doorbell') {
    return doorbellSceneEventId(condition) ? null : 'doorbell.sceneInvalidCondition';
  }
  const isPulse = isWcPulse(registration, channel.index);
  return isPulse ? 'sceneBuilder.wcPulseConditionUnavailable' : null;
}

export const DOORBELL_EVENT_LABELS: Readonly<Record<DoorbellSceneEvent['id'], PlainTextKey>> = {
  ring: 'doorbell.sceneEventRing',
  free: 'doorbell.sceneEvent_free',
  welcome: 'doorbell.sceneEvent_welcome',
  trigger: 'doorbell.sceneEvent_trigger',
};

function conditionText(condition: SceneCondition, target: SceneTarget): string {
  const { registration, channel } = target;
  const { name: kind } = deviceKindOf(registration);
  const fault = conditionFault(condition, target);
  if (fault) return i18n.t(fault);
  const event = kind === 'doorbell' && doorbellSceneEventId(condition);
  if (event) return i18n.t(DOORBELL_EVENT_LABELS[event]);
  const { key, op, val } = condition;
  if (isOldCoolerCondition({ condition }, registration)) {
    const isOn = Number(val) === 1;
    return i18n.t(`sceneBuilder.coolerLegacyCondition${isOn ? 'Active' : 'Off'}`);
  }
  const property = triggerPropertiesFor(kind, channel.index).find((known) => known.key === key);
  const label = property?.label ?? propertyLabel(key);
  const value = comparedValueText(property, val);
  const isPlain = op === '==' && property?.type !== 'number';
  return isPlain ? `${label}: ${value}` : `${label} ${comparisonText(op)} ${value}`;
}

/** What a property is compared with. */
export function comparedValueText(property: TriggerProperty | undefined, val: SceneValue): string {
  if (property?.type === 'number') return withUnit(Number(val), property.unit);
  const option = property?.options.find((known) => known.val === asNumber(val));
  return option?.label ?? localizeDigits(String(val));
}

/** What a form says of its answers, in the words in which the scene will list them. */
export const conditionSentence = (condition: SceneCondition, target: SceneTarget): string =>
  `${i18n.t('triggerGuide.summaryPrefix')} ${conditionDescription(condition, target).text}`;
