import { expect, it } from 'vitest';
import { createLiveHome } from '../family/liveHome';
import { looksSame } from './looksSame';
import type { Device, Registration } from './types';

const lamp: Registration = {
  pk: 1,
  name: 'Lamp',
  device: {
    pk: 101,
    device_id: 'lamp',
    ui_type: 1,
    is_online: true,
    channels: [
      { index: 0, version: 7, data: { value: 1 } },
      { index: 1, version: 3, data: { value: 0 } },
    ],
  },
};

it.each<[string, Partial<Device>, boolean]>([
  ['the same state', { channels: [{ index: 0, version: 8, data: { value: 1 } }] }, true],
  ['another state', { channels: [{ index: 0, version: 8, data: { value: 0 } }] }, false],
  ['another name', { channels: [{ index: 1, name: 'Hall', data: { value: 0 } }] }, false],
  ['its connection', { is_online: false }, false],
  ['expected versions', { gateway_status: { version: { 0: 8 } } }, false],
])('a report of %s', (_, device, isSame) => {
  const home = createLiveHome();
  const room = { pk: 5, name: 'Room', registrations: [lamp] };
  home.takeHome({ pk: 1, name: 'Home', zones: [room] }, home.moment());
  home.show({ isShown: true, isConfirmed: true });
  const before = home.device(1);
  home.takeReport({ pk: 1, device });
  expect(home.device(1)).not.toBe(before);
  expect(looksSame(before, home.device(1))).toBe(isSame);
});
