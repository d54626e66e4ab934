import { isPlainRecord } from './records';

/** What a command may set one value to. */
export interface CommandField {
  readonly min: number;
  readonly max: number;
  /** True and false are accepted beside the numbers. */
  readonly boolean?: boolean;
  /** What the device may report, where that is wider than what may be sent. */
  readonly reportedMin?: number;
}
export type CommandFields = Readonly<Record<string, CommandField>>;

export const SETTING_FIELDS = Object.freeze([
  'lock',
  'networkled',
  'localapi',
  'pushbutton',
  'holdbutton',
  'sleep',
  'presshold',
  'backlight',
  'theme',
  'autoon',
] as const);
export type SettingField = (typeof SETTING_FIELDS)[number];

export type DeviceCategory = 'lights' | 'climate' | 'curtains' | 'outlets' | 'other';

export type DeviceKindName =
  | 'plug'
  | 'switch1'
  | 'switch2'
  | 'switch3'
  | 'switch4'
  | 'cooler'
  | 'thermostat'
  | 'curtain'
  | 'meteringPlug'
  | 'lightStrip'
  | 'soundMonitor'
  | 'infraredRemote'
  | 'bathroomSwitch'
  | 'dimmer'
  | 'doubleDimmer'
  | 'bridge'
  | 'verticalCurtain'
  | 'doubleVerticalCurtain'
  | 'mixedCurtain'
  | 'relayBox'
  | 'horizontalCurtain'
  | 'doubleHorizontalCurtain'
  | 'radioRemote'
  | 'boiler'
  | 'bathroomCurtain'
  | 'hotelRoom'
  | 'dryer'
  | 'hotelRoomWithTea'
  | 'curtainGroup'
  | 'doorbell'
  | 'gateway'
  | 'unknown';

/** The facts of one kind of device. Its looks stand in `devices/`. */
export interface DeviceKind {
  readonly name: DeviceKindName;
  readonly category: DeviceCategory;
  /** How many channels it always has; devices with another number are out of order. */
  readonly outputs?: number;
  /**
   * What a plain command may change: the same on every channel, or each channel its own. Kinds
   * without it take no plain commands.
   */
  readonly commands?: CommandFields | readonly CommandFields[];
  /** Its commands carry the whole reported record with the change in it. */
  readonly sendsWholeRecord?: true;
  /** Takes `duration` with `value`: seconds after which the output turns off. */
  readonly hasTimer?: true;
  /** Its `power` is a measurement in W, and no switch. */
  readonly measuresPower?: true;
  /** The channels that end by themselves. */
  readonly pulses?: readonly number[];
  /** A remote that learns: its keys, `ch1` and on. */
  readonly keys?: number;
  readonly settings: readonly SettingField[];
}

const range = (min: number, max: number): CommandField => ({ min, max });
const flag: CommandField = { min: 0, max: 1, boolean: true };

const SWITCH: CommandFields = { value: flag };
const OUTLET: CommandFields = { value: range(0, 1) };
const DIMMER: CommandFields = { value: range(0, 1), brightness: range(0, 100) };
const CURTAIN: CommandFields = { value: range(0, 2), duration: range(1, 300) };
const remote = (keys: number): CommandFields => ({ pairing: flag, channel: range(1, keys) });

const BASE: readonly SettingField[] = ['lock', 'networkled', 'backlight', 'localapi'];
const BUTTONS: readonly SettingField[] = [...BASE, 'pushbutton', 'holdbutton'];
const HOLD: readonly SettingField[] = [...BASE, 'presshold'];
const HOTEL: readonly SettingField[] = ['lock', 'networkled', 'backlight'];

const lamps = { category: 'lights', settings: BASE } as const;
const outlets = { category: 'outlets', settings: BASE, commands: OUTLET, hasTimer: true } as const;
const curtains = { category: 'curtains', settings: HOLD, commands: CURTAIN } as const;
const switches = { category: 'lights', settings: BUTTONS, commands: SWITCH } as const;
const climate = { category: 'climate', settings: BASE } as const;
const others = { category: 'other', settings: BASE } as const;

/** One row for each `ui_type`, from 0 on. */
const KINDS: readonly DeviceKind[] = [
  { name: 'plug', ...outlets },
  { name: 'switch1', ...switches },
  { name: 'switch2', ...switches },
  { name: 'switch3', ...switches },
  { name: 'switch4', ...switches },
  { name: 'cooler', ...climate, commands: { pump: range(0, 1), fan: range(0, 2) } },
  {
    name: 'thermostat',
    ...climate,
    commands: { fan: range(0, 4), mode: range(0, 1), dtemp: { ...range(15, 35), reportedMin: 10 } },
    settings: [...BASE, 'sleep', 'theme'],
  },
  { name: 'curtain', ...curtains },
  { name: 'meteringPlug', ...outlets, measuresPower: true },
  {
    name: 'lightStrip',
    ...lamps,
    commands: {
      value: range(0, 1),
      red: range(0, 255),
      green: range(0, 255),
      blue: range(0, 255),
      brightness: range(0, 100),
    },
  },
  {
    name: 'soundMonitor',
    ...others,
    commands: { value: range(0, 1), sensitivity: range(0, 255) },
  },
  { name: 'infraredRemote', ...others, commands: remote(20), keys: 17 },
  {
    name: 'bathroomSwitch',
    ...others,
    outputs: 4,
    commands: [SWITCH, SWITCH, SWITCH, SWITCH],
    pulses: [1],
    settings: [...BASE, 'autoon'],
  },
  { name: 'dimmer', ...lamps, commands: DIMMER },
  { name: 'doubleDimmer', ...lamps, commands: DIMMER },
  { name: 'bridge', ...others },
  { name: 'verticalCurtain', ...curtains },
  { name: 'doubleVerticalCurtain', ...curtains },
  { name: 'mixedCurtain', ...curtains },
  { name: 'relayBox', ...outlets },
  { name: 'horizontalCurtain', ...curtains },
  { name: 'doubleHorizontalCurtain', ...curtains },
  { name: 'radioRemote', ...others, commands: remote(21), keys: 21 },
  {
    name: 'boiler',
    ...climate,
    commands: {
      power: flag,
      summer_winter: flag,
      dtemp_water: range(0, 100),
      dtemp_radiator: range(0, 100),
    },
  },
  {
    name: 'bathroomCurtain',
    category: 'curtains',
    commands: [SWITCH, SWITCH, CURTAIN],
    settings: [...BUTTONS, 'presshold'],
  },
  { name: 'hotelRoom', ...others, sendsWholeRecord: true, settings: HOTEL },
  { name: 'dryer', ...others, commands: { value: range(0, 3) }, settings: BUTTONS },
  { name: 'hotelRoomWithTea', ...others, sendsWholeRecord: true, settings: HOTEL },
  { name: 'curtainGroup', category: 'curtains', settings: BASE },
  { name: 'doorbell', ...others, settings: ['lock', 'localapi'] },
  { name: 'gateway', ...others },
];

const UNKNOWN: DeviceKind = { name: 'unknown', ...others };
const GATEWAY_PRODUCTS: readonly unknown[] = ['modbus_gateway', 'modbus_gateway_kelvo'];

/** The part of a registration that tells what the device is. */
export interface DeviceOfRegistration {
  device?: { ui_type?: unknown; product?: { ui_type?: unknown; key?: unknown } };
}

/** The number of the device, or of its product when the device names none that can be read. */
export function uiTypeOf(registration: DeviceOfRegistration | null | undefined): number | null {
  const device = registration?.device;
  return readNumber(device?.ui_type) ?? readNumber(device?.product?.ui_type);
}

function readNumber(value: unknown): number | null {
  const isFilled = typeof value === 'string' ? value.trim() !== '' : typeof value === 'number';
  return isFilled && Number.isFinite(Number(value)) ? Number(value) : null;
}

export function deviceKindOf(registration: DeviceOfRegistration | null | undefined): DeviceKind {
  const known = KINDS[uiTypeOf(registration) ?? -1];
  if (known) return known;
  const product: unknown = registration?.device?.product;
  const isGateway = isPlainRecord(product) && GATEWAY_PRODUCTS.includes(product['key']);
  return (isGateway && KINDS.find(({ name }) => name === 'gateway')) || UNKNOWN;
}

/** What a command may change on that channel; null when it takes none. */
export function commandFieldsOf(
  { commands }: Pick<DeviceKind, 'commands'>,
  index: unknown,
): CommandFields | null {
  if (!isListOfFields(commands)) return commands ?? null;
  return (typeof index === 'number' && commands[index]) || null;
}

function isListOfFields(commands: DeviceKind['commands']): commands is readonly CommandFields[] {
  return Array.isArray(commands);
}
