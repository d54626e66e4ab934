import type { PlainRecord, Registration } from '../../core/model/types';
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
import { latestGatewayModelOf } from '../../devices/special/gateway/model/inventory';
import {
  findModbusGatewayOption,
  findModbusGatewayPoint,
} from '../../devices/special/gateway/model/points';
import {
  isModbusGatewayConditionKnown,
  isModbusGatewaySceneAction,
} from '../../devices/special/gateway/model/sceneData';
import { localizeDigits, localizeNumber, localizeReading } from '../../i18n/digits';
import { fillIn, i18n, type PlainTextKey } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { comparisonText } from './comparisons';
import { isSceneValue, type SceneCondition } from './scene';
import type { SceneAction } from './sceneDraft';
import type { SceneTarget } from './sceneTargets';
import { type Description, keepOrder } from './textParts';

const isTriggerWidget = isOneOf(MODBUS_GATEWAY_TRIGGER_WIDGETS);

const findPoint = ({ registration, channel }: SceneTarget, datapointId?: string) =>
  findModbusGatewayPoint(latestGatewayModelOf(registration), {
    channelPk: channel.pk,
    datapointId,
  });

const fallbackTitle = (id: string | undefined) =>
  i18n.t('modbusGateway.datapointFallback', { id: id || '—' });

/** Why the datapoint will never start the scene; null while it can. */
export function datapointConditionFault(
  { datapoint_id: id, revision }: SceneCondition,
  target: SceneTarget,
): PlainTextKey | null {
  const point = findPoint(target, id);
  if (!point) return 'modbusGateway.sceneDatapointUnavailable';
  const isSame = point.datapointId === id && point.revision === revision;
  return isSame ? null : 'modbusGateway.conditionRevisionChanged';
}

/** Which datapoint, how compared, and what speaks against it now. */
export function gatewayConditionDescription(
  condition: SceneCondition,
  target: SceneTarget,
): Description {
  const { datapoint_id: id, op, val } = condition;
  const point = findPoint(target, id);
  const title = point?.title ?? fallbackTitle(id);
  const deviceOnline = target.registration.device.is_online === true;
  const isKnown = isModbusGatewayConditionKnown(point, condition, { deviceOnline });
  const problem =
    datapointConditionFault(condition, target) ?? 'modbusGateway.conditionUnknownShort';
  return {
    text: joinParts(
      fillIn(`%{title} ${comparisonText(op)} ${datapointValueText(val, point)}`, { title }),
      !isKnown && i18n.t(problem),
    ),
    hasWarning: !isKnown,
  };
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
  target: SceneTarget,
): Description {
  const id = idOf(data);
  const point = findPoint(target, id);
  // The datapoint as it was when someone chose it.
  const shown = presentation ?? point;
  const names = {
    group: shown?.group ? `${shown.group} · ` : '',
    point: shown?.title ?? fallbackTitle(id),
  };
  function summary(): string {
    if (data.action === 'trigger' || isTriggerWidget(point?.widget)) {
      return i18n.t('modbusGateway.sceneActionTriggerSummary', names);
    }
    if (!isSceneValue(data.value)) return names.group + names.point;
    const known = shown && { options: point?.options, ...shown };
    const value = datapointValueText(data.value, known);
    return i18n.t('modbusGateway.sceneActionWriteSummary', { ...names, value });
  }
  const problem =
    datapointActionFault(data, target) ??
    passingProblem(target.registration, point, presentation?.revision);
  return {
    text: joinParts(summary(), problem && i18n.t(problem)),
    hasWarning: problem !== null,
  };
}

const idOf = ({ datapoint_id: id }: PlainRecord) => (typeof id === 'string' ? id : undefined);

/** Why the scene will never reach the datapoint; null while it can. */
export function datapointActionFault(data: PlainRecord, target: SceneTarget): PlainTextKey | null {
  if (!isModbusGatewaySceneAction(data)) return 'modbusGateway.sceneInvalidAction';
  const point = findPoint(target, idOf(data));
  if (!point) return 'modbusGateway.sceneDatapointUnavailable';
  if (!point.commandable) return 'modbusGateway.sceneNoLongerWritable';
  return stillTakes(point, data) ? null : 'modbusGateway.sceneInvalidAction';
}

/** The datapoint may have become a button since, or a choice without this option. */
function stillTakes(point: ModbusDatapoint, { action, value }: PlainRecord): boolean {
  if (action === 'trigger') return isTriggerWidget(point.widget);
  if (point.widget === 'select') return findModbusGatewayOption(point, value) !== null;
  return !isTriggerWidget(point.widget);
}

/** What speaks against the action now, though the scene may reach the datapoint again. */
function passingProblem(
  { device }: Registration,
  point: ModbusDatapoint | null,
  revision: number | null = null,
): PlainTextKey | null {
  if (revision !== null && revision !== point?.revision) {
    return 'modbusGateway.sceneRevisionChanged';
  }
  const isOnline = point?.online && device.is_online === true;
  return isOnline ? null : 'modbusGateway.sceneOfflineCardWarning';
}
