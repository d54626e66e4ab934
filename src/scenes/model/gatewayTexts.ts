import { isTrigger } from '../../devices/special/gateway/model/control';
import type { ModbusDatapoint } from '../../devices/special/gateway/model/datapoint';
import { isOneOf, MODBUS_GATEWAY_WIDGETS } from '../../devices/special/gateway/model/format';
import { acceptModbusGatewayRegistration } from '../../devices/special/gateway/model/gatewayModel';
import {
  findModbusGatewayPoint,
  modbusGatewayDisplayValue,
} from '../../devices/special/gateway/model/points';
import {
  isModbusGatewayConditionKnown,
  isModbusGatewaySceneAction,
} from '../../devices/special/gateway/model/sceneData';
import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import type { SceneCondition } from './scene';
import type { SceneAction } from './sceneDraft';
import type { SceneTarget } from './sceneTargets';
import { type ActionDescription, joinParts, keepOrder } from './textParts';

const isWidget = isOneOf(MODBUS_GATEWAY_WIDGETS);

/** The datapoint itself, never another one that has taken its channel. */
const pointOf = ({ registration, channel }: SceneTarget, datapointId: unknown) =>
  findModbusGatewayPoint(acceptModbusGatewayRegistration(null, registration), {
    channelPk: channel.pk,
    datapointId: typeof datapointId === 'string' ? datapointId : '',
  });

const titleOf = (title: string | undefined, id: unknown) =>
  title || i18n.t('modbusGateway.datapointFallback', { id: typeof id === 'string' ? id : '—' });

function valueText(value: unknown, source: { decimals?: number } | null | undefined): string {
  if (typeof value === 'boolean') return i18n.t(value ? 'public.on' : 'public.off');
  const isScalar = typeof value === 'string' || typeof value === 'number';
  return keepOrder(localizeDigits(modbusGatewayDisplayValue(isScalar ? value : null, source)));
}

export function gatewayConditionText(condition: SceneCondition, target: SceneTarget): string {
  const { op, val, datapoint_id: id } = condition;
  const point = pointOf(target, id);
  const isKnown = isModbusGatewayConditionKnown(point, condition, {
    deviceOnline: Boolean(target.registration.device.is_online),
  });
  return joinParts(
    `${titleOf(point?.title, id)} ${keepOrder(op)} ${valueText(val, point)}`,
    !isKnown && i18n.t('modbusGateway.conditionUnknownShort'),
  );
}

export function gatewayActionDescription(
  { data, presentation }: SceneAction,
  target: SceneTarget,
): ActionDescription {
  const { datapoint_id: id, action, value } = data;
  const point = pointOf(target, id);
  // As it looked when someone chose it: the gateway may call it something else by now.
  const source = presentation ?? point;
  const widget = point?.widget ?? source?.widget;
  const isSetOff = action === 'trigger' || (isWidget(widget) && isTrigger(widget));
  const group = source?.group ? `${source.group} · ` : '';
  const words = { group, point: titleOf(source?.title, id) };
  const summary = isSetOff
    ? i18n.t('modbusGateway.sceneActionTriggerSummary', words)
    : i18n.t('modbusGateway.sceneActionWriteSummary', {
        ...words,
        value: valueText(value, source),
        unit: source?.unit ?? '',
      });
  const problem = problemOf(data, point, presentation?.revision, target);
  return {
    text: joinParts(summary.trim(), problem && i18n.t(problem)),
    hasWarning: problem !== null,
  };
}

function problemOf(
  data: SceneAction['data'],
  point: ModbusDatapoint | null,
  revision: number | null | undefined,
  { registration }: SceneTarget,
): PlainTextKey | null {
  if (!isModbusGatewaySceneAction(data)) return 'modbusGateway.sceneInvalidAction';
  if (!point) return 'modbusGateway.sceneDatapointUnavailable';
  if (Number.isInteger(revision) && revision !== point.revision) {
    return 'modbusGateway.sceneRevisionChanged';
  }
  if (!point.writable || !point.commandable) return 'modbusGateway.sceneNoLongerWritable';
  const isReachable = point.online && Boolean(registration.device.is_online);
  return isReachable ? null : 'modbusGateway.sceneOfflineCardWarning';
}
