import { ACCESS_LEVEL } from '../../core/model/access';
import { DEVICE_KINDS, type KnownKind } from '../../core/model/deviceKinds';
import type { Family, PlainRecord, Registration } from '../../core/model/types';
import type { HomeSources } from '../../core/selection/restoreChoice';
import { localizeDigits } from '../../i18n/digits';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { DEMO_DEVICES, type DemoDevice } from './demoDevices';

// Nothing is ever sent for a device whose key is below zero.
const MOCK_FAMILY_PK = -9000;
const MOCK_ZONE_PK = -9001;
const FIRST_REGISTRATION = -10_000;
const FIRST_DEVICE = -20_000;
/** Stands for a bridge that the demo home does not show. */
const BRIDGE = 101;

/** One device of every kind, with sample data, for looking at them without having any. */
export function createMockHomeFamily(): Family {
  const name = i18n.t('home.mockFamilyName');
  const zone = {
    pk: MOCK_ZONE_PK,
    name: i18n.t('home.mockZoneName'),
    permission: { level: ACCESS_LEVEL.EDIT },
    registrations: createMockDeviceRegistrations(),
  };
  return {
    pk: MOCK_FAMILY_PK,
    name,
    permission: { edit: false },
    floor_plan_active: false,
    zones: [zone],
  };
}

export const createMockDeviceRegistrations = (): Registration[] => DEVICE_KINDS.map(install);

function install({ name: kind, products }: KnownKind, uiType: number): Registration {
  const device = DEMO_DEVICES[kind];
  const pk = FIRST_REGISTRATION - uiType;
  const nameKey: PlainTextKey = `home.mockDeviceTypes.${kind}`;
  const type = i18n.t(nameKey);
  return {
    __mock: true,
    pk,
    name: i18n.t('home.mockDeviceName', { type }),
    family: { pk: MOCK_FAMILY_PK, name: i18n.t('home.mockFamilyName') },
    zone: { pk: MOCK_ZONE_PK, name: i18n.t('home.mockZoneName') },
    permission: { edit: true, edit_channels: true, edit_zone: true, update: true },
    device: {
      pk: FIRST_DEVICE - uiType,
      device_id: `mock-${uiType}`,
      ui_type: uiType,
      is_online: true,
      // So that both ways to reach a device can be seen.
      bridged_by: uiType % 7 === 0 ? BRIDGE : null,
      settings: device.settings ?? {},
      product: {
        ui_type: uiType,
        key: products?.[0] ?? `mock_${kind}`,
        name: type,
        product_pic: null,
      },
      channels: device.channels.map((data: PlainRecord, index) => ({
        pk: pk * 100 - index,
        index,
        name: channelName(device, localizeDigits(index + 1)),
        version: 1,
        data,
      })),
    },
  };
}

function channelName({ hasLongNames }: DemoDevice, number: string): string {
  return hasLongNames
    ? i18n.t('home.mockLongChannelName', { number })
    : `${i18n.t('public.channel')} ${number}`;
}

/** In place of the service and of the phone's memory: there is this one home. */
export const demoSources: HomeSources = {
  loadDeep: async () => ({ ok: true, data: createMockHomeFamily() }),
  storage: {
    get: async () => createMockHomeFamily(),
    store: async () => undefined,
    remove: async () => undefined,
  },
};
