import { isTrigger } from './control';
import type { DatapointValue, ModbusDatapoint } from './datapoint';
import {
  type GatewayWriteStatus,
  isFiniteNumber,
  isIntegerText,
  isLongInteger,
  isModbusGatewayUuid,
  isText,
  utf8Length,
} from './format';
import { findModbusGatewayOption } from './points';

/** What goes to the channel of a datapoint. A scene keeps it without `request_id`. */
export type ModbusGatewayCommand = {
  readonly datapoint_id: string;
  readonly request_id?: string;
} & ({ readonly action: 'write'; readonly value: DatapointValue } | { readonly action: 'trigger' });

export type WriteRefusal =
  | 'read_only'
  | 'invalid_boolean'
  | 'invalid_option'
  | 'invalid_text'
  | 'unsupported_widget'
  | 'invalid_integer_string'
  | 'invalid_number'
  | 'below_minimum'
  | 'above_maximum'
  | 'invalid_target'
  | 'invalid_request_id';

export const MOST_TEXT_BYTES = 32;

function refuse(code: WriteRefusal): never {
  throw new Error(code);
}

/** The value as it may be written. Throws a refusal, whose message is its code. */
export function normalizeModbusGatewayWriteValue(
  point: ModbusDatapoint,
  value: unknown,
): DatapointValue {
  if (!point.writable) refuse('read_only');
  switch (point.widget) {
    case 'boolean':
      return typeof value === 'boolean' ? value : refuse('invalid_boolean');
    case 'select':
      return findModbusGatewayOption(point, value)?.value ?? refuse('invalid_option');
    case 'text':
      return isText(value) && utf8Length(value) <= MOST_TEXT_BYTES ? value : refuse('invalid_text');
    case 'number':
    case 'gauge':
    case 'indicator':
      return checkNumber(point, value);
    case 'button':
    case 'command':
    case 'pulse':
      return refuse('unsupported_widget');
  }
}

/** Whole numbers are compared digit by digit: as a float, one beyond 2^53 would pass its bound. */
function checkNumber(point: ModbusDatapoint, value: unknown): DatapointValue {
  const isCounter = isIntegerText(point.value);
  const isExact = isCounter ? isIntegerText : isLongInteger;
  if (isExact(value)) {
    checkBounds(point, BigInt(value));
    return value;
  }
  if (isCounter) refuse('invalid_integer_string');
  if (!isFiniteNumber(value)) refuse('invalid_number');
  checkBounds(point, value);
  return value;
}

function checkBounds({ minimum, maximum }: ModbusDatapoint, value: number | bigint): void {
  if (minimum !== undefined && value < minimum) refuse('below_minimum');
  if (maximum !== undefined && value > maximum) refuse('above_maximum');
}

/** The command as a scene keeps it. A datapoint that is only set off ignores the value. */
export function buildModbusGatewaySceneAction(
  point: ModbusDatapoint | null | undefined,
  value?: unknown,
): ModbusGatewayCommand {
  if (!point || !isModbusGatewayUuid(point.datapointId)) refuse('invalid_target');
  const { datapointId: datapoint_id, widget } = point;
  if (!point.commandable) refuse('read_only');
  return isTrigger(widget)
    ? { action: 'trigger', datapoint_id }
    : { action: 'write', datapoint_id, value: normalizeModbusGatewayWriteValue(point, value) };
}

/** The command as it is sent. The gateway answers with `requestId`, drawn for this command alone. */
export function buildModbusGatewayIntent(
  point: ModbusDatapoint | null | undefined,
  value: unknown,
  requestId: string,
): { index: number; data: ModbusGatewayCommand } {
  const action = buildModbusGatewaySceneAction(point, value);
  if (!point || !isModbusGatewayUuid(requestId)) refuse('invalid_request_id');
  return { index: point.index, data: { ...action, request_id: requestId } };
}

/** What names a command that is under way. */
export interface SentCommand {
  readonly index: number;
  readonly datapointId: string;
  readonly requestId: string;
}

/** What the gateway says of this very command; null when it speaks of another. */
export function matchModbusGatewayFeedback(
  operation: SentCommand | null | undefined,
  point: ModbusDatapoint | null | undefined,
): { status: GatewayWriteStatus; error: string } | null {
  const write = point?.write;
  const isAnswer =
    operation &&
    write &&
    point.index === operation.index &&
    point.datapointId === operation.datapointId &&
    write.request_id === operation.requestId;
  return isAnswer ? { status: write.status, error: write.error ?? '' } : null;
}
