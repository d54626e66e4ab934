import type { RegistrationReport } from '../../../../core/model/merge';
import { isPlainRecord } from '../../../../core/model/records';
import {
  MODBUS_GATEWAY_CHANNEL_CAPACITY,
  parseModbusGatewayVersion,
  readChannelCount,
  readChannelIndex,
} from './format';

/** What the gateway says of its channels: how many count, and how new each has to be. */
export interface ModbusGatewayStatus {
  /** False when the gateway said nothing of the kind. */
  readonly received: boolean;
  readonly valid: boolean;
  readonly enabledChannels: number | null;
  readonly configuredChannels: number | null;
  /** Ascending. */
  readonly expectedIndexes: readonly number[];
  readonly expectedVersions: Readonly<Record<number, number>>;
}

const NOT_RECEIVED: ModbusGatewayStatus = {
  received: false,
  valid: true,
  enabledChannels: null,
  configuredChannels: null,
  expectedIndexes: [],
  expectedVersions: {},
};

export function parseModbusGatewayStatus(registration: RegistrationReport): ModbusGatewayStatus {
  const places = [registration.device, registration].flatMap((record: unknown) =>
    isPlainRecord(record) ? [record.gateway_status, record.status] : [],
  );
  const source = places.filter(isPlainRecord).find((place) => 'enabled_channels' in place);
  if (!source) return NOT_RECEIVED;
  const enabledChannels = readChannelCount(source.enabled_channels);
  const configuredChannels = readChannelCount(source.configured_channels);
  const versions = isPlainRecord(source.version) ? Object.entries(source.version) : null;
  const expected = new Map<number, number>();
  for (const [key, value] of versions ?? []) {
    const index = readChannelIndex(key);
    const version = parseModbusGatewayVersion(value);
    if (index !== null && version !== null) expected.set(index, version);
  }
  return {
    received: true,
    valid:
      enabledChannels !== null &&
      // A malformed entry, or a second one for the same channel, leaves `expected` shorter than the list.
      expected.size === versions?.length &&
      expected.size >= enabledChannels &&
      (source.configured_channels == null ||
        (configuredChannels !== null && configuredChannels >= enabledChannels)) &&
      (source.channel_capacity == null ||
        Number(source.channel_capacity) === MODBUS_GATEWAY_CHANNEL_CAPACITY),
    enabledChannels,
    configuredChannels,
    expectedIndexes: [...expected.keys()].sort((a, b) => a - b),
    expectedVersions: Object.fromEntries(expected),
  };
}
