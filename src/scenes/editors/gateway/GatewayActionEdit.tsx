import { useEffect, useRef } from 'react';
import { isTrigger } from '../../../devices/special/gateway/model/control';
import { buildModbusGatewayPresentation } from '../../../devices/special/gateway/model/sceneData';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { AppAlert2B } from '../../../ui/dialogs/alerts';
import { AppErrorMessage } from '../../../ui/form/AppErrorMessage';
import { AppText } from '../../../ui/text/AppText';
import { SceneForm } from '../kit/SceneForm';
import { type ActionFormProps, actionSentence } from '../sceneForm';
import { commandFor, isActionPoint } from './datapointChoice';
import { CurrentValue, DatapointPicker, ValueField } from './DatapointFields';
import { useDatapoints } from './useDatapoints';

/** Writes a value to one datapoint of a gateway, or sets one off. */
export function GatewayActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const data = initial?.data ?? {};
  const { points, isReadable, key, point, channel, draft, setDraft, choose } = useDatapoints(
    reg,
    isActionPoint,
    { element: initial, datapointId: data['datapoint_id'], value: data['value'] },
  );
  const command = point && commandFor(point, draft);
  const submission = point &&
    channel &&
    command && {
      channel,
      data: { ...command },
      presentation: buildModbusGatewayPresentation(point),
    };
  const stamp = JSON.stringify([reg.pk, key, point?.revision, command]);
  const latest = useRef(stamp);
  useEffect(() => {
    latest.current = stamp;
    return () => {
      latest.current = '';
    };
  }, [stamp]);

  function accept() {
    if (!point || !submission) return;
    const submit = () => onSubmit(submission);
    if (!point.confirm) {
      submit();
      return;
    }
    AppAlert2B(
      i18n.t('modbusGateway.sceneConfirmTitle'),
      i18n.t('modbusGateway.sceneConfirmBody', { point: point.title }),
      // The consent counts only for what was on the screen when the question was asked.
      () => latest.current === stamp && submit(),
    );
  }

  function instructions(): PlainTextKey {
    if (!isReadable) return 'modbusGateway.sceneStateUnavailable';
    if (points.length === 0) return 'modbusGateway.noWritableDatapoints';
    const isReachable = !point || (point.online && reg.device.is_online);
    return isReachable
      ? 'modbusGateway.sceneActionDescription'
      : 'modbusGateway.sceneOfflineWarning';
  }

  return (
    <SceneForm
      instructions={i18n.t(instructions())}
      summary={submission ? actionSentence(submission, reg) : undefined}
      onAccept={submission && accept}
    >
      {points.length > 0 ? (
        <DatapointPicker points={points} chosen={key} onChoose={choose} />
      ) : null}
      {point ? <CurrentValue point={point} /> : null}
      {point && isTrigger(point.widget) ? (
        <AppText>{i18n.t('modbusGateway.sceneTriggerInfo')}</AppText>
      ) : null}
      {point && !isTrigger(point.widget) ? (
        <>
          <ValueField
            title={i18n.t('modbusGateway.sceneValue')}
            point={point}
            draft={draft}
            isInvalid={command === null}
            onChange={setDraft}
          />
          <AppErrorMessage
            error={i18n.t('modbusGateway.invalidInput')}
            visible={command === null && draft !== null && draft !== ''}
          />
        </>
      ) : null}
    </SceneForm>
  );
}
