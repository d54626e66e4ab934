import { isPlainRecord } from './records';

/** What a command may set one value to. */
export interface CommandField {
  readonly min: number;
  readonly max: number;
  /** True and false are accepted beside the numbers. */
  readonly boolean?: boolean;
  /** What the device may report, where that is wider than what may be sent. */
  readonly reportedMin?: number;
  /** From this value on it changes how the device works, which needs the right to manage it. */
  readonly managedFrom?: number;
  /** The values that stop what moves: they never wait for the answer to an earlier command. */
  readonly stopsAt?: readonly number[];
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

interface KindFacts {
  /** The one name of the kind: of its rows in every table, and of its text in the demo home. */
  readonly name: string;
  readonly category: DeviceCategory;
  /** How many channels it always has; it takes no command while it reports another number. */
  readonly outputs?: number;
  /**
   * What a plain command may change: the same on every channel, or each channel its own. A device takes
   * none before it has reported every key named here, and each within its range: let the range hold
   * whatever the device says of itself, also while it is off.
   */
  readonly commands?: CommandFields | readonly CommandFields[];
  /** In place of `commands`: the keys of commands that have a form of their own, or none at all. */
  readonly ownCommands?: readonly string[];
  /** What their `action` may be in everyday use. Any other one changes how the device works. */
  readonly actions?: readonly string[];
  /**
   * Keys that people set in several quick steps or by dragging: the last wish counts, also while the
   * device still answers an earlier one. Anything else waits for that answer.
   */
  readonly levels?: readonly string[];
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
  /** Keys of products that are of this kind, whatever number they or their devices tell. */
  readonly products?: readonly string[];
}

type Row = KindFacts & ({ commands: unknown } | { ownCommands: unknown; actions: unknown });

const range = (min: number, max: number): CommandField => ({ min, max });
const flag: CommandField = { min: 0, max: 1, boolean: true };

/** Targets of a thermostat in °C. Older devices report lower ones, which scenes may ask for as well. */
export const THERMOSTAT_TARGET = { ...range(15, 35), reportedMin: 10 };
/** The limit from which a noise meter warns, in dB. */
export const NOISE_LIMIT = range(0, 255);
/** Seconds that a curtain takes from one end to the other. */
export const CURTAIN_DURATION = range(1, 300);

const SWITCH: CommandFields = { value: flag };
const OUTLET: CommandFields = { value: range(0, 1) };
const DIMMER: CommandFields = { value: range(0, 1), brightness: range(0, 100) };
const CURTAIN: CommandFields = {
  value: { ...range(0, 2), stopsAt: [0] },
  duration: { ...CURTAIN_DURATION, managedFrom: 1 },
};
/** Sends a code, or learns one. */
const remote = (keys: number, stopsAt: readonly number[] = []): CommandFields => ({
  pairing: { ...flag, managedFrom: 1 },
  channel: { ...range(1, keys), stopsAt },
});
/** The middle one of the three keys that each shutter has. */
const SHUTTER_STOPS = [2, 5, 8, 11, 14, 17, 20];
const ROOM = [1, 2, 3, 4, 5, 6]
  .map((light) => `switch_ch${light}`)
  .concat([1, 2].flatMap((zone) => ['fan', 'mode', 'dtemp'].map((key) => `term${zone}_${key}`)));

const BASE: readonly SettingField[] = ['lock', 'networkled', 'backlight', 'localapi'];
const BUTTONS: readonly SettingField[] = [...BASE, 'pushbutton', 'holdbutton'];
const HOLD: readonly SettingField[] = [...BASE, 'presshold'];
const HOTEL: readonly SettingField[] = ['lock', 'networkled', 'backlight'];

const outlets = { category: 'outlets', settings: BASE, commands: OUTLET, hasTimer: true } as const;
const curtains = { category: 'curtains', settings: HOLD, commands: CURTAIN } as const;
const switches = { category: 'lights', settings: BUTTONS, commands: SWITCH } as const;
const dimmers = {
  category: 'lights',
  settings: BASE,
  commands: DIMMER,
  levels: ['brightness'],
} as const;
const climate = { category: 'climate', settings: BASE } as const;
const others = { category: 'other', settings: BASE } as const;
const rooms = {
  category: 'other',
  settings: HOTEL,
  sendsWholeRecord: true,
  ownCommands: ROOM,
  actions: [],
  levels: ['term1_dtemp', 'term2_dtemp'],
} as const;

/**
 * One row for each `ui_type`, from 0 on. A new row is a new kind: the compiler then asks for its looks,
 * its scenes and its device in the demo home, and `deviceKinds.test.ts` for the one of the local cloud.
 * Curtains are single or double, vertical or horizontal: "dv" goes up and down, twice.
 */
const ROWS = [
  { name: 'plug', ...outlets },
  { name: 'switch1', ...switches },
  { name: 'switch2', ...switches },
  { name: 'switch3', ...switches },
  { name: 'switch4', ...switches },
  { name: 'cooler', ...climate, commands: { pump: range(0, 1), fan: range(0, 2) } },
  {
    name: 'thermostat',
    ...climate,
    commands: { fan: range(0, 4), mode: range(0, 1), dtemp: THERMOSTAT_TARGET },
    levels: ['dtemp', 'fan'],
    settings: [...BASE, 'sleep', 'theme'],
  },
  { name: 'curtain', ...curtains },
  { name: 'taviroPlug', ...outlets, measuresPower: true },
  {
    name: 'rgbStrip',
    category: 'lights',
    settings: BASE,
    commands: {
      value: range(0, 1),
      red: range(0, 255),
      green: range(0, 255),
      blue: range(0, 255),
      brightness: range(0, 100),
    },
    levels: ['red', 'green', 'blue', 'brightness'],
  },
  {
    name: 'slm',
    ...others,
    commands: { value: range(0, 1), sensitivity: { ...NOISE_LIMIT, managedFrom: 0 } },
    levels: ['sensitivity'],
  },
  { name: 'irRemote', ...others, commands: remote(20), keys: 17 },
  {
    name: 'wcSwitch',
    ...others,
    outputs: 4,
    commands: [SWITCH, SWITCH, SWITCH, SWITCH],
    pulses: [1],
    settings: [...BASE, 'autoon'],
  },
  { name: 'singleDimmer', ...dimmers },
  { name: 'dualDimmer', ...dimmers },
  { name: 'bridge', ...others, ownCommands: [], actions: [] },
  { name: 'svCurtain', ...curtains },
  { name: 'dvCurtain', ...curtains },
  { name: 'ambrelCurtain', ...curtains },
  { name: 'relayBox', ...outlets },
  { name: 'shCurtain', ...curtains },
  { name: 'dhCurtain', ...curtains },
  { name: 'rfRemote', ...others, commands: remote(21, SHUTTER_STOPS), keys: 21 },
  {
    name: 'boiler',
    ...climate,
    commands: {
      power: flag,
      summer_winter: flag,
      dtemp_water: range(0, 100),
      dtemp_radiator: range(0, 100),
    },
    levels: ['dtemp_water', 'dtemp_radiator'],
  },
  {
    name: 'wcCurtain',
    category: 'curtains',
    commands: [SWITCH, SWITCH, CURTAIN],
    settings: [...BUTTONS, 'presshold'],
  },
  { name: 'hotel', ...rooms },
  { name: 'dryer', ...others, commands: { value: range(0, 3) }, settings: BUTTONS },
  { name: 'quenda', ...rooms },
  {
    name: 'soravel',
    category: 'curtains',
    settings: BASE,
    ownCommands: ['action', 'curtain', 'command'],
    actions: ['send', 'cancel'],
  },
  {
    name: 'doorbell',
    ...others,
    settings: ['lock', 'localapi'],
    ownCommands: ['action'],
    actions: ['ring'],
  },
  {
    name: 'modbus',
    ...others,
    products: ['modbus_gateway', 'modbus_gateway_kelvo'],
    ownCommands: ['action', 'datapoint_id', 'value', 'request_id'],
    actions: ['write', 'trigger'],
  },
] as const satisfies readonly Row[];

/** Every kind that the app knows. */
export type KnownKindName = (typeof ROWS)[number]['name'];
export type DeviceKindName = KnownKindName | 'unknown';

/** The facts of one kind of device. Its looks stand in `devices/`. */
export interface DeviceKind extends KindFacts {
  readonly name: DeviceKindName;
}

export type KnownKind = DeviceKind & { readonly name: KnownKindName };
export const DEVICE_KINDS: readonly KnownKind[] = ROWS;
const UNKNOWN: DeviceKind = { name: 'unknown', ...others };

/** The part of a registration that tells what the device is. */
export interface DeviceOfRegistration {
  device?: { ui_type?: unknown; product?: unknown };
}

/** The number of the device, or of its product when the device names none that can be read. */
function uiTypeOf(device: DeviceOfRegistration['device']): number | null {
  const product = device?.product;
  const listed = isPlainRecord(product) ? product['ui_type'] : null;
  return readNumber(device?.ui_type) ?? readNumber(listed);
}

function readNumber(value: unknown): number | null {
  const isFilled = typeof value === 'string' ? value.trim() !== '' : typeof value === 'number';
  return isFilled && Number.isFinite(Number(value)) ? Number(value) : null;
}

/** Services name the key of a product in different ways, or send nothing but the key. */
function productKeyOf(product: unknown): unknown {
  if (!isPlainRecord(product)) return product;
  return product['key'] ?? product['product_key'] ?? product['identifier'] ?? product['slug'];
}

const KINDS_BY_PRODUCT = new Map<unknown, KnownKind>(
  DEVICE_KINDS.flatMap((kind) => (kind.products ?? []).map((key) => [key, kind] as const)),
);

export function deviceKindOf(registration: DeviceOfRegistration | null | undefined): DeviceKind {
  const device = registration?.device;
  const named = KINDS_BY_PRODUCT.get(productKeyOf(device?.product));
  return named ?? DEVICE_KINDS[uiTypeOf(device) ?? -1] ?? UNKNOWN;
}

/** What a command may change on that channel; null when it takes none. */
export function commandFieldsOf(
  { commands }: Pick<DeviceKind, 'commands'>,
  index: unknown,
): CommandFields | null {
  if (!isListOfFields(commands)) return commands ?? null;
  return (typeof index === 'number' && commands[index]) || null;
}

/** All that plain commands may change, whichever channel takes it. */
export function allCommandFields({
  commands = [],
}: Pick<DeviceKind, 'commands'>): [key: string, field: CommandField][] {
  const channels = isListOfFields(commands) ? commands : [commands];
  return channels.flatMap((fields) => Object.entries(fields));
}

export const isManaged = ({ managedFrom = Infinity }: CommandField, value: unknown): boolean =>
  Number(value) >= managedFrom;

function isListOfFields(commands: DeviceKind['commands']): commands is readonly CommandFields[] {
  return Array.isArray(commands);
}
