import { useState } from 'react';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import type { Registration } from '../../../core/model/types';
import { i18n } from '../../../i18n/i18n';
import { comparisonText } from '../../model/comparisons';
import type { SceneChannel } from '../../model/sceneTargets';
import { comparedValueText, conditionSentence } from '../../model/triggerTexts';
import { SceneChannelPicker } from '../kit/SceneChannelPicker';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { SceneStepper } from '../kit/SceneStepper';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ConditionFormProps } from '../sceneForm';
import {
  conditionOf,
  type ConditionChoice,
  offeredOps,
  offeredProperties,
  startCondition,
  withChannel,
  withProperty,
  withStep,
} from './conditionChoice';

/** Waits for one property of one output of a device. */
export function PropertyTriggerEdit({ reg, initial, onSubmit }: ConditionFormProps) {
  const [channel, setChannel] = useSceneChannel(reg, initial);
  const [choice, setChoice] = useState(() => startCondition(reg, initial));
  const { name: kind, pulses } = deviceKindOf(reg);
  const properties = offeredProperties(kind, channel, choice);
  const ops = offeredOps(choice);
  const condition = conditionOf(choice);
  const { property, op, val } = choice;
  return (
    <SceneForm
      summary={summaryOf(choice, reg, channel)}
      onAccept={channel && condition && (() => onSubmit({ channel, condition }))}
    >
      <SceneChannelPicker
        registration={reg}
        value={channel}
        excludedIndexes={pulses}
        onChange={(next) => {
          setChannel(next);
          setChoice(withChannel(choice, kind, next));
        }}
      />
      {properties.length > 1 ? (
        <SceneSection title={i18n.t('triggerGuide.propertyLabel')}>
          <SceneSegmented
            options={properties.map(({ key, label }) => ({ value: key, label }))}
            value={property?.key}
            onChange={(next) =>
              setChoice(withProperty(properties.find(({ key }) => key === next) ?? null))
            }
          />
        </SceneSection>
      ) : null}
      {ops.length > 1 ? (
        <SceneSection title={i18n.t('triggerGuide.operatorLabel')}>
          <SceneSegmented
            options={ops.map((value) => ({ value, label: comparisonText(value) }))}
            value={op}
            onChange={(next) => setChoice({ ...choice, op: next })}
          />
        </SceneSection>
      ) : null}
      {property && (property.type === 'number' || property.options.length > 0) ? (
        <SceneSection title={i18n.t('triggerGuide.valueLabel')}>
          {property.type === 'number' ? (
            <SceneStepper
              label={property.label}
              text={comparedValueText(property, val)}
              onStep={(direction) => setChoice((last) => withStep(last, direction))}
            />
          ) : (
            <SceneSegmented
              options={property.options.map((option) => ({ value: option.val, ...option }))}
              value={val}
              onChange={(next) => setChoice({ ...choice, val: next })}
            />
          )}
        </SceneSection>
      ) : null}
    </SceneForm>
  );
}

function summaryOf(
  choice: ConditionChoice,
  registration: Registration,
  channel: SceneChannel | null,
): string | undefined {
  if (!choice.property) return i18n.t('sceneBuilder.wcPulseConditionUnavailable');
  const condition = conditionOf(choice);
  if (!condition) return i18n.t('sceneBuilder.coolerConditionNeedsReplacement');
  return channel ? conditionSentence(condition, { registration, channel }) : undefined;
}
