import { isPlainRecord } from '../../../../core/model/records';
import type { PlainRecord } from '../../../../core/model/types';
import { isValidChannel } from '../../../../core/model/validate';
import { isSemantic } from './appearance';
import {
  DATAPOINT_SIZES,
  type DatapointIdentity,
  type DatapointOption,
  type DatapointRecord,
  type DatapointValue,
  type ModbusDatapoint,
  type WriteFeedback,
} from './datapoint';
import {
  isBoolean,
  isFilledText,
  isFiniteNumber,
  isGatewayRevision,
  isLongInteger,
  isModbusGatewayUuid,
  isOneOf,
  isSafeColor,
  isText,
  MODBUS_GATEWAY_DISPLAY_CONTROLS,
  MODBUS_GATEWAY_HISTORY_CHARTS,
  MODBUS_GATEWAY_HISTORY_RANGES,
  MODBUS_GATEWAY_QUALITY,
  MODBUS_GATEWAY_WIDGETS,
  MODBUS_GATEWAY_WRITE_STATUSES,
  parseModbusGatewayVersion,
  readChannelIndex,
} from './format';

const MOST_OPTIONS = 64;
const MOST_DECIMALS = 12;

const isValue = (value: unknown): value is DatapointValue =>
  isBoolean(value) || isText(value) || isFiniteNumber(value);
const isWholeNumber = (value: unknown): value is number => Number.isInteger(value);
const isDecimals = (value: unknown): value is number =>
  isWholeNumber(value) && value >= 0 && value <= MOST_DECIMALS;
const isPositive = (value: unknown): value is number => isFiniteNumber(value) && value > 0;

type ChannelEnvelope = PlainRecord & { index: number; version?: number | null };

/** Null when the entry is no channel, or its index or version cannot be read. */
export function normalizeChannelEnvelope(entry: unknown): ChannelEnvelope | null {
  if (!isPlainRecord(entry)) return null;
  if (isEnvelope(entry)) return entry;
  const index = readChannelIndex(entry.index);
  const version = entry.version == null ? null : parseModbusGatewayVersion(entry.version);
  if (index === null || (version === null && entry.version != null)) return null;
  return { ...entry, index, version };
}

/** Most channels have their numbers already: they stay the objects that they are. */
function isEnvelope(entry: PlainRecord): entry is ChannelEnvelope {
  const { index, version = null } = entry;
  return (
    typeof index === 'number' &&
    readChannelIndex(index) !== null &&
    (version === null ||
      (typeof version === 'number' && parseModbusGatewayVersion(version) !== null))
  );
}

/** Whether the data of a channel are meant as a datapoint, sound or not. */
export const isDatapointData = (data: unknown): data is PlainRecord =>
  isPlainRecord(data) && data.kind === 'modbus_datapoint';

const known = new WeakMap<object, DatapointRecord | null>();

/**
 * Null when the entry does not say which datapoint it is. The same entry gives the same record, so
 * that a tile can tell whether its datapoint changed.
 */
export function normalizeDatapoint(entry: PlainRecord): DatapointRecord | null {
  const held = known.get(entry);
  if (held !== undefined) return held;
  const record = readDatapoint(normalizeChannelEnvelope(entry));
  known.set(entry, record);
  return record;
}

function readDatapoint(channel: ChannelEnvelope | null): DatapointRecord | null {
  if (!channel || !isValidChannel(channel)) return null;
  const { index, version = null, pk = null, data } = channel;
  const { configured, enabled, datapoint_id: datapointId, revision } = data;
  if (!isDatapointData(data) || data.schema !== 2) return null;
  if (!isBoolean(configured) || !isBoolean(enabled) || !isFilledText(datapointId)) return null;
  const identity: DatapointIdentity = {
    index,
    channelPk: pk,
    version,
    datapointId,
    revision: isGatewayRevision(revision) ? revision : null,
    configured,
    enabled,
    channel,
  };
  return enabled
    ? { ...identity, tombstone: false, ...readPresentation(identity, data) }
    : { ...identity, tombstone: true };
}

/** Reads what it can, and tells whether all of it was as it must be. */
function readPresentation(
  { index, datapointId, revision, configured }: DatapointIdentity,
  data: PlainRecord,
): Omit<ModbusDatapoint, keyof DatapointIdentity | 'tombstone'> {
  let isSound = isModbusGatewayUuid(datapointId) && revision !== null && configured;
  function read<T>(value: unknown, accepts: (value: unknown) => value is T, otherwise: T): T {
    if (accepts(value)) return value;
    isSound = false;
    return otherwise;
  }
  /** A key that may be missing. */
  function readOptional<T>(value: unknown, accepts: (value: unknown) => value is T): T | undefined {
    return value == null ? undefined : read<T | undefined>(value, accepts, undefined);
  }
  const displayData = read(data.display, isPlainRecord, {});
  const historyData = read(data.history, isPlainRecord, {});

  const key = read(data.key, isFilledText, '');
  const title = read(data.title, isFilledText, key || `#${index + 1}`);
  const semantic = read(data.semantic, isText, '');
  const widgetName = read(data.widget, isFilledText, '');
  const widget = isOneOf(MODBUS_GATEWAY_WIDGETS)(widgetName) ? widgetName : 'indicator';
  const color = read(data.color, isText, '');
  const minimum = toBound(readOptional(data.minimum, isBound));
  const maximum = toBound(readOptional(data.maximum, isBound));
  const step = readOptional(data.step, isPositive);
  const options = normalizeModbusGatewayOptions(data.options);
  const thresholds = normalizeModbusGatewayThresholds(data.thresholds);
  const isWritable = read(data.writable, isBoolean, false);
  const needsConfirmation = read(data.confirm, isBoolean, false);
  const display = {
    control: read(displayData.control, isOneOf(MODBUS_GATEWAY_DISPLAY_CONTROLS), 'readonly'),
    showHistory: read(displayData.show_history, isBoolean, false),
    showDescription: read(displayData.show_description, isBoolean, false),
  };
  const history = {
    enabled: read(historyData.enabled, isBoolean, false),
    defaultRange: read(historyData.default_range, isOneOf(MODBUS_GATEWAY_HISTORY_RANGES), '24h'),
    chart: read(historyData.chart, isOneOf(MODBUS_GATEWAY_HISTORY_CHARTS), 'line'),
  };
  const rest = {
    description: read(data.description, isText, ''),
    group: read(data.group, isText, ''),
    sortIndex: read(data.sort_index, isWholeNumber, index),
    size: read(data.size, isOneOf(DATAPOINT_SIZES), 'medium'),
    icon: read(data.icon, isText, ''),
    unit: read(data.unit, isText, ''),
    decimals: read(data.decimals, isDecimals, 0),
    value: data.value === null ? null : read(data.value, isValue, null),
    quality: read(
      data.quality,
      isOneOf(Object.values(MODBUS_GATEWAY_QUALITY)),
      MODBUS_GATEWAY_QUALITY.UNAVAILABLE,
    ),
    online: read(data.online, isBoolean, false),
  };
  const presentationValid =
    isSound &&
    options !== null &&
    thresholds !== null &&
    !(minimum !== undefined && maximum !== undefined && minimum > maximum) &&
    (history.enabled || !display.showHistory);
  const writable = presentationValid && isWritable;
  return {
    presentationValid,
    key,
    title,
    semantic: isSemantic(semantic) ? semantic : 'generic',
    widget,
    color: isSafeColor(color) ? color : '',
    writable,
    commandable: writable && display.control !== 'readonly' && widget !== 'indicator',
    confirm: presentationValid && needsConfirmation,
    options: options ?? [],
    thresholds: thresholds ?? [],
    display,
    history,
    ...(minimum !== undefined && { minimum }),
    ...(maximum !== undefined && { maximum }),
    ...(step !== undefined && { step }),
    ...rest,
    sampledAt: readTime(data.sampled_at),
    error: isText(data.error) ? data.error : '',
    write: readFeedback(data.write),
  };
}

const isBound = (value: unknown): value is number | string =>
  isFiniteNumber(value) || isLongInteger(value);

function toBound(bound: number | string | undefined): number | bigint | undefined {
  return typeof bound === 'string' ? BigInt(bound) : bound;
}

/** Null when one option is malformed or there are too many: a part of a choice would mislead. */
export function normalizeModbusGatewayOptions(list: unknown): DatapointOption[] | null {
  if (!Array.isArray(list) || list.length > MOST_OPTIONS) return null;
  const options = list.flatMap((option: unknown) => {
    if (!isPlainRecord(option)) return [];
    const { value, label, icon, color } = option;
    return isValue(value) && isText(label) && isText(icon) && isText(color)
      ? [{ value, label, icon, color: isSafeColor(color) ? color : '' }]
      : [];
  });
  return options.length === list.length ? options : null;
}

export function normalizeModbusGatewayThresholds(list: unknown): unknown[] | null {
  return Array.isArray(list) ? [...list] : null;
}

function readTime(seconds: unknown): number | null {
  return isFiniteNumber(seconds) && Number.isSafeInteger(seconds) && seconds >= 0 ? seconds : null;
}

function readFeedback(write: unknown): WriteFeedback | null {
  if (!isPlainRecord(write)) return null;
  const { request_id, status, error } = write;
  const isKnown = isOneOf(MODBUS_GATEWAY_WRITE_STATUSES);
  if (!isModbusGatewayUuid(request_id) || !isKnown(status)) return null;
  return { request_id, status, ...(isText(error) && { error }) };
}
