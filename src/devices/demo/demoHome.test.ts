import { afterEach, expect, it } from 'vitest';
import { DEVICE_KINDS, deviceKindOf } from '../../core/model/deviceKinds';
import { isValidRegistration } from '../../core/model/validate';
import { localeStore } from '../../i18n/localeStore';
import { channelsInOrder } from '../commands/channels';
import { deviceStateReady } from '../commands/deviceCommandBuilder';
import { createMockDeviceRegistrations } from './demoHome';

afterEach(() => localeStore.setLocale('fa'));

it('has one device of every kind, which all take commands', () => {
  const devices = createMockDeviceRegistrations();
  expect(devices.map((device) => deviceKindOf(device).name)).toEqual(
    DEVICE_KINDS.map(({ name }) => name),
  );
  for (const device of devices) {
    expect(isValidRegistration(device)).toBe(true);
    const { name, outputs = 1 } = deviceKindOf(device);
    const channels = channelsInOrder(device);
    expect(channels.length, name).toBeGreaterThanOrEqual(outputs);
    const isReady = channels.every((channel) => deviceStateReady(device, channel));
    expect(isReady, name).toBe(true);
  }
});

it('numbers its devices and their channels downwards from the first one', () => {
  const devices = createMockDeviceRegistrations();
  expect([devices[0]?.pk, devices[0]?.device.pk]).toEqual([-10_000, -20_000]);
  expect([devices[30]?.pk, devices[30]?.device.pk]).toEqual([-10_030, -20_030]);
  expect(channelsInOrder(devices[12]!)[2]).toMatchObject({ pk: -1_001_202, name: 'کانال ۳' });
  localeStore.setLocale('en');
  expect(createMockDeviceRegistrations()[1]).toMatchObject({ name: 'Mock one-gang switch' });
});
