import { olderChannelVersion } from '../../../../core/model/channelVersion';
import type { RegistrationReport } from '../../../../core/model/merge';
import { idText } from '../../../../core/model/records';
import type { Channel, Registration } from '../../../../core/model/types';
import type { DatapointRecord } from './datapoint';
import {
  acceptModbusGatewayRegistration,
  isOlder,
  mergeDatapoints,
  type ModbusGatewayModel,
  type ParsedChannels,
  parseModbusGatewayChannels,
} from './gatewayModel';
import { type ModbusGatewayStatus, parseModbusGatewayStatus } from './status';

/**
 * What is known of a gateway's datapoints as a whole. Reports tell of one at a time; only a check of
 * all of them makes sure that none is missing.
 */
export interface GatewayInventory {
  /** Rises with every check that found other datapoints than before; 0 until the first. */
  readonly epoch: number;
  /** What the last check rested on: the gateway's own status, or the cloud's list alone. */
  readonly basis: 'inventory' | 'cloud' | null;
  /** Names a report that does not fit what was checked, until the next check. */
  readonly conflict: string | null;
  /** Channels whose last report could not be read: the datapoint before it stays. */
  readonly unreadable: readonly number[];
  /** Checked channels that hold another datapoint by now, as they were told last. */
  readonly replaced?: readonly Channel[];
}

declare module '../../../../core/model/types' {
  interface Registration {
    /** What the app itself found out about a gateway. It goes wherever the record goes. */
    gatewayInventoryState?: GatewayInventory;
  }
}

const UNCHECKED: GatewayInventory = { epoch: 0, basis: null, conflict: null, unreadable: [] };

export const gatewayInventoryOf = (registration: Registration): GatewayInventory =>
  registration.gatewayInventoryState ?? UNCHECKED;

const models = new WeakMap<Registration, ModbusGatewayModel>();

/** The datapoints of a gateway as the live home holds it. The same record gives the same model. */
export function gatewayModelOf(registration: Registration): ModbusGatewayModel {
  const held = models.get(registration);
  if (held) return held;
  const parsed = parseModbusGatewayChannels(registration.device.channels);
  const unreadable = [...parsed.unreadable, ...gatewayInventoryOf(registration).unreadable];
  const status = parseModbusGatewayStatus(registration);
  const model = mergeDatapoints(null, { ...parsed, unreadable }, status);
  models.set(registration, model);
  return model;
}

/**
 * The datapoints as the service told them last, checked or not. It runs the scenes: one that was
 * replaced starts none, whatever the card still shows.
 */
export function latestGatewayModelOf(registration: Registration): ModbusGatewayModel {
  const { replaced = [] } = gatewayInventoryOf(registration);
  if (replaced.length === 0) return gatewayModelOf(registration);
  const { device } = registration;
  const channels = Object.values(device.channels).map((held) => {
    const other = replaced.find(({ index }) => index === held.index);
    return other && !olderChannelVersion(other.version, held.version) ? other : held;
  });
  return acceptModbusGatewayRegistration(null, { device: { ...device, channels } });
}

/** Changes when another gateway stands behind the registration, or the same one behind another bridge. */
export function gatewayInventoryOwner({ pk, device }: Registration): string {
  const name = device.mac_address || (device.device_id ?? device.pk);
  return JSON.stringify([pk, name, device.bridged_by].map(idText));
}

/**
 * How the live home takes news of a gateway. Once its datapoints were checked, a report that speaks of
 * others changes none of them: it is noted as a conflict, which calls for another check.
 */
export function mergeGatewayInventoryRegistration(
  held: Registration,
  news: RegistrationReport,
  merged: Registration,
): Registration {
  if (gatewayInventoryOwner(held) !== gatewayInventoryOwner(merged)) return beginAnew(news, merged);
  const inventory = gatewayInventoryOf(held);
  const model = gatewayModelOf(held);
  const parsed = parseModbusGatewayChannels(news.device?.channels);
  const reported = parseModbusGatewayStatus(news);
  const isChecked = inventory.epoch > 0;
  const records = isChecked
    ? parsed.records.filter((record) => fits(model, record))
    : parsed.records;
  const next = mergeDatapoints(model, { ...parsed, records }, reported);
  const isConflict =
    isChecked &&
    (records.length < parsed.records.length ||
      parsed.reason === 'malformed' ||
      (reported.received && !(next.synchronized && isLaterStatus(model.status, reported))));
  return withGatewayInventory(merged, next.records, {
    ...inventory,
    conflict: isConflict ? conflictSignature(reported, parsed) : inventory.conflict,
    unreadable: next.unreadable,
    ...(isChecked && { replaced: replacedAfter(inventory, model, parsed) }),
  });
}

/** The channels in which another datapoint stands now, after news of them. */
function replacedAfter(
  { replaced = [] }: GatewayInventory,
  { records }: ModbusGatewayModel,
  { records: news }: ParsedChannels,
): Channel[] {
  const others = news.filter(({ index, datapointId }) =>
    records.some((held) => held.index === index && held.datapointId !== datapointId),
  );
  const isTold = (channel: Channel) => others.some(({ index }) => index === channel.index);
  return [
    ...replaced.filter((channel) => !isTold(channel)),
    ...others.map(({ channel }) => channel),
  ];
}

function beginAnew(news: RegistrationReport, merged: Registration): Registration {
  const { gatewayInventoryState: _, ...registration } = merged;
  const { channels = [], gateway_status } = news.device ?? {};
  return { ...registration, device: { ...merged.device, channels, gateway_status } };
}

export function withGatewayInventory(
  registration: Registration,
  records: readonly DatapointRecord[],
  gatewayInventoryState: GatewayInventory,
): Registration {
  const channels = records.map(({ channel }) => channel);
  return { ...registration, device: { ...registration.device, channels }, gatewayInventoryState };
}

/** Whether a record is news of a datapoint that was checked. */
function fits({ records }: ModbusGatewayModel, record: DatapointRecord): boolean {
  const held = records.find(({ index }) => index === record.index);
  return !!held && held.datapointId === record.datapointId && !isOlder(record, held);
}

/** How many channels the gateway counts, and which. */
export const topologyOf = (status: ModbusGatewayStatus) => [
  status.received,
  status.valid,
  status.enabledChannels,
  status.configuredChannels,
  status.expectedIndexes,
];

const isSameText = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** The same channels, none of them expected in an older version than before. */
function isLaterStatus(held: ModbusGatewayStatus, next: ModbusGatewayStatus): boolean {
  const isOlderAt = (index: number) =>
    (next.expectedVersions[index] ?? 0) < (held.expectedVersions[index] ?? 0);
  return isSameText(topologyOf(held), topologyOf(next)) && !next.expectedIndexes.some(isOlderAt);
}

/** The same for as long as the same datapoints are disputed, whatever their values. */
function conflictSignature(
  status: ModbusGatewayStatus,
  { records, unreadable }: ParsedChannels,
): string {
  const disputed = records.map(({ index, datapointId, revision }) => [
    index,
    datapointId,
    revision,
  ]);
  return JSON.stringify([topologyOf(status), status.expectedVersions, disputed, unreadable]);
}
