import { sameID } from '../../../../core/model/records';
import type { ResourceId } from '../../../../core/model/types';
import type { DatapointOption, ModbusDatapoint } from './datapoint';
import { type GatewayQuality, MODBUS_GATEWAY_QUALITY } from './format';

type Ordered = Pick<ModbusDatapoint, 'sortIndex' | 'title' | 'index'>;

// "Pump 2" before "pump 10". Building a collation costs far more than using it.
let collation: Intl.Collator | null = null;
function compareTexts(a: string, b: string): number {
  collation ??= new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });
  return collation.compare(a, b);
}

const compare = (a: Ordered, b: Ordered) =>
  a.sortIndex - b.sortIndex || compareTexts(a.title, b.title) || a.index - b.index;

export function sortModbusGatewayPoints<Point extends Ordered>(points: readonly Point[]): Point[] {
  return [...points].sort(compare);
}

/** The groups stand in the order of their first points. */
export function groupModbusGatewayPoints<Point extends Ordered & Pick<ModbusDatapoint, 'group'>>(
  points: readonly Point[],
): [group: string, points: Point[]][] {
  const groups = new Map<string, Point[]>();
  for (const point of sortModbusGatewayPoints(points)) {
    groups.set(point.group, [...(groups.get(point.group) ?? []), point]);
  }
  const first = ([, [point]]: [string, Point[]]) => point?.sortIndex ?? 0;
  return [...groups].sort((a, b) => first(a) - first(b) || compareTexts(a[0], b[0]));
}

/** Names a datapoint for as long as it is the same one in the same channel. */
export function modbusGatewayIdentityKey(
  point: Pick<ModbusDatapoint, 'index' | 'datapointId'> | null | undefined,
): string {
  return point ? `${point.index}:${point.datapointId}` : '';
}

interface PointFilter {
  channelPk?: ResourceId | null;
  channelIndex?: number | null;
  datapointId?: string | null;
}

export function findModbusGatewayPoint(
  model: { readonly points: readonly ModbusDatapoint[] } | null | undefined,
  { channelPk, channelIndex, datapointId }: PointFilter,
): ModbusDatapoint | null {
  const found = model?.points.find(
    (point) =>
      (channelPk == null || sameID(point.channelPk, channelPk)) &&
      (channelIndex == null || point.index === channelIndex) &&
      (datapointId == null || point.datapointId === datapointId),
  );
  return found ?? null;
}

/** The number 1 and the text "1" are two options. */
export function findModbusGatewayOption(
  point: Pick<ModbusDatapoint, 'options'>,
  value: unknown,
): DatapointOption | null {
  return point.options.find((option) => option.value === value) ?? null;
}

/** What a gateway that is offline told last says nothing of how things are. */
export const qualityNow = (
  { quality }: ModbusDatapoint,
  isGatewayOnline: boolean,
): GatewayQuality =>
  isGatewayOnline || quality !== MODBUS_GATEWAY_QUALITY.GOOD
    ? quality
    : MODBUS_GATEWAY_QUALITY.STALE;
