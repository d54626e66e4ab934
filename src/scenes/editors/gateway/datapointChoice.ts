import {
  buildModbusGatewaySceneAction,
  type ModbusGatewayCommand,
} from '../../../devices/special/gateway/model/command';
import { isTrigger } from '../../../devices/special/gateway/model/control';
import type {
  DatapointValue,
  ModbusDatapoint,
} from '../../../devices/special/gateway/model/datapoint';
import { parseGatewayDraft, readDraft } from '../../../devices/special/gateway/model/draft';
import {
  isGatewayRevision,
  isIntegerText,
  isLongInteger,
  isModbusGatewayUuid,
} from '../../../devices/special/gateway/model/format';
import {
  findModbusGatewayOption,
  findModbusGatewayPoint,
  modbusGatewayIdentityKey,
} from '../../../devices/special/gateway/model/points';
import type { ResourceId } from '../../../core/model/types';
import type { SceneCondition } from '../../model/scene';

/** What stands in the field: a value that was chosen, or a text that is being typed. Null for neither. */
export type Draft = DatapointValue | null;

/** On or off, also where the gateway reports 1 and 0. */
export const isSwitched = ({ value, widget }: ModbusDatapoint): boolean =>
  typeof value === 'boolean' || (widget === 'boolean' && typeof value !== 'string');

/** Whether its values are words. */
export function isWorded({ value, widget }: ModbusDatapoint): boolean {
  if (widget === 'text') return true;
  if (typeof value !== 'string') return false;
  // A counter beyond 2^53 comes as the text of its digits; an indicator may have "0" for a word.
  return !isIntegerText(value) || (widget === 'indicator' && !isLongInteger(value));
}

/** What may be written in a scene. It need not be reachable now. */
export const isActionPoint = (point: ModbusDatapoint): boolean =>
  point.writable && point.commandable;

export const isConditionPoint = (point: ModbusDatapoint): boolean =>
  isModbusGatewayUuid(point.datapointId) &&
  point.presentationValid &&
  isGatewayRevision(point.revision) &&
  point.revision > 0 &&
  operatorsFor(point).length > 0;

const SAME = ['==', '!='] as const;
const ALL_OPERATORS = [...SAME, '>', '>=', '<', '<='] as const;

/** The comparisons on offer, and the one that the scene has stored, though it is offered no more. */
export function operatorsFor(
  point: ModbusDatapoint | null,
  stored?: Pick<SceneCondition, 'op' | 'datapoint_id'>,
): readonly string[] {
  const offered = offeredFor(point);
  const isKept = stored && stored.datapoint_id === point?.datapointId;
  return isKept && !offered.includes(stored.op) ? [...offered, stored.op] : offered;
}

function offeredFor(point: ModbusDatapoint | null): readonly string[] {
  if (!point) return [];
  const { value, widget } = point;
  if (widget === 'select') return ['=='];
  if (isSwitched(point) || typeof value === 'string' || widget === 'text') return SAME;
  const isNumber = typeof value === 'number' || widget === 'number' || widget === 'gauge';
  return isNumber ? ALL_OPERATORS : [];
}

/**
 * The datapoint to begin with: the first one for something new. What was stored for one that has gone
 * chooses none, or one press would send its value to other equipment.
 */
export function startPoint(
  candidates: readonly ModbusDatapoint[],
  initial: { channelPk: ResourceId } | null,
  datapointId: unknown,
): string {
  if (!initial) return modbusGatewayIdentityKey(candidates[0]);
  const id = typeof datapointId === 'string' ? datapointId : '';
  const { channelPk } = initial;
  return modbusGatewayIdentityKey(
    findModbusGatewayPoint({ points: candidates }, { channelPk, datapointId: id }),
  );
}

/** The command for what stands in the field; null while the datapoint does not take it. */
export function commandFor(point: ModbusDatapoint, draft: Draft): ModbusGatewayCommand | null {
  const isAsChosen = isTrigger(point.widget) || isSwitched(point) || point.widget === 'select';
  const value = isAsChosen || draft === null ? draft : readDraft(point, String(draft));
  try {
    return value === undefined ? null : buildModbusGatewaySceneAction(point, value);
  } catch {
    return null;
  }
}

/** What the datapoint is compared with; null while the field holds no such value. */
export function targetFor(point: ModbusDatapoint, draft: Draft): DatapointValue | null {
  if (point.widget === 'select') return findModbusGatewayOption(point, draft)?.value ?? null;
  if (isSwitched(point)) return typeof draft === 'boolean' ? draft : null;
  if (draft === null) return null;
  return isWorded(point) ? String(draft) : parseGatewayDraft(point, String(draft));
}
