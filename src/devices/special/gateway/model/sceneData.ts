import { isPlainRecord } from '../../../../core/model/records';
import type { ModbusGatewayCommand } from './command';
import { MOST_TEXT_BYTES } from './command';
import type { DatapointValue, ModbusDatapoint } from './datapoint';
import {
  isBoolean,
  isFiniteNumber,
  isGatewayRevision,
  isModbusGatewayUuid,
  isOneOf,
  isText,
  MODBUS_GATEWAY_QUALITY,
  utf8Length,
} from './format';

const OPERATORS = ['==', '!=', '>', '>=', '<', '<='] as const;

/** When a value of the plant starts a scene. It counts only for the datapoint as it was then. */
export interface ModbusGatewaySceneCondition {
  readonly key: 'value';
  readonly op: (typeof OPERATORS)[number];
  readonly val: DatapointValue;
  readonly datapoint_id: string;
  readonly revision: number;
}

/** How a datapoint looked when a scene was made with it. */
export type ModbusGatewayPresentation = Pick<
  ModbusDatapoint,
  'revision' | 'title' | 'group' | 'widget' | 'icon' | 'color' | 'unit' | 'decimals'
> & { readonly datapoint_id: string };

const ACTION_KEYS = {
  trigger: ['action', 'datapoint_id'],
  write: ['action', 'datapoint_id', 'value'],
} as const;

export function isModbusGatewaySceneAction(data: unknown): data is ModbusGatewayCommand {
  if (!isPlainRecord(data)) return false;
  const { action, value } = data;
  if (action !== 'write' && action !== 'trigger') return false;
  const keys: readonly string[] = ACTION_KEYS[action];
  return (
    isModbusGatewayUuid(data.datapoint_id) &&
    Object.keys(data).length === keys.length &&
    keys.every((key) => Object.hasOwn(data, key)) &&
    (action === 'trigger' || isBoolean(value) || isText(value) || isFiniteNumber(value))
  );
}

export function isModbusGatewaySceneCondition(
  condition: unknown,
): condition is ModbusGatewaySceneCondition {
  if (!isPlainRecord(condition)) return false;
  const { key, op, val, datapoint_id, revision } = condition;
  return (
    key === 'value' &&
    isOneOf(OPERATORS)(op) &&
    (isBoolean(val) ||
      isFiniteNumber(val) ||
      (isText(val) && utf8Length(val) <= MOST_TEXT_BYTES)) &&
    isModbusGatewayUuid(datapoint_id) &&
    isGatewayRevision(revision) &&
    revision > 0
  );
}

/** Whether it can be told right now if the condition holds. */
export function isModbusGatewayConditionKnown(
  point: ModbusDatapoint | null | undefined,
  condition: unknown,
  { deviceOnline = true }: { deviceOnline?: boolean } = {},
): boolean {
  return (
    !!point &&
    deviceOnline &&
    isModbusGatewaySceneCondition(condition) &&
    point.datapointId === condition.datapoint_id &&
    point.revision === condition.revision &&
    point.configured &&
    point.online &&
    point.quality === MODBUS_GATEWAY_QUALITY.GOOD &&
    point.value !== null
  );
}

export function buildModbusGatewayPresentation({
  datapointId: datapoint_id,
  revision,
  title,
  group,
  widget,
  icon,
  color,
  unit,
  decimals,
}: ModbusDatapoint): ModbusGatewayPresentation {
  return { datapoint_id, revision, title, group, widget, icon, color, unit, decimals };
}
