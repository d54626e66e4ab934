import { expect, it } from 'vitest';
import type { PlainRecord, Registration } from '../../../../core/model/types';
import { type GatewayCheck, gatewayStateOf } from '../controller/gatewayState';
import { gatewayChannels, gatewayRegistration, gatewayStatus } from '../fakeGateway';
import type { GatewayInventory } from '../model/inventory';
import {
  filterGatewayPoints,
  gatewayCounts,
  gatewayMetrics,
  gatewaySyncMessage,
  pointsOfConcern,
} from './gatewayView';

const plant = (...points: PlainRecord[]) =>
  gatewayRegistration({ channels: gatewayChannels(points) });
const stateOf = (registration: Registration, check: GatewayCheck = 'settled') =>
  gatewayStateOf(registration, check);
const checked = (inventory: Partial<GatewayInventory>): Registration => ({
  ...plant({}),
  gatewayInventoryState: { epoch: 1, basis: 'cloud', conflict: null, unreadable: [], ...inventory },
});

it.each<[string, Registration, GatewayCheck, boolean]>([
  ['syncConnection', plant({ decimals: 13 }), 'running', false],
  ['syncChecking', plant({ decimals: 13 }), 'running', true],
  ['malformedState', plant({ decimals: 13 }), 'offline', true],
  ['disabledDeviceOffline', plant({}), 'offline', true],
  ['syncFailed', plant({}), 'unavailable', true],
  ['syncIncomplete', plant({}), 'interrupted', true],
  ['syncIncomplete', checked({ conflict: 'other datapoints' }), 'settled', true],
  ['syncCloud', checked({}), 'settled', true],
  ['syncInventory', checked({ basis: 'inventory' }), 'settled', true],
])('says %s', (key, registration, check, isConnected) => {
  const message = gatewaySyncMessage(stateOf(registration, check), isConnected);
  expect(message).toBe(`modbusGateway.${key}`);
});

it('counts what is known, and marks what is amiss', () => {
  const metrics = (registration: Registration, check?: GatewayCheck) =>
    gatewayMetrics(gatewayCounts(stateOf(registration, check))).map(({ value, tone }) => [
      value,
      tone,
    ]);
  expect(metrics(plant({}, { quality: 2 }, { quality: 3, online: false }))).toEqual([
    ['۳', undefined],
    ['۲', 'warning'],
    ['۱', 'warning'],
    ['۱', 'danger'],
  ]);
  const offline = plant({}, { quality: 3 });
  expect(metrics({ ...offline, device: { ...offline.device, is_online: false } })).toEqual([
    ['۲', undefined],
    ['۰', 'warning'],
    ['۱', 'warning'],
    ['۱', 'danger'],
  ]);
  expect(metrics(plant({}), 'running').slice(0, 2)).toEqual([
    ['۱', 'warning'],
    ['۱', 'success'],
  ]);
  expect(metrics(plant())[0]).toEqual(['—', 'warning']);
  const empty = gatewayRegistration({ channels: [], gateway_status: gatewayStatus({}) });
  expect(metrics(empty)[0]).toEqual(['۰', undefined]);
});

it('finds datapoints by words in any order and any digits, and controls alone', () => {
  const { points } = stateOf(
    plant({ title: 'Pump 12', group: 'Heating' }, { title: 'Pump 13', writable: false }),
  );
  const find = (query: string, only?: boolean) =>
    filterGatewayPoints(points, query, only).map(({ title }) => title);
  expect(find('heating ۱۲')).toEqual(['Pump 12']);
  expect(find(' ')).toHaveLength(2);
  expect(find('pump', true)).toEqual(['Pump 12']);
});

it('names first what is worst, and each datapoint once', () => {
  const { points } = stateOf(
    plant(
      { title: 'old', quality: 2, online: false },
      { title: 'broken', quality: 3 },
      { title: 'well' },
      { title: 'alarm', semantic: 'alarm', widget: 'indicator', value: true, quality: 2 },
    ),
  );
  expect(pointsOfConcern(points).map(({ point, reasonKey }) => [point.title, reasonKey])).toEqual([
    ['alarm', 'modbusGateway.alarmActive'],
    ['broken', 'modbusGateway.quality_error'],
    ['old', 'modbusGateway.datapointOffline'],
  ]);
});
