import type { PlainRecord, Registration, ResourceId } from '../../core/model/types';
import type {
  DatapointValue,
  ModbusDatapoint,
} from '../../devices/special/gateway/model/datapoint';
import {
  isFiniteNumber,
  isIntegerText,
  isOneOf,
  MODBUS_GATEWAY_TRIGGER_WIDGETS,
} from '../../devices/special/gateway/model/format';
import { acceptModbusGatewayRegistration } from '../../devices/special/gateway/model/gatewayModel';
import {
  findModbusGatewayOption,
  findModbusGatewayPoint,
} from '../../devices/special/gateway/model/points';
import {
  isModbusGatewayConditionKnown,
  isModbusGatewaySceneAction,
} from '../../devices/special/gateway/model/sceneData';
import { localizeDigits, localizeNumber, localizeReading } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { comparisonText } from './comparisons';
import { isSceneValue, type SceneCondition } from './scene';
import type { SceneAction } from './sceneDraft';
import type { SceneTarget } from './sceneTargets';
import { type ActionDescription, joinParts, keepOrder } from './textParts';

const isTriggerWidget = isOneOf(MODBUS_GATEWAY_TRIGGER_WIDGETS);

function findPoint(registration: Registration, channelPk: ResourceId, datapointId?: string) {
  const model = acceptModbusGatewayRegistration(null, registration);
  return findModbusGatewayPoint(model, { channelPk, datapointId });
}

const fallbackTitle = (id: string | undefined) =>
  i18n.t('modbusGateway.datapointFallback', { id: id || '—' });

/** Which datapoint, how compared, and whether that can be told now. */
export function gatewayConditionText(
  condition: SceneCondition,
  { registration, channel }: SceneTarget,
): string {
  const { datapoint_id: id, op, val } = condition;
  const point = findPoint(registration, channel.pk, id);
  const title = point?.title ?? fallbackTitle(id);
  const deviceOnline = registration.device.is_online === true;
  const isKnown = isModbusGatewayConditionKnown(point, condition, { deviceOnline });
  return joinParts(
    `${title} ${comparisonText(op)} ${datapointValueText(val, point)}`,
    !isKnown && i18n.t('modbusGateway.conditionUnknownShort'),
  );
}

/** More than any datapoint has. */
const MOST_DECIMALS = 12;

/** A value as the datapoint shows it, with its unit. Null for a datapoint that has gone. */
export function datapointValueText(
  value: DatapointValue | null,
  point: Partial<Pick<ModbusDatapoint, 'decimals' | 'options' | 'unit'>> | null,
): string {
  const option = point?.options && findModbusGatewayOption({ options: point.options }, value);
  if (option) return option.label;
  if (value === null) return '—';
  if (typeof value === 'boolean') return i18n.t(value ? 'public.on' : 'public.off');
  if (!isFiniteNumber(value) && !isIntegerText(value)) return value;
  const { decimals, unit } = point ?? {};
  const number = !isFiniteNumber(value)
    ? localizeDigits(value)
    : decimals === undefined
      ? localizeNumber(value, MOST_DECIMALS)
      : localizeReading(value, decimals);
  return keepOrder(unit ? `${number} ${unit}` : number);
}

/** What is written or set off, and what speaks against it now. */
export function gatewayActionDescription(
  { data, presentation }: SceneAction,
  { registration, channel }: SceneTarget,
): ActionDescription {
  const id = typeof data.datapoint_id === 'string' ? data.datapoint_id : undefined;
  const point = findPoint(registration, channel.pk, id);
  // The datapoint as it was when someone chose it.
  const shown = presentation ?? point;
  const names = {
    group: shown?.group ? `${shown.group} · ` : '',
    point: shown?.title ?? fallbackTitle(id),
  };
  const isTrigger = data.action === 'trigger' || isTriggerWidget(point?.widget);
  const value = isSceneValue(data.value) ? data.value : null;
  const summary = isTrigger
    ? i18n.t('modbusGateway.sceneActionTriggerSummary', names)
    : i18n.t('modbusGateway.sceneActionWriteSummary', {
        ...names,
        value: datapointValueText(value, shown && { options: point?.options, ...shown }),
      });
  const problem = problemOf(data, registration, point, presentation?.revision);
  return {
    text: joinParts(summary, problem && i18n.t(problem)),
    hasWarning: problem !== null,
  };
}

function problemOf(
  data: PlainRecord,
  { device }: Registration,
  point: ModbusDatapoint | null,
  revision: number | null = null,
): PlainTextKey | null {
  if (!isModbusGatewaySceneAction(data)) return 'modbusGateway.sceneInvalidAction';
  if (!point) return 'modbusGateway.sceneDatapointUnavailable';
  if (revision !== null && revision !== point.revision) {
    return 'modbusGateway.sceneRevisionChanged';
  }
  if (!point.writable || !point.commandable) return 'modbusGateway.sceneNoLongerWritable';
  const isOnline = point.online && device.is_online === true;
  return isOnline ? null : 'modbusGateway.sceneOfflineCardWarning';
}
