import { useState } from 'react';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { sceneChannelLabel } from '../../model/sceneTargets';
import { keepOrder } from '../../model/textParts';
import {
  opLabel,
  opSymbol,
  type TriggerProperty,
  triggerPropertiesFor,
} from '../../model/triggerProperties';
import { SceneChannelPicker } from '../kit/SceneChannelPicker';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { SceneStepper } from '../kit/SceneStepper';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ConditionFormProps } from '../sceneForm';
import {
  type ConditionChoice,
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
  const properties = triggerPropertiesFor(kind, channel?.index);
  const { property, op, val, isReady } = choice;
  return (
    <SceneForm
      summary={summaryOf(choice, sceneChannelLabel(channel))}
      onAccept={
        channel &&
        property &&
        isReady &&
        (() => onSubmit({ channel, condition: { key: property.key, op, val } }))
      }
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
      {property && property.ops.length > 1 ? (
        <SceneSection title={i18n.t('triggerGuide.operatorLabel')}>
          <SceneSegmented
            options={property.ops.map((value) => ({ value, label: opLabel(value) }))}
            value={op}
            onChange={(next) => setChoice({ ...choice, op: next })}
          />
        </SceneSection>
      ) : null}
      {property ? (
        <SceneSection title={i18n.t('triggerGuide.valueLabel')}>
          {property.type === 'number' ? (
            <SceneStepper
              label={property.label}
              text={valueText(property, val)}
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

function valueText(property: TriggerProperty, val: unknown): string {
  const text = localizeDigits(String(val));
  if (property.type === 'number') return keepOrder(text + property.unit);
  return property.options.find((option) => option.val === val)?.label ?? text;
}

function summaryOf({ property, op, val, isReady }: ConditionChoice, channel: string): string {
  if (!property) return i18n.t('sceneBuilder.wcPulseConditionUnavailable');
  if (!isReady) return i18n.t('sceneBuilder.coolerConditionNeedsReplacement');
  const condition = `${property.label} ${opSymbol(op)} ${valueText(property, val)}`;
  return `${i18n.t('triggerGuide.summaryPrefix')} ${channel}: ${condition}`;
}
