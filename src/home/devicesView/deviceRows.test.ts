import { expect, it } from 'vitest';
import type { Zone } from '../../core/model/types';
import { countCategories, deviceRows } from './deviceRows';

const SWITCH = 2;
const CURTAIN = 7;

const room = (pk: number, ...types: number[]): Zone => ({
  pk,
  name: 'Room',
  registrations: types.map((ui_type, at) => ({
    pk: pk * 10 + at,
    name: '',
    device: { pk: pk * 10 + at, device_id: '', ui_type, channels: [] },
  })),
});

const home = [room(1, SWITCH, CURTAIN, SWITCH, SWITCH), room(2), room(3, CURTAIN, 99)];

it('counts devices by category, and always offers all of them', () => {
  expect(countCategories(home)).toEqual([
    { category: 'all', count: 6 },
    { category: 'lights', count: 3 },
    { category: 'curtains', count: 2 },
    { category: 'other', count: 1 },
  ]);
  expect(countCategories([room(1)])).toEqual([{ category: 'all', count: 0 }]);
});

it('puts the devices of each room in rows under its name, and leaves out empty rooms that nobody asked for', () => {
  const shown = (...choice: [Parameters<typeof deviceRows>[1], number, number?]) =>
    deviceRows(home, ...choice).map((row) => (row.kind === 'devices' ? row.pks : row.zonePK));
  expect(shown('all', 3)).toEqual([1, [10, 11, 12], [13], 3, [30, 31]]);
  expect(shown('lights', 1)).toEqual([1, [10], [12], [13]]);
  expect(shown('all', 3, 2)).toEqual([1, [10, 11, 12], [13], 2, 2, 3, [30, 31]]);
  const keys = deviceRows(home, 'all', 3).map(({ key }) => key);
  expect(new Set(keys).size).toBe(keys.length);
});
