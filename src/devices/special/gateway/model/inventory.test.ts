import { expect, it } from 'vitest';
import { mergeDeviceRegistration, type RegistrationReport } from '../../../../core/model/merge';
import type { Channel, PlainRecord, Registration } from '../../../../core/model/types';
import {
  datapoint,
  datapointID,
  gatewayChannels,
  gatewayRegistration,
  gatewayStatus,
} from '../fakeGateway';
import {
  gatewayInventoryOf,
  gatewayModelOf,
  latestGatewayModelOf,
  mergeGatewayInventoryRegistration,
} from './inventory';
import {
  gatewaySnapshotFingerprint,
  gatewaySnapshotProblem,
  reconcileGatewaySnapshot,
} from './snapshot';

const NOBODY: ReadonlySet<number> = new Set();

function take(held: Registration, device: RegistrationReport['device']): Registration {
  const news = { pk: held.pk, device };
  return mergeGatewayInventoryRegistration(held, news, mergeDeviceRegistration(held, news));
}

function check(held: Registration, snapshot = held, told = NOBODY): Registration {
  const checked = reconcileGatewaySnapshot(held, snapshot, told);
  if (!checked) throw new Error('The snapshot cannot be used');
  return checked;
}

const values = (registration: Registration) =>
  gatewayModelOf(registration).points.map(({ value }) => value);

const channel = (index: number, version: number, fields = {}): Channel => ({
  pk: 1000 + index,
  index,
  version,
  data: datapoint({ datapoint_id: datapointID(index), sort_index: index, ...fields }),
});

it('takes new values of checked datapoints, and new datapoints only by another check', () => {
  const checked = check(gatewayRegistration());
  expect(gatewayInventoryOf(checked)).toMatchObject({ epoch: 1, basis: 'cloud', conflict: null });

  const reported = take(checked, { channels: [channel(0, 2, { value: 20 })] });
  expect([values(reported), gatewayInventoryOf(reported).conflict]).toEqual([[20, 10], null]);

  const strangers = [
    channel(2, 9),
    channel(0, 9, { datapoint_id: datapointID(9) }),
    channel(0, 1, { value: 30 }),
  ];
  for (const stranger of strangers) {
    const disputed = take(reported, { channels: [stranger] });
    expect(values(disputed)).toEqual([20, 10]);
    const { conflict } = gatewayInventoryOf(disputed);
    expect(conflict).toEqual(expect.any(String));
    // The same report again is no news.
    expect(gatewayInventoryOf(take(disputed, { channels: [stranger] })).conflict).toBe(conflict);
  }
});

it('knows at once which datapoint was replaced, though it shows the checked one until the next check', () => {
  const checked = check(gatewayRegistration());
  const latest = (registration: Registration) =>
    latestGatewayModelOf(registration).points.map(({ datapointId }) => datapointId);
  const [first, second] = [datapointID(0), datapointID(1)];
  const late = take(checked, { channels: [channel(0, 0, { datapoint_id: datapointID(9) })] });
  expect(latest(late)).toEqual([first, second]);
  const replaced = take(late, { channels: [channel(0, 5, { datapoint_id: datapointID(9) })] });
  expect([values(replaced), latest(replaced)]).toEqual([
    [10, 10],
    [datapointID(9), second],
  ]);
  // A reply that is older than the report.
  expect(latest(take(replaced, { channels: [channel(0, 1)] }))).toEqual([datapointID(9), second]);
  expect(latest(check(replaced, gatewayRegistration()))).toEqual([first, second]);
});

it('calls for a check when the status counts other channels', () => {
  const gateway = gatewayRegistration({ gateway_status: gatewayStatus({ 0: 1, 1: 1 }) });
  const checked = check(gateway);
  expect(gatewayInventoryOf(checked).basis).toBe('inventory');
  const same = take(checked, { ...gateway.device });
  expect(gatewayInventoryOf(same).conflict).toBeNull();
  const more = take(checked, { gateway_status: gatewayStatus({ 0: 1, 1: 1, 2: 1 }) });
  expect(gatewayInventoryOf(more).conflict).toEqual(expect.any(String));
});

it('begins a new epoch with other datapoints, and keeps it while only values change', () => {
  const checked = check(gatewayRegistration());
  const newer = gatewayRegistration({ channels: gatewayChannels([{ value: 50 }, {}], 2) });
  const again = check(checked, newer);
  expect([gatewayInventoryOf(again).epoch, values(again)]).toEqual([1, [50, 10]]);
  const others = [
    gatewayChannels([{}, {}, {}], 3),
    gatewayChannels([{ revision: 2 }, {}], 3),
    // A gateway that was reset counts its versions anew.
    gatewayChannels([{ value: 7 }, {}], 1),
  ];
  for (const channels of others) {
    const replaced = check(again, gatewayRegistration({ channels }), new Set([0]));
    expect(gatewayInventoryOf(replaced).epoch).toBe(2);
    expect(values(replaced)).toEqual(channels.map(({ data }) => data['value']));
  }
});

it('prefers what was reported during the check, unless it was described otherwise since', () => {
  const gateway = gatewayRegistration();
  const live = take(gateway, { channels: [channel(0, 2, { value: 20 })] });
  expect(values(check(live, gateway, new Set([0])))).toEqual([20, 10]);
  expect(values(check(live, gateway, NOBODY))).toEqual([10, 10]);
  const renamed = gatewayRegistration({
    channels: [channel(0, 2, { title: 'New' }), channel(1, 1)],
  });
  expect(values(check(live, renamed, new Set([0])))).toEqual([10, 10]);
});

it('begins anew with the gateway that takes the place of another', () => {
  const checked = check(gatewayRegistration());
  const replaced = take(checked, { bridged_by: 5, channels: [channel(4, 1)] });
  expect([gatewayInventoryOf(replaced).epoch, values(replaced)]).toEqual([0, [10]]);
});

const slot = (fields = {}): Channel => ({ pk: 12, index: 5, version: 0, data: {}, ...fields });

it.each([
  [null, [slot()]],
  ['unsupported_channels', [slot({ version: 3 })]],
  ['unsupported_channels', [slot({ data: { kind: 'log' } })]],
  ['incompatible', [slot(), slot()]],
  ['incompatible', [channel(5, 1, { decimals: 13 })]],
  ['duplicate_identity', [channel(5, 1, { datapoint_id: datapointID(0) })]],
])('finds %s in a list of channels', (problem, more) => {
  const { channels } = gatewayRegistration().device;
  const snapshot = gatewayRegistration({ channels: [...Object.values(channels), ...more] });
  expect(gatewaySnapshotProblem(snapshot)).toBe(problem);
  expect(reconcileGatewaySnapshot(gatewayRegistration(), snapshot, NOBODY) === null).toBe(
    !!problem,
  );
});

it('finds two reads equal whatever the values, and not when a description or the connection changed', () => {
  const fingerprint = (fields: PlainRecord, device = {}) =>
    gatewaySnapshotFingerprint(
      gatewayRegistration({ channels: gatewayChannels([fields]), ...device }),
    );
  const first = fingerprint({});
  expect(fingerprint({ value: 99, quality: 2, online: false })).toBe(first);
  expect(fingerprint({ title: 'New' })).not.toBe(first);
  expect(fingerprint({}, { is_online: false })).not.toBe(first);
});
