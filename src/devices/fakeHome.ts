import { type AccessLevel, createDeviceAccessContext } from '../core/model/access';
import { mergeDeviceRegistration } from '../core/model/merge';
import type {
  Channel,
  Device,
  Family,
  FamilySelectionStatus,
  PlainRecord,
  Registration,
} from '../core/model/types';
import type { InteractionOwner } from './interaction/interactionOwner';

interface FakeDevice extends Partial<Device> {
  /** The data of its channels, the first one first. */
  states: readonly PlainRecord[];
  /** The version that each channel starts with; none when left out. */
  version?: number;
}

/** For tests: one home with one room and one device, whose rights and state the test changes. */
export function createFakeHome({ states, version, ...device }: FakeDevice) {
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
  let status: FamilySelectionStatus = 'ready';
  let family: Family = {
    pk: 1,
    name: 'Home',
    zones: [{ pk: 5, name: 'Room', permission: { level: 1 }, registrations: [listed] }],
  };
  let live = listed;

  /** The live copy as a widget receives it after something changed. */
  function reg(): Registration {
    const zone = family.zones[0];
    const getScope = () => ({ selectedFamily: family, status });
    const context = { homeID: family.pk, ready: status === 'ready', getScope };
    const __accessContext = createDeviceAccessContext(listed, undefined, zone, context);
    return { ...live, __accessContext };
  }

  const merge = (channels: readonly Partial<Channel>[], fresh: boolean) => {
    const report = { device: { channels: channels.map((channel) => ({ data: {}, ...channel })) } };
    live = mergeDeviceRegistration(live, report, { fresh });
    return reg();
  };

  return {
    listed,
    reg,
    family: () => family,
    status: () => status,
    /** The device speaks. */
    report: (...channels: Partial<Channel>[]) => merge(channels, true),
    /** The service is read anew, which tells nothing about commands. */
    reload: (...channels: Partial<Channel>[]) => merge(channels, false),
    change(fields: Partial<Device>): Registration {
      live = { ...live, device: { ...live.device, ...fields } };
      return reg();
    },
    load(next: FamilySelectionStatus, level?: AccessLevel): Registration {
      status = next;
      if (level) {
        const zones = family.zones.map((zone) => ({ ...zone, permission: { level } }));
        family = { ...family, zones };
      }
      return reg();
    },
  };
}

/** A screen that the test brings to the front and sends away. */
export function createFakeScreen(): InteractionOwner & { show: (isActive: boolean) => void } {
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
