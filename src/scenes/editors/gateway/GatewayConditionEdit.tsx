import { useState } from 'react';
import {
  isModbusGatewayConditionKnown,
  isModbusGatewaySceneCondition,
} from '../../../devices/special/gateway/model/sceneData';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { comparisonText } from '../../model/comparisons';
import { conditionSentence } from '../../model/triggerTexts';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import type { ConditionFormProps } from '../sceneForm';
import { isConditionPoint, operatorsFor, targetFor } from './datapointChoice';
import { CurrentValue, DatapointPicker, ValueField } from './DatapointFields';
import { useDatapoints } from './useDatapoints';

/** Waits for the value of one datapoint of a gateway. */
export function GatewayConditionEdit({ reg, initial, onSubmit }: ConditionFormProps) {
  const stored = initial?.condition;
  const { points, isReadable, key, point, channel, draft, setDraft, choose } = useDatapoints(
    reg,
    isConditionPoint,
    {
      element: initial,
      datapointId: stored?.datapoint_id,
      value: stored?.val,
      beginsWithCurrent: true,
    },
  );
  const [wanted, setOperator] = useState(stored?.op ?? '');
  const operators = operatorsFor(point, stored);
  const op = operators.includes(wanted) ? wanted : (operators[0] ?? '==');
  const val = point && targetFor(point, draft);
  const condition = point &&
    val !== null && {
      key: 'value',
      op,
      val,
      datapoint_id: point.datapointId,
      revision: point.revision,
    };
  const isValid = isModbusGatewaySceneCondition(condition);

  function instructions(): PlainTextKey {
    if (!isReadable) return 'modbusGateway.sceneStateUnavailable';
    if (points.length === 0) return 'modbusGateway.noConditionDatapoints';
    const deviceOnline = Boolean(reg.device.is_online);
    const isKnown = !isValid || isModbusGatewayConditionKnown(point, condition, { deviceOnline });
    return isKnown
      ? 'modbusGateway.sceneConditionDescription'
      : 'modbusGateway.conditionRuntimeUnknown';
  }

  return (
    <SceneForm
      instructions={i18n.t(instructions())}
      summary={
        channel && isValid
          ? conditionSentence(condition, { registration: reg, channel })
          : undefined
      }
      onAccept={channel && isValid && (() => onSubmit({ channel, condition }))}
    >
      {points.length > 0 ? (
        <DatapointPicker points={points} chosen={key} onChoose={choose} />
      ) : null}
      {point ? (
        <>
          <CurrentValue point={point} />
          <SceneSection title={i18n.t('modbusGateway.operator')}>
            <SceneSegmented
              accessibilityLabel={i18n.t('modbusGateway.operator')}
              options={operators.map((value) => ({ value, label: comparisonText(value) }))}
              value={op}
              onChange={setOperator}
            />
          </SceneSection>
          <ValueField
            title={i18n.t('modbusGateway.conditionValue')}
            point={point}
            draft={draft}
            isInvalid={!isValid}
            onChange={setDraft}
          />
        </>
      ) : null}
    </SceneForm>
  );
}
