import type { RegistrationReport } from '../../../../core/model/merge';
import { isPlainRecord } from '../../../../core/model/records';
import {
  type DatapointRecord,
  type DatapointTombstone,
  isPoint,
  type ModbusDatapoint,
} from './datapoint';
import { readChannelIndex } from './format';
import { sortModbusGatewayPoints } from './points';
import { isDatapointData, normalizeDatapoint } from './readDatapoint';
import { type ModbusGatewayStatus, parseModbusGatewayStatus } from './status';

interface Datapoints {
  /** Every datapoint, removed ones included, by ascending index. */
  readonly records: readonly DatapointRecord[];
  /** The datapoints that are shown, in their order on the screen. */
  readonly points: readonly ModbusDatapoint[];
  readonly tombstones: readonly DatapointTombstone[];
  /** Channels that last held a datapoint which could not be told; -1 stands for one without an index. */
  readonly unreadable: readonly number[];
}

export interface ParsedChannels extends Datapoints {
  readonly valid: boolean;
  readonly reason: 'missing_channels' | 'malformed' | null;
}

/** The datapoints of one gateway. */
export interface ModbusGatewayModel extends Datapoints {
  /** False while any channel or the status is malformed: nothing may be commanded then. */
  readonly valid: boolean;
  /** The datapoints are those that the status speaks of, and new enough. */
  readonly synchronized: boolean;
  readonly status: ModbusGatewayStatus;
  readonly reason: ParsedChannels['reason'] | 'malformed_status';
}

const NOTHING: Datapoints = { records: [], points: [], tombstones: [], unreadable: [] };

export function parseModbusGatewayChannels(channels: unknown): ParsedChannels {
  if (typeof channels !== 'object' || channels === null) {
    return { ...NOTHING, valid: false, reason: 'missing_channels' };
  }
  const records = new Map<number, DatapointRecord>();
  const unreadable = new Set<number>();
  for (const entry of Object.values(channels)) {
    if (!isPlainRecord(entry) || !isDatapointData(entry.data)) continue;
    const record = normalizeDatapoint(entry);
    const index = readChannelIndex(entry.index) ?? -1;
    // Of two datapoints in one channel nobody knows the right one.
    if (!record || records.has(index)) unreadable.add(index);
    else records.set(index, record);
  }
  unreadable.forEach((index) => records.delete(index));
  const lists = listsOf(records);
  const valid = unreadable.size === 0 && lists.records.every(isSound);
  return { ...lists, unreadable: [...unreadable], valid, reason: valid ? null : 'malformed' };
}

const isSound = (record: DatapointRecord) => record.tombstone || record.presentationValid;

function listsOf(byIndex: ReadonlyMap<number, DatapointRecord>): Lists {
  const records = [...byIndex.values()].sort((a, b) => a.index - b.index);
  return {
    records,
    points: sortModbusGatewayPoints(records.filter(isPoint)),
    tombstones: records.filter((record) => record.tombstone),
  };
}

/** The gateway after news of it. Without a previous model the news are all that is known. */
export function acceptModbusGatewayRegistration(
  previous: ModbusGatewayModel | null,
  registration: RegistrationReport,
): ModbusGatewayModel {
  const parsed = parseModbusGatewayChannels(registration.device?.channels);
  return mergeDatapoints(previous, parsed, parseModbusGatewayStatus(registration));
}

/** `parsed` lies over `previous` channel by channel, and never backwards in version. */
export function mergeDatapoints(
  previous: ModbusGatewayModel | null,
  parsed: ParsedChannels,
  reported: ModbusGatewayStatus,
): ModbusGatewayModel {
  const status = reported.received || !previous ? reported : previous.status;
  const held = previous ?? NOTHING;
  const lists = mergeRecords(held, parsed.records);
  // What could not be read counts as such until its channel reports anew.
  const unreadable = new Set(held.unreadable);
  parsed.records.forEach(({ index }) => unreadable.delete(index));
  parsed.unreadable.forEach((index) => unreadable.add(index));
  const isMalformed =
    parsed.reason === 'malformed' || unreadable.size > 0 || !lists.records.every(isSound);
  const isUnknown =
    parsed.reason === 'missing_channels' &&
    (!previous || previous.reason === 'missing_channels') &&
    !status.received;
  const problem = status.valid ? (isUnknown ? 'missing_channels' : null) : 'malformed_status';
  const reason = isMalformed ? 'malformed' : problem;
  return {
    ...lists,
    unreadable: [...unreadable],
    status,
    valid: reason === null,
    synchronized: isSynchronized(lists, status),
    reason,
  };
}

type Lists = Pick<Datapoints, 'records' | 'points' | 'tombstones'>;

function mergeRecords(held: Lists, news: readonly DatapointRecord[]): Lists {
  const records = new Map(held.records.map((record) => [record.index, record]));
  for (const record of news) {
    const before = records.get(record.index);
    if (!before || !isOldNews(before, record)) records.set(record.index, record);
  }
  return listsOf(records);
}

function isOldNews(held: DatapointRecord, next: DatapointRecord): boolean {
  const isOther = held.datapointId !== next.datapointId;
  const isSameVersion = next.version !== null && next.version === held.version;
  return isOlder(next, held) || (isOther && (next.tombstone || isSameVersion));
}

/** False when either version is unknown. */
export function isOlder(a: DatapointRecord, b: DatapointRecord): boolean {
  return a.version !== null && b.version !== null && a.version < b.version;
}

/** Whether the datapoints are those that the status speaks of. */
function isSynchronized({ records, points }: Lists, status: ModbusGatewayStatus): boolean {
  const { received, valid, enabledChannels, expectedIndexes, expectedVersions } = status;
  if (!received) return points.length > 0;
  if (!valid || enabledChannels !== points.length) return false;
  const byIndex = new Map(records.map((record) => [record.index, record]));
  return (
    (expectedIndexes.length > 0 || enabledChannels === 0) &&
    expectedIndexes.every((index) => {
      const record = byIndex.get(index);
      const isNewEnough = (record?.version ?? -1) >= (expectedVersions[index] ?? 0);
      return record !== undefined && isSound(record) && isNewEnough;
    })
  );
}
