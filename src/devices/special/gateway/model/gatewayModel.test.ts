import { expect, it } from 'vitest';
import type { Channel, PlainRecord } from '../../../../core/model/types';
import {
  datapoint,
  datapointID,
  gatewayChannels,
  gatewayRegistration,
  gatewayStatus,
} from '../fakeGateway';
import { acceptModbusGatewayRegistration, parseModbusGatewayChannels } from './gatewayModel';
import { groupModbusGatewayPoints } from './points';
import { parseModbusGatewayStatus } from './status';

const titles = (channels: Channel[]) =>
  parseModbusGatewayChannels(channels).points.map(({ title }) => title);

it('shows datapoints by place and name, with their groups in the order of the first', () => {
  const channels = gatewayChannels([
    { title: 'pump 10', sort_index: 1, group: 'Water' },
    { title: 'Pump 2', sort_index: 1, group: 'Water' },
    { title: 'Outside', sort_index: 2, group: '' },
    { title: 'Boiler', sort_index: 0, group: 'Heat' },
  ]);
  expect(titles(channels)).toEqual(['Boiler', 'Pump 2', 'pump 10', 'Outside']);
  const groups = groupModbusGatewayPoints(parseModbusGatewayChannels(channels).points);
  expect(groups.map(([group, points]) => [group, points.length])).toEqual([
    ['Heat', 1],
    ['Water', 2],
    ['', 1],
  ]);
});

it('drops both datapoints that claim one channel, and says that something is wrong', () => {
  const [first, second, third] = gatewayChannels([{}, {}, {}]);
  const parsed = parseModbusGatewayChannels([first, second, { ...third, index: 1 }]);
  expect(parsed).toMatchObject({ valid: false, reason: 'malformed', unreadable: [1] });
  expect(parsed.records.map(({ index }) => index)).toEqual([0]);
});

it('passes over free slots and channels of other kinds', () => {
  const channels = [{ index: 0, data: {} }, { index: 1, data: { kind: 'log' } }, null];
  expect(parseModbusGatewayChannels(channels)).toMatchObject({ valid: true, records: [] });
  expect(parseModbusGatewayChannels(undefined).reason).toBe('missing_channels');
});

const accept = (device: Parameters<typeof gatewayRegistration>[0]) =>
  acceptModbusGatewayRegistration(null, gatewayRegistration(device));

it('agrees with a status that counts the same datapoints and expects none to be newer', () => {
  const removed = { configured: false, enabled: false };
  const channels = gatewayChannels([{}, {}, removed], 5);
  const isSynchronized = (versions: PlainRecord, enabled?: number) =>
    accept({ channels, gateway_status: gatewayStatus(versions, enabled) }).synchronized;
  expect(isSynchronized({ 0: 5, 1: 5, 2: 1 }, 2)).toBe(true);
  expect(isSynchronized({ 0: 5, 1: 5, 2: 6 }, 2)).toBe(false);
  expect(isSynchronized({ 0: 5, 1: 5 })).toBe(true);
  expect(isSynchronized({ 0: 5 })).toBe(false);
  expect(accept({ channels: [], gateway_status: gatewayStatus({}) }).synchronized).toBe(true);
  expect(accept({ channels: [] }).synchronized).toBe(false);
  expect(accept({ channels }).synchronized).toBe(true);
});

it.each<[string, PlainRecord, boolean]>([
  ['sound', gatewayStatus({ 0: 1 }), true],
  ['with its capacity in digits', { ...gatewayStatus({ 0: 1 }), channel_capacity: '256' }, true],
  ['of another capacity', { ...gatewayStatus({ 0: 1 }), channel_capacity: 255 }, false],
  ['that names a channel twice', gatewayStatus({ 1: 5, '01': 5 }, 1), false],
  ['that expects fewer channels than it counts', gatewayStatus({ 0: 1 }, 2), false],
  ['with a malformed version', gatewayStatus({ 0: 1, 1: -1 }, 1), false],
  [
    'with fewer configured than enabled',
    { ...gatewayStatus({ 0: 1 }), configured_channels: 0 },
    false,
  ],
])('reads a status %s', (_, status, valid) => {
  expect(parseModbusGatewayStatus({ device: { gateway_status: status } }).valid).toBe(valid);
  const older = { gateway_status: {}, status };
  expect(parseModbusGatewayStatus({ device: older }).valid).toBe(valid);
});

const at = (version: number | null, fields: PlainRecord = {}): Channel => ({
  index: 0,
  version,
  data: datapoint(fields),
});
const other = { datapoint_id: datapointID(9) };
const removed = { enabled: false, configured: false };

it.each<[string, Channel, Channel, 'held' | 'next']>([
  ['older', at(7), at(5, { value: 20 }), 'held'],
  ['as new, and of another datapoint', at(7), at(7, other), 'held'],
  ['newer, and of another datapoint', at(7), at(8, other), 'next'],
  ['of another datapoint, without versions', at(null), at(null, other), 'next'],
  ['the removal of another datapoint', at(7), at(9, { ...other, ...removed }), 'held'],
  ['the removal of this one', at(7), at(8, removed), 'next'],
])('takes a report that is %s, or keeps what it has', (_, held, next, expected) => {
  const before = accept({ channels: [held] });
  const after = acceptModbusGatewayRegistration(before, { device: { channels: [next] } });
  expect(after.records[0]?.channel).toBe({ held, next }[expected]);
});

it('stays out of order until the very datapoint that was malformed reports anew', () => {
  const before = accept({ channels: gatewayChannels([{}, {}]) });
  const report = (index: number, fields: PlainRecord) => ({
    device: {
      channels: [
        { index, version: 2, data: datapoint({ datapoint_id: datapointID(index), ...fields }) },
      ],
    },
  });
  for (const broken of [{ schema: 3 }, { decimals: 13 }]) {
    const malformed = acceptModbusGatewayRegistration(before, report(0, broken));
    expect(malformed).toMatchObject({ valid: false, reason: 'malformed' });
    expect(malformed.points).toHaveLength(2);
    const next = acceptModbusGatewayRegistration(malformed, report(1, { value: 11 }));
    expect(next.valid).toBe(false);
    expect(acceptModbusGatewayRegistration(next, report(0, {})).valid).toBe(true);
  }
});
