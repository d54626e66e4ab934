import { describe, expect, it } from 'vitest';
import {
  channelPatchMatches,
  channelValue,
  mergeChannelData,
  mergeDeviceRegistration,
  normalizeRegistration,
} from './merge';
import type { ChannelContainer, Registration } from './types';

function lamp(channels: ChannelContainer, uiType = 2): Registration {
  return {
    pk: 12,
    name: 'Hall',
    device: { pk: 112, device_id: 'lamp', ui_type: uiType, settings: { lock: 1 }, channels },
  };
}

function report(...channels: object[]) {
  return JSON.parse(JSON.stringify({ pk: '12', device: { pk: 112, channels } }));
}

const listed = (registration: Registration) => Object.values(registration.device.channels);

describe('a report on a held channel', () => {
  const held = { index: 2, name: 'Left', version: 6, data: { value: 0, extra: 1 } };
  const applied = { ...held, data: { value: 1 } };
  it.each([
    ['older', { version: 5, data: { value: 1 } }, held],
    ['equal', { version: 6, data: { value: 1 } }, applied],
    [
      'newer, as digits',
      { version: '18446744073709551615', data: { value: 1 } },
      { ...applied, version: '18446744073709551615' },
    ],
    ['without a version', { data: { value: 1 } }, applied],
    ['with a null version', { version: null, data: { value: 1 } }, applied],
    ['beyond 64 bits', { version: '18446744073709551616', data: { value: 1 } }, held],
    ['negative', { version: -1, data: { value: 1 } }, held],
    ['without usable data', { version: 9, data: [1] }, held],
    ['that only renames', { version: 9, name: 'Right', schema: 2 }, { ...held, name: 'Right' }],
    ['under an index that is none', { index: '2nd', data: { value: 1 } }, held],
    ['with its index as text', { index: '2', data: { value: 1 } }, applied],
  ])('%s', (_, channel, expected) => {
    const merged = mergeDeviceRegistration(lamp([held]), report({ index: 2, ...channel }));
    expect(listed(merged)).toEqual([expected]);
  });
});

describe('merging a report', () => {
  it('keeps untouched channels the same objects, and the other fields of the device', () => {
    const current = lamp([
      { index: 0, data: { value: 0 } },
      { index: 1, data: { value: 0 } },
    ]);
    const merged = mergeDeviceRegistration(current, report({ index: 1, data: { value: 1 } }));
    expect(listed(merged)[0]).toBe(listed(current)[0]);
    expect(listed(merged)[1]).toEqual({ index: 1, data: { value: 1 } });
    expect(merged).toMatchObject({ name: 'Hall', device: { settings: { lock: 1 } } });
    expect(listed(current)[1]?.data).toEqual({ value: 0 });
  });

  it('adds a channel only when it carries data, also where its key is taken', () => {
    const current = lamp({ 0: { index: 0, data: { value: 7 } } });
    const merged = mergeDeviceRegistration(
      current,
      report(
        { index: 3, data: { value: 0 } },
        { index: 3, data: { value: 1 } },
        { index: 4, name: 'No data' },
        { data: {} },
      ),
    );
    expect(listed(merged)).toEqual([
      { index: 0, data: { value: 7 } },
      { index: 3, data: { value: 1 } },
    ]);
  });

  it('changes nothing without a device', () => {
    const current = lamp([]);
    expect(mergeDeviceRegistration(current, { pk: 12 })).toBe(current);
  });

  it('tells of which channels a report told, and not of those that it only renamed or was late for', () => {
    const current = lamp([
      { index: 0, version: 5, data: {} },
      { index: 1, version: 5, data: {} },
      { index: 2, version: 5, data: {} },
    ]);
    const told = new Set<number>();
    const news = report(
      { index: 0, version: 5, data: {} },
      { index: 1, name: 'Left' },
      { index: 2, version: 4, data: {} },
    );
    mergeDeviceRegistration(current, news, told);
    expect([...told]).toEqual([0]);
  });
});

it('normalising gives the cooler no single value, and no name that a screen could not draw', () => {
  const raw = JSON.parse(
    '{"pk":1,"name":{"fa":"x"},"device":{"ui_type":5,"channels":[{"index":"0","name":5,"value":1,"schema":2,"data":{"value":1,"schema":2,"fan":3}}]}}',
  );
  expect(normalizeRegistration(raw)).toEqual({
    pk: 1,
    name: '',
    device: { ui_type: 5, channels: [{ index: 0, data: { fan: 3 } }] },
  });
});

it('reads and patches channel data', () => {
  const channel = { data: { value: 0, mode: 1 } };
  expect(channelValue(channel, 9)).toBe(0);
  expect(channelValue({ data: { value: null } }, 9)).toBeNull();
  expect(channelValue({ data: { mode: 1 } }, 9)).toBe(9);
  expect(mergeChannelData(channel, { value: 1 }).data).toEqual({ value: 1, mode: 1 });
  expect(channelPatchMatches({ data: { value: 1 } }, { value: true })).toBe(false);
  expect(channelPatchMatches(channel, { value: 0 })).toBe(true);
});
