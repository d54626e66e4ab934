export const MODBUS_GATEWAY_CHANNEL_CAPACITY = 256;

export const MODBUS_GATEWAY_WIDGETS = Object.freeze([
  'indicator',
  'boolean',
  'number',
  'gauge',
  'select',
  'text',
  'button',
  'command',
  'pulse',
] as const);
export type GatewayWidget = (typeof MODBUS_GATEWAY_WIDGETS)[number];

/** Set off, never written: they take no value. */
export const MODBUS_GATEWAY_TRIGGER_WIDGETS = Object.freeze([
  'button',
  'command',
  'pulse',
] as const);

export const MODBUS_GATEWAY_QUALITY = Object.freeze({
  UNAVAILABLE: 0,
  GOOD: 1,
  STALE: 2,
  ERROR: 3,
} as const);
export type GatewayQuality = (typeof MODBUS_GATEWAY_QUALITY)[keyof typeof MODBUS_GATEWAY_QUALITY];

export const MODBUS_GATEWAY_WRITE_STATUSES = Object.freeze([
  'accepted',
  'pending',
  'verified',
  'failed',
  'unknown',
] as const);
export type GatewayWriteStatus = (typeof MODBUS_GATEWAY_WRITE_STATUSES)[number];

export const MODBUS_GATEWAY_DISPLAY_CONTROLS = Object.freeze([
  'auto',
  'toggle',
  'slider',
  'stepper',
  'buttons',
  'dropdown',
  'readonly',
] as const);

export const MODBUS_GATEWAY_HISTORY_RANGES = Object.freeze([
  '1h',
  '6h',
  '24h',
  '7d',
  '30d',
] as const);

export const MODBUS_GATEWAY_HISTORY_CHARTS = Object.freeze(['line', 'step', 'bar'] as const);

/** The largest unsigned 32-bit number: versions and revisions of a gateway are no larger. */
const LARGEST_VERSION = 2 ** 32 - 1;
const UUID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;
const INTEGER = /^-?\d+$/;

export const isOneOf =
  <T>(list: readonly T[]) =>
  (value: unknown): value is T =>
    list.some((entry) => entry === value);

export const isText = (value: unknown): value is string => typeof value === 'string';
export const isFilledText = (value: unknown): value is string => isText(value) && value !== '';
export const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean';
export const isFiniteNumber = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value);

/** A whole number written in digits. */
export const isIntegerText = (value: unknown): value is string =>
  isText(value) && INTEGER.test(value);

/** One beyond 2^53: only its digits are exact, so it always travels as a text. */
export const isLongInteger = (value: unknown): value is string =>
  isIntegerText(value) && !Number.isSafeInteger(Number(value));

export const isModbusGatewayUuid = (value: unknown): value is string =>
  isText(value) && UUID.test(value);

export const isSafeColor = (value: unknown): value is string =>
  isText(value) && /^#[\da-f]{6}$/i.test(value);

export const isGatewayRevision = (value: unknown): value is number =>
  isFiniteNumber(value) && readWhole(value, LARGEST_VERSION) !== null;

/** A whole number from 0 on, which may come as a text of its digits. Null for anything else. */
function readWhole(value: unknown, largest: number): number | null {
  const number = isText(value) && /^\s*\d+\s*$/.test(value) ? Number(value) : value;
  return isFiniteNumber(number) && Number.isInteger(number) && number >= 0 && number <= largest
    ? number
    : null;
}

export const parseModbusGatewayVersion = (value: unknown) => readWhole(value, LARGEST_VERSION);
export const readChannelIndex = (value: unknown) =>
  readWhole(value, MODBUS_GATEWAY_CHANNEL_CAPACITY - 1);
export const readChannelCount = (value: unknown) =>
  readWhole(value, MODBUS_GATEWAY_CHANNEL_CAPACITY);

/** The bytes that a text takes in UTF-8: the memory of a plant is counted in them. */
export const utf8Length = (text: string): number => new TextEncoder().encode(text).length;
