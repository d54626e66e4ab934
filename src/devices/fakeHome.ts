import { createLiveHome } from '../core/family/liveHome';
import type { AccessLevel } from '../core/model/access';
import type { Channel, Device, Family, PlainRecord, Registration } from '../core/model/types';
import type { ScreenInFront } from './interaction/screenInFront';

interface FakeDevice extends Partial<Device> {
  /** The data of its channels, the first one first. */
  states: readonly PlainRecord[];
  /** The version that each channel starts with; none when left out. */
  version?: number;
}

/** For tests: the live home with one room and one device, of which the test brings news. */
export function createFakeHome({ states, version, ...device }: FakeDevice) {
  const live = createLiveHome();
  const listed: Registration = {
    pk: 12,
    name: 'Lamp',
    device: {
      pk: 112,
      device_id: 'sim-12',
      ui_type: 1,
      is_online: true,
      channels: states.map((data, index) => ({ index, data, version })),
      ...device,
    },
  };

  /** The home is read anew. */
  function load(level: AccessLevel = 1, registration = listed): void {
    const room = { pk: 5, name: 'Room', permission: { level }, registrations: [registration] };
    const home: Family = { pk: 1, name: 'Home', permission: { edit: true }, zones: [room] };
    live.takeHome(home, live.moment());
    live.show({ isShown: true, isConfirmed: true });
  }
  load();

  return {
    live,
    listed,
    load,
    device: () => live.device(12) ?? listed,
    /** The home is being read: nothing may be sent. */
    beginLoad: () => live.show({ isShown: true, isConfirmed: false }),
    /** The device speaks. */
    report: (...channels: Partial<Channel>[]) =>
      live.takeReport({
        pk: 12,
        device: { channels: channels.map((channel) => ({ data: {}, ...channel })) },
      }),
    change: (fields: Partial<Device>) => live.takeReport({ pk: 12, device: fields }),
    /** The service is read anew with other channels, which tells nothing about commands. */
    reload: (...channels: Channel[]) =>
      load(1, { ...listed, device: { ...listed.device, channels } }),
  };
}

/** A screen that the test brings to the front and sends away. */
export function createFakeScreen(): ScreenInFront & { show: (isActive: boolean) => void } {
  let active = true;
  const listeners = new Set<() => void>();
  return {
    getSnapshot: () => active,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    show(isActive) {
      active = isActive;
      listeners.forEach((listener) => listener());
    },
  };
}
