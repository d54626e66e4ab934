import { localizeNumber } from '../../../../i18n/digits';
import { i18n, type PlainTextKey } from '../../../../i18n/i18n';
import { matchesSearchText } from '../../../../i18n/searchText';
import type { Tone } from '../../../../theme/palettes';
import type { RefreshProblem } from '../controller/createGatewayInventoryRefresh';
import type { GatewayState } from '../controller/gatewayState';
import type { ModbusDatapoint } from '../model/datapoint';
import { MODBUS_GATEWAY_QUALITY } from '../model/format';

/** The datapoints in whose words all words of the query occur. */
export function filterGatewayPoints(
  points: readonly ModbusDatapoint[],
  query: string,
  commandableOnly = false,
): ModbusDatapoint[] {
  return points.filter(
    ({ commandable, title, group, description, key }) =>
      (!commandableOnly || commandable) &&
      matchesSearchText([title, group, description, key].join(' '), query),
  );
}

const PROBLEMS: Partial<Record<RefreshProblem, PlainTextKey>> = {
  timeout: 'modbusGateway.syncTimeout',
  permission: 'modbusGateway.syncPermission',
  identity: 'modbusGateway.syncIdentity',
  offline: 'modbusGateway.disabledDeviceOffline',
  incomplete: 'modbusGateway.syncIncomplete',
  incompatible: 'modbusGateway.syncIncompatible',
  changed: 'modbusGateway.syncChanged',
  unsupported_channels: 'modbusGateway.syncUnsupported',
  duplicate_identity: 'modbusGateway.syncDuplicateIdentity',
};

/** How far what is shown can be relied on. */
export function gatewaySyncMessage(
  { inventory, malformed, synchronized }: GatewayState,
  isConnected: boolean,
): PlainTextKey {
  const { phase, error, basis } = inventory;
  if (!isConnected) return 'modbusGateway.syncConnection';
  if (phase === 'checking') return 'modbusGateway.syncChecking';
  if (malformed) return 'modbusGateway.malformedState';
  if (error) return PROBLEMS[error] ?? 'modbusGateway.syncFailed';
  if (!synchronized) return 'modbusGateway.syncIncomplete';
  return basis === 'cloud' ? 'modbusGateway.syncCloud' : 'modbusGateway.syncInventory';
}

type CountKey = keyof GatewayState['summary'];

export interface GatewayCounts extends Readonly<Record<CountKey, number>> {
  /** There is something to count, or it is sure that there is nothing. */
  isKnown: boolean;
  /** Some datapoint may be missing or wrong. */
  isDoubtful: boolean;
}

export function gatewayCounts(state: GatewayState): GatewayCounts {
  const { points, summary, synchronized, malformed } = state;
  const isKnown = points.length > 0 || synchronized;
  return { ...summary, isKnown, isDoubtful: malformed || !synchronized };
}

export interface GatewayMetric {
  readonly key: CountKey;
  readonly label: string;
  readonly value: string;
  readonly tone?: Tone;
}

/** The counters of the card and the dialog. */
export function gatewayMetrics({ isKnown, isDoubtful, ...counts }: GatewayCounts): GatewayMetric[] {
  const { enabled, online, stale, error } = counts;
  const metric = (key: CountKey, tone?: Tone): GatewayMetric => ({
    key,
    label: i18n.t(`modbusGateway.${key}Short`),
    value: isKnown ? localizeNumber(counts[key], 0) : '—',
    tone,
  });
  const reachable = online < enabled ? 'warning' : 'success';
  return [
    metric('enabled', isDoubtful ? 'warning' : undefined),
    metric('online', isKnown ? reachable : undefined),
    metric('stale', stale > 0 ? 'warning' : undefined),
    metric('error', error > 0 ? 'danger' : undefined),
  ];
}

export interface Attention {
  readonly point: ModbusDatapoint;
  readonly reasonKey: PlainTextKey;
  readonly tone: Tone;
}

const { ERROR, STALE } = MODBUS_GATEWAY_QUALITY;

/** What someone who looks after the plant has to know first, the worst at the top. */
const ALARMS: readonly (Omit<Attention, 'point'> & {
  holds: (point: ModbusDatapoint) => boolean;
})[] = [
  {
    holds: ({ semantic, value }) => semantic === 'alarm' && value === true,
    reasonKey: 'modbusGateway.alarmActive',
    tone: 'danger',
  },
  {
    holds: ({ quality }) => quality === ERROR,
    reasonKey: 'modbusGateway.quality_error',
    tone: 'danger',
  },
  {
    holds: ({ online }) => !online,
    reasonKey: 'modbusGateway.datapointOffline',
    tone: 'warning',
  },
  {
    holds: ({ quality }) => quality === STALE,
    reasonKey: 'modbusGateway.quality_stale',
    tone: 'warning',
  },
];

export function pointsOfConcern(points: readonly ModbusDatapoint[]): Attention[] {
  const seen = new Set<ModbusDatapoint>();
  return ALARMS.flatMap(({ holds, ...alarm }) =>
    points.flatMap((point) => {
      if (seen.has(point) || !holds(point)) return [];
      seen.add(point);
      return [{ ...alarm, point }];
    }),
  );
}
