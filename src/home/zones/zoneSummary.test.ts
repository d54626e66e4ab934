import { expect, it } from 'vitest';
import type { Device, PlainRecord, Registration } from '../../core/model/types';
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

it('takes temperature and power from what online devices report as measured numbers', () => {
  const plug = { ui_type: 8 };
  const boiler = { ui_type: 23 };
  const registrations = [
    device(plug, { temp: 22, power: 1500 }, { temp: ' ' }),
    device(plug, { temp: '23', power: '20.5' }, { temp: true }),
    // This `power` says that the boiler is on, and not that it takes 1 W.
    device(boiler, { power: 1 }),
    device({ ...plug, is_online: false }, { temp: 99, power: 99 }),
    device({ ...plug, is_online: '1' }, { temp: 99 }),
  ];
  expect(buildZoneSummary({ registrations })).toMatchObject({ temperature: 22.5, power: 1520.5 });
});
