export interface CommandField {
  readonly min: number;
  readonly max: number;
  /** True and false are accepted beside the numbers. */
  readonly boolean?: boolean;
  /** What the device may report, where that is wider than what may be sent. */
  readonly reportedMin?: number;
}

export type CommandFields = Readonly<Record<string, CommandField>>;

const range = (min: number, max: number): CommandField => ({ min, max });
const flag: CommandField = { min: 0, max: 1, boolean: true };

const SWITCH: CommandFields = { value: flag };
const OUTLET: CommandFields = { value: range(0, 1) };
const DIMMER: CommandFields = { value: range(0, 1), brightness: range(0, 100) };
const CURTAIN: CommandFields = { value: range(0, 2), duration: range(1, 300) };

/** What a command may change, by device type. Types without a row take no plain commands. */
const FIELDS: Readonly<Record<number, CommandFields>> = {
  0: OUTLET,
  1: SWITCH,
  2: SWITCH,
  3: SWITCH,
  4: SWITCH,
  5: { pump: range(0, 1), fan: range(0, 2) },
  6: {
    fan: range(0, 4),
    mode: range(0, 1),
    dtemp: { min: 15, max: 35, reportedMin: 10 },
  },
  7: CURTAIN,
  8: OUTLET,
  9: {
    value: range(0, 1),
    red: range(0, 255),
    green: range(0, 255),
    blue: range(0, 255),
    brightness: range(0, 100),
  },
  10: { value: range(0, 1), sensitivity: range(0, 255) },
  11: { pairing: flag, channel: range(1, 20) },
  12: SWITCH,
  13: DIMMER,
  14: DIMMER,
  16: CURTAIN,
  17: CURTAIN,
  18: CURTAIN,
  19: OUTLET,
  20: CURTAIN,
  21: CURTAIN,
  22: { pairing: flag, channel: range(1, 21) },
  23: {
    power: flag,
    summer_winter: flag,
    dtemp_water: range(0, 100),
    dtemp_radiator: range(0, 100),
  },
  26: { value: range(0, 3) },
};

export const BATHROOM_SWITCH = 12;
const BATHROOM_CURTAIN = 24;
const BATHROOM_CURTAIN_CHANNEL = 2;

export function fieldsFor(uiType: number, index: unknown): CommandFields | null {
  if (uiType === BATHROOM_CURTAIN) return index === BATHROOM_CURTAIN_CHANNEL ? CURTAIN : SWITCH;
  if (uiType === BATHROOM_SWITCH && !isBathroomIndex(index)) return null;
  return FIELDS[uiType] ?? null;
}

export function isBathroomIndex(index: unknown): index is number {
  return Number.isInteger(index) && Number(index) >= 0 && Number(index) <= 3;
}

export function isInRange(field: CommandField, value: unknown, min = field.min): boolean {
  if (typeof value === 'boolean') return field.boolean === true;
  return typeof value === 'number' && Number.isInteger(value) && value >= min && value <= field.max;
}
