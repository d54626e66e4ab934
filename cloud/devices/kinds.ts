import type { ChannelData } from '../records.ts';

export type SettingName =
  | 'lock'
  | 'networkled'
  | 'localapi'
  | 'backlight'
  | 'pushbutton'
  | 'holdbutton'
  | 'presshold'
  | 'sleep'
  | 'theme'
  | 'autoon';

/** What a command may write into one key of a channel's data. */
export interface KeyRule {
  low: number;
  high: number;
  /** true and false are taken as well, and reported as they were sent. */
  flag?: true;
  /** From this value on, only for users who may manage the device. */
  managedFrom?: number;
  /** Sent along with a command, but no part of the reported data. */
  unreported?: true;
}

export interface ChannelKind {
  start: ChannelData;
  accepts: Readonly<Record<string, KeyRule>>;
  /** A command without these makes no sense. */
  needs?: readonly string[];
  /** Readings that change along with `value`. */
  follows?: Readonly<Record<number, ChannelData>>;
  /** What happens by itself after a command. */
  afterwards?: 'switchOff' | 'push' | 'pulse' | 'travel' | 'learn';
}

export interface DeviceKind {
  key: string;
  name: string;
  /** Picture of the product below /media/products. */
  picture: string;
  channels: readonly ChannelKind[];
  settings: readonly SettingName[];
  /** Lowest backlight; 0 where it is not given. */
  dimmest?: 1;
}

const ON_OFF: KeyRule = { low: 0, high: 1 };
const FLAG: KeyRule = { low: 0, high: 1, flag: true };
const PERCENT: KeyRule = { low: 0, high: 100 };
const BYTE: KeyRule = { low: 0, high: 255 };
// Seconds.
const TIMER: KeyRule = { low: 0, high: 2 ** 32 - 1, unreported: true };

const SWITCHED: ChannelKind = {
  start: { value: 0 },
  accepts: { value: ON_OFF },
  afterwards: 'push',
};
const PULSED: ChannelKind = { ...SWITCHED, afterwards: 'pulse' };
const TIMED: ChannelKind = {
  start: { value: 0 },
  accepts: { value: ON_OFF, duration: TIMER },
  needs: ['value'],
  afterwards: 'switchOff',
};
const DIMMED: ChannelKind = {
  start: { value: 0, brightness: 60 },
  accepts: { value: ON_OFF, brightness: PERCENT },
};
const CURTAIN: ChannelKind = {
  start: { value: 0, duration: 30 },
  accepts: { value: { low: 0, high: 2 }, duration: { low: 1, high: 300, managedFrom: 1 } },
  afterwards: 'travel',
};

const BASE = ['lock', 'networkled', 'localapi', 'backlight'] as const;
const BUTTONS = [...BASE, 'pushbutton', 'holdbutton'] as const;
const CURTAINS = [...BASE, 'presshold'] as const;
const ROOM = ['lock', 'networkled', 'backlight'] as const;

/** Slots that the seed's remotes have learned. */
const LEARNED = [1, 5, 9, 13, 17];

function slots(count: number): Record<string, number> {
  return Object.fromEntries(
    Array.from({ length: count }, (_, at) => [`ch${at + 1}`, LEARNED.includes(at + 1) ? 1 : 0]),
  );
}

function remote(count: number, readings: ChannelData): ChannelKind {
  return {
    start: { ...slots(count), ...readings, pairing: 0, channel: 1 },
    accepts: { pairing: { ...ON_OFF, managedFrom: 1 }, channel: { low: 1, high: count } },
    needs: ['pairing', 'channel'],
    afterwards: 'learn',
  };
}

function hotelRoom(roomType: number): ChannelKind {
  const switches = [1, 2, 3, 4, 5, 6].map((gang) => `switch_ch${gang}`);
  const modes = ['term1_fan', 'term1_mode', 'term2_fan', 'term2_mode'];
  const sensors = ['fire_alarm', 'switch_card', 'ring_dnd', 'ring_clean', 'ring_laundry'];
  const target = { low: 10, high: 35 };
  const all = (keys: readonly string[], value: unknown) =>
    Object.fromEntries(keys.map((key) => [key, value]));
  return {
    start: {
      room_type: roomType,
      ...all(switches, 0),
      term1_temp: 22.5,
      term2_temp: 21,
      term1_dtemp: 23,
      term2_dtemp: 22,
      ...all(modes, 0),
      ...all(sensors, 0),
      switch_card: 1,
    },
    accepts: {
      ...Object.fromEntries([...switches, ...modes].map((key) => [key, FLAG])),
      term1_dtemp: target,
      term2_dtemp: target,
    },
  };
}

const BOILER: ChannelKind = {
  start: {
    power: 1,
    summer_winter: 1,
    flame: 0,
    heater: 0,
    tap: 0,
    temp_water: 46,
    temp_radiator: 58.5,
    pressure: 1.4,
    dtemp_water: 48,
    dtemp_radiator: 60,
    fault: 0,
  },
  accepts: {
    power: FLAG,
    summer_winter: FLAG,
    dtemp_water: { low: 35, high: 60 },
    dtemp_radiator: { low: 30, high: 80 },
  },
};

function times(count: number, kind: ChannelKind): ChannelKind[] {
  return Array.from({ length: count }, () => kind);
}

/** What each ui_type consists of, reports and accepts. */
export const DEVICE_KINDS: Readonly<Record<number, DeviceKind>> = {
  0: { key: 'plug', name: 'Smart plug', picture: 'plug', channels: [TIMED], settings: BASE },
  1: {
    key: 'switch1',
    name: 'One-gang switch',
    picture: 'switch1',
    channels: [SWITCHED],
    settings: BUTTONS,
  },
  2: {
    key: 'switch2',
    name: 'Two-gang switch',
    picture: 'switch2',
    channels: times(2, SWITCHED),
    settings: BUTTONS,
  },
  3: {
    key: 'switch3',
    name: 'Three-gang switch',
    picture: 'switch3',
    channels: times(3, SWITCHED),
    settings: BUTTONS,
  },
  4: {
    key: 'switch4',
    name: 'Four-gang switch',
    picture: 'switch4',
    channels: times(4, SWITCHED),
    settings: BUTTONS,
  },
  5: {
    key: 'cooler',
    name: 'Cooler controller',
    picture: 'cooler',
    channels: [{ start: { pump: 0, fan: 0 }, accepts: { pump: ON_OFF, fan: { low: 0, high: 2 } } }],
    settings: BASE,
  },
  6: {
    key: 'thermostat',
    name: 'Thermostat',
    picture: 'thermostat',
    channels: [
      {
        start: { temp: 22.4, dtemp: 23, mode: 1, fan: 4 },
        accepts: { dtemp: { low: 10, high: 35 }, mode: ON_OFF, fan: { low: 0, high: 4 } },
      },
    ],
    settings: [...BASE, 'sleep', 'theme'],
  },
  7: {
    key: 'curtain',
    name: 'Curtain motor',
    picture: 'curtain',
    channels: [CURTAIN],
    settings: CURTAINS,
  },
  8: {
    key: 'taviroPlug',
    name: 'Metering plug',
    picture: 'plug',
    channels: [
      {
        ...TIMED,
        start: { value: 0, voltage: 229.6, power: 0, current: 0 },
        follows: { 0: { power: 0, current: 0 }, 1: { power: 94.1, current: 0.41 } },
      },
    ],
    settings: BASE,
  },
  9: {
    key: 'rgbStrip',
    name: 'Light strip',
    picture: 'strip',
    channels: [
      {
        start: { value: 0, red: 255, green: 170, blue: 80, brightness: 70 },
        accepts: { value: ON_OFF, red: BYTE, green: BYTE, blue: BYTE, brightness: PERCENT },
      },
    ],
    settings: BASE,
  },
  10: {
    key: 'slm',
    name: 'Sound monitor',
    picture: 'sound',
    channels: [
      {
        start: { value: 1, noise: 38.5, sensitivity: 120 },
        accepts: { value: ON_OFF, sensitivity: { ...BYTE, managedFrom: 0 } },
      },
    ],
    settings: BASE,
  },
  11: {
    key: 'irRemote',
    name: 'Infrared remote',
    picture: 'remote',
    channels: [remote(17, { temp: 23.1, humi: 41 })],
    settings: BASE,
  },
  12: {
    key: 'wcSwitch',
    name: 'Bathroom switch',
    picture: 'switch4',
    channels: [SWITCHED, PULSED, SWITCHED, SWITCHED],
    settings: [...BASE, 'autoon'],
  },
  13: {
    key: 'singleDimmer',
    name: 'One-gang dimmer',
    picture: 'dimmer',
    channels: [DIMMED],
    settings: BASE,
  },
  14: {
    key: 'dualDimmer',
    name: 'Two-gang dimmer',
    picture: 'dimmer',
    channels: times(2, DIMMED),
    settings: BASE,
  },
  15: {
    key: 'bridge',
    name: 'Bridge',
    picture: 'bridge',
    channels: [
      { start: { connected: 1, configured: 1, rules: 4, medium: 'ethernet' }, accepts: {} },
    ],
    settings: BASE,
  },
  16: {
    key: 'svCurtain',
    name: 'Shutter motor',
    picture: 'curtain',
    channels: [CURTAIN],
    settings: CURTAINS,
  },
  17: {
    key: 'dvCurtain',
    name: 'Double shutter motor',
    picture: 'curtain',
    channels: times(2, CURTAIN),
    settings: CURTAINS,
  },
  18: {
    key: 'ambrelCurtain',
    name: 'Two-axis blind motor',
    picture: 'curtain',
    channels: times(2, CURTAIN),
    settings: CURTAINS,
  },
  19: {
    key: 'relayBox',
    name: 'Relay box',
    picture: 'relay',
    channels: times(16, TIMED),
    settings: BASE,
  },
  20: {
    key: 'shCurtain',
    name: 'Sliding curtain motor',
    picture: 'curtain',
    channels: [CURTAIN],
    settings: CURTAINS,
  },
  21: {
    key: 'dhCurtain',
    name: 'Double sliding curtain motor',
    picture: 'curtain',
    channels: times(2, CURTAIN),
    settings: CURTAINS,
  },
  22: {
    key: 'rfRemote',
    name: 'Radio remote',
    picture: 'remote',
    channels: [remote(21, {})],
    settings: BASE,
  },
  23: {
    key: 'boiler',
    name: 'Boiler controller',
    picture: 'boiler',
    channels: [BOILER],
    settings: BASE,
  },
  24: {
    key: 'wcCurtain',
    name: 'Bathroom switch with blind',
    picture: 'switch3',
    channels: [SWITCHED, SWITCHED, CURTAIN],
    settings: [...BUTTONS, 'presshold'],
  },
  25: {
    key: 'hotel',
    name: 'Hotel-room controller',
    picture: 'room',
    channels: [hotelRoom(2)],
    settings: ROOM,
    dimmest: 1,
  },
  26: {
    key: 'dryer',
    name: 'Towel dryer',
    picture: 'dryer',
    channels: [{ start: { value: 0 }, accepts: { value: { low: 0, high: 3 } } }],
    settings: BUTTONS,
  },
  27: {
    key: 'quenda',
    name: 'Hotel-room controller with tea and coffee',
    picture: 'room',
    channels: [hotelRoom(0)],
    settings: ROOM,
    dimmest: 1,
  },
  28: {
    key: 'soravel',
    name: 'Curtain group controller',
    picture: 'curtain',
    // Masks: up 1, stop 2, down 4.
    channels: [{ start: { paired: curtainMasks(), action: 'state' }, accepts: {} }],
    settings: BASE,
  },
  29: {
    key: 'doorbell',
    name: 'Doorbell',
    picture: 'doorbell',
    channels: [
      {
        start: {
          free_brightness: 10,
          welcome_brightness: 60,
          trigger_brightness: 100,
          trigger_distance_mm: 500,
          welcome_distance_mm: 1500,
          mode: 'free',
          ringing: false,
          distance_mm: 2600,
        },
        accepts: {},
      },
    ],
    settings: ['lock', 'localapi'],
  },
  30: {
    key: 'modbus_gateway',
    name: 'Modbus gateway',
    picture: 'gateway',
    channels: [],
    settings: BASE,
  },
};

function curtainMasks(): number[] {
  return Array.from({ length: 32 }, (_, at) => (at < 8 ? 7 : at < 12 ? 3 : 0));
}

export function kindOf(uiType: number): DeviceKind {
  const kind = DEVICE_KINDS[uiType];
  if (!kind) throw new Error(`No device kind ${uiType}`);
  return kind;
}
