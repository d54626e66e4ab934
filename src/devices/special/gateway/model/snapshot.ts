import { isPlainRecord } from '../../../../core/model/records';
import type { Registration } from '../../../../core/model/types';
import type { DatapointRecord } from './datapoint';
import { readChannelIndex } from './format';
import { isOlder, type ModbusGatewayModel } from './gatewayModel';
import { gatewayInventoryOf, gatewayModelOf, topologyOf, withGatewayInventory } from './inventory';
import { isDatapointData } from './readDatapoint';

/** What the service says of all datapoints at once may be partial as well. */
export type SnapshotProblem =
  'incompatible' | 'unsupported_channels' | 'duplicate_identity' | 'incomplete';

/** A channel that the service lists before the gateway has described it. */
export function isGatewayCloudPlaceholder(channel: unknown): boolean {
  if (!isPlainRecord(channel)) return false;
  const { index, pk, data, version = null } = channel;
  return (
    typeof index === 'number' &&
    readChannelIndex(index) !== null &&
    Number.isInteger(pk) &&
    Number(pk) > 0 &&
    isPlainRecord(data) &&
    Object.keys(data).length === 0 &&
    (version === null || version === 0 || version === '0')
  );
}

const channelsOf = ({ device }: Registration) => Object.values(device.channels);

const isRepeated = (values: readonly unknown[]) => new Set(values).size < values.length;

export function gatewaySnapshotProblem(registration: Registration): SnapshotProblem | null {
  const model = gatewayModelOf(registration);
  if (!model.valid) return 'incompatible';
  const channels = channelsOf(registration);
  const isKnown = (channel: { data: unknown }) =>
    isDatapointData(channel.data) || isGatewayCloudPlaceholder(channel);
  if (!channels.every(isKnown)) return 'unsupported_channels';
  if (isRepeated(channels.map(({ index }) => index))) return 'incompatible';
  if (isRepeated(model.records.map(({ datapointId }) => datapointId))) return 'duplicate_identity';
  return model.status.received && !model.synchronized ? 'incomplete' : null;
}

/** What describes a datapoint. The rest of its keys tell how it stands at the moment. */
const CONFIGURATION = [
  'kind',
  'schema',
  'configured',
  'enabled',
  'datapoint_id',
  'revision',
  'key',
  'title',
  'description',
  'group',
  'sort_index',
  'semantic',
  'widget',
  'size',
  'color',
  'icon',
  'unit',
  'decimals',
  'writable',
  'confirm',
  'minimum',
  'maximum',
  'step',
  'options',
  'thresholds',
  'display',
  'history',
];

const configurationOf = ({ index, channelPk, channel }: DatapointRecord) =>
  JSON.stringify([index, channelPk, ...CONFIGURATION.map((key) => channel.data[key] ?? null)]);

/** The same text as long as the same datapoints are described in the same way. */
export function gatewayConfigurationFingerprint(model: ModbusGatewayModel | null): string | null {
  if (!model) return null;
  const { valid, status, records } = model;
  return JSON.stringify([valid, topologyOf(status), records.map(configurationOf)]);
}

/** Two reads of the service with the same text agree. Null for one that cannot be relied on. */
export function gatewaySnapshotFingerprint(registration: Registration): string | null {
  if (gatewaySnapshotProblem(registration)) return null;
  const { status, records } = gatewayModelOf(registration);
  const placeholders = channelsOf(registration)
    .filter(isGatewayCloudPlaceholder)
    .map(({ index = 0, pk }) => [index, pk] as const)
    .sort(([a], [b]) => a - b);
  return JSON.stringify([
    topologyOf(status),
    records.map(configurationOf),
    placeholders,
    isOnline(registration),
  ]);
}

export const isOnline = ({ device }: Registration) => Number(device.is_online) === 1;

/**
 * The held gateway with its datapoints as two reads agreed on them; null when they cannot be used.
 * `told` are the channels that reported during the check.
 */
export function reconcileGatewaySnapshot(
  held: Registration,
  snapshot: Registration,
  told: ReadonlySet<number>,
): Registration | null {
  if (gatewaySnapshotProblem(snapshot)) return null;
  const { epoch } = gatewayInventoryOf(held);
  const before = new Map(gatewayModelOf(held).records.map((record) => [record.index, record]));
  const { records, status } = gatewayModelOf(snapshot);
  const isOther =
    epoch === 0 ||
    records.length !== before.size ||
    records.some((record) => !isSameDatapoint(before.get(record.index), record));
  // A report about datapoints that were replaced says nothing of those in their place.
  const mayBeNewer = epoch === 0 || !isOther;
  const current = records.map((record) => {
    const live = told.has(record.index) && mayBeNewer ? before.get(record.index) : undefined;
    return live && isLaterState(live, record) ? live : record;
  });
  const device = { ...held.device, gateway_status: snapshot.device.gateway_status };
  return withGatewayInventory({ ...held, device }, current, {
    epoch: isOther ? epoch + 1 : epoch,
    basis: status.received ? 'inventory' : 'cloud',
    conflict: null,
    unreadable: [],
  });
}

function isLaterState(live: DatapointRecord, listed: DatapointRecord): boolean {
  const isKnown = listed.version === null || live.version !== null;
  return isKnown && !isOlder(live, listed) && configurationOf(live) === configurationOf(listed);
}

/** Values and looks may differ. A version that went back means that the gateway began anew. */
function isSameDatapoint(held: DatapointRecord | undefined, next: DatapointRecord): boolean {
  return (
    !!held &&
    held.datapointId === next.datapointId &&
    held.channelPk === next.channelPk &&
    held.revision === next.revision &&
    held.enabled === next.enabled &&
    held.configured === next.configured &&
    !isOlder(next, held)
  );
}
