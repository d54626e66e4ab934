import { expect, it } from 'vitest';
import type { Device, PlainRecord, Registration } from '../../core/model/types';
import { categoryOf, flattenRegistrations } from '../deviceCategories';
import { buildZoneSummary } from './zoneSummary';

const device = (fields: object, ...data: PlainRecord[]): Registration => {
  const known: Device = { pk: 1, device_id: 'd', channels: data.map((entry) => ({ data: entry })) };
  return { pk: 1, name: 'Device', device: { ...known, is_online: true, ...fields } };
};

it('shows nothing known for a room without devices', () => {
  expect(buildZoneSummary({ registrations: [] })).toEqual({
    deviceCount: 0,
    onlineCount: 0,
    offlineCount: 0,
    lightsOn: 0,
    lightsTotal: 0,
    temperature: null,
    power: null,
  });
});

it('counts outputs that shine, and those of offline lights as dark', () => {
  const registrations = [
    device({ ui_type: 4 }, { value: 1 }, { value: 0 }, { value: true }, { value: '2' }),
    device({ ui_type: 2, is_online: false }, { value: 1 }, { value: 1 }),
    device({ ui_type: 0 }, { value: 1 }),
  ];
  expect(buildZoneSummary({ registrations })).toMatchObject({
    deviceCount: 3,
    onlineCount: 2,
    offlineCount: 1,
    lightsOn: 3,
    lightsTotal: 6,
  });
});

it('takes temperature and power from what online devices report as numbers', () => {
  const registrations = [
    device({}, { temp: 22, power: 1500 }, { temp: ' ' }),
    device({}, { temp: '23', power: '20.5' }, { temp: true }),
    device({ is_online: false }, { temp: 99, power: 99 }),
    device({ is_online: '1' }, { temp: 99 }),
  ];
  expect(buildZoneSummary({ registrations })).toMatchObject({ temperature: 22.5, power: 1520.5 });
});

it.each([
  [{ ui_type: 13 }, 'lights'],
  [{ ui_type: 23 }, 'climate'],
  [{ ui_type: '7' }, 'curtains'],
  [{ product: { name: 'Strip', ui_type: 9 } }, 'lights'],
  [{ ui_type: 'x', product: { name: 'Plug', ui_type: 0 } }, 'outlets'],
  [{ ui_type: 30 }, 'other'],
  [{ ui_type: 2.5 }, 'other'],
  [{}, 'other'],
])('sorts %j into %s', (fields, category) => {
  expect(categoryOf(device(fields))).toBe(category);
});

it('lists the devices of all rooms with their room', () => {
  const zone = (pk: number, names: string[]) => ({
    pk,
    name: `Zone ${pk}`,
    registrations: names.map((name) => ({ ...device({}), name })),
  });
  const home = { pk: 1, name: 'Home', zones: [zone(1, ['a', 'b']), zone(2, ['c'])] };
  expect(
    flattenRegistrations(home).map(({ name, _zoneName, _zonePk }) => [name, _zoneName, _zonePk]),
  ).toEqual([
    ['a', 'Zone 1', 1],
    ['b', 'Zone 1', 1],
    ['c', 'Zone 2', 2],
  ]);
  expect(flattenRegistrations(null)).toEqual([]);
});
