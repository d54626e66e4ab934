import { isPlainRecord } from './records';
import type { Registration } from './types';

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
export type DeviceSettings = Partial<Record<SettingField, number>>;

/** Number settings with their largest value. All other fields are switches, held as 1 or 0. */
const LARGEST: Partial<Record<SettingField, number>> = { backlight: 100, theme: 2, autoon: 7 };

export interface RegistrationSettingsSpec {
  editable: readonly SettingField[];
  /** Fields read from the device's settings and feedback. */
  supported: readonly SettingField[];
  /** Fields that must be known for the settings to count as complete. */
  required: readonly SettingField[];
  /** True: a change sends the one field, and feedback replaces all settings. False: both merge. */
  partial: boolean;
  /** The lowest backlight that a change may set. */
  brightnessMin: number;
}

type DeviceOfRegistration = {
  device?: { ui_type?: unknown; product?: { ui_type?: unknown } };
};

const BASE: readonly SettingField[] = ['lock', 'networkled', 'backlight', 'localapi'];
const GATEWAY_FIELDS: ReadonlySet<SettingField> = new Set(BASE);

const BUTTON_MODES: readonly SettingField[] = ['pushbutton', 'holdbutton'];
/** What a device type has beyond the base. Modbus gateways go without these. */
const EXTRA_FIELDS: Readonly<Record<number, readonly SettingField[]>> = {
  1: BUTTON_MODES,
  2: BUTTON_MODES,
  3: BUTTON_MODES,
  4: BUTTON_MODES,
  7: ['presshold'],
  12: ['autoon'],
  16: ['presshold'],
  17: ['presshold'],
  18: ['presshold'],
  20: ['presshold'],
  21: ['presshold'],
  24: [...BUTTON_MODES, 'presshold'],
  26: BUTTON_MODES,
};

const WHOLE_RECORD_SPEC: RegistrationSettingsSpec = {
  editable: ['lock', 'networkled'],
  supported: SETTING_FIELDS.filter((field) => field !== 'autoon'),
  required: ['lock', 'backlight', 'networkled'],
  partial: false,
  brightnessMin: 1,
};

/** Not a number when the device type is unknown. */
export function settingsUIType(registration: DeviceOfRegistration): number {
  const device = registration.device;
  return Number(device?.ui_type ?? device?.product?.ui_type);
}

/** The valid value of a field, or nothing. */
export function normalizeSetting(field: string, value: unknown): number | undefined {
  if (!isSettingField(field)) return undefined;
  const largest = LARGEST[field];
  if (largest !== undefined) return isWholeNumberUpTo(value, largest) ? value : undefined;
  if (value === true || value === 1) return 1;
  return value === false || value === 0 ? 0 : undefined;
}

function isSettingField(field: string): field is SettingField {
  return SETTING_FIELDS.some((known) => known === field);
}

function isWholeNumberUpTo(value: unknown, largest: number): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= largest;
}

export function normalizeSettings(settings: unknown, gateway = false): DeviceSettings {
  const result: DeviceSettings = {};
  if (!isPlainRecord(settings)) return result;
  for (const field of SETTING_FIELDS) {
    const value = normalizeSetting(field, settings[field]);
    if (value !== undefined && (!gateway || GATEWAY_FIELDS.has(field))) result[field] = value;
  }
  return result;
}

export function registrationSettingsSpec(
  registration: DeviceOfRegistration,
  gateway = false,
): RegistrationSettingsSpec {
  const uiType = settingsUIType(registration);
  if (uiType === 25 || uiType === 27) return WHOLE_RECORD_SPEC;
  const fields = editableFields(uiType, gateway);
  return {
    editable: fields,
    supported: fields,
    required: fields,
    partial: true,
    brightnessMin: 0,
  };
}

function editableFields(uiType: number, gateway: boolean): readonly SettingField[] {
  if (uiType === 29) return ['lock', 'localapi'];
  if (uiType === 6) return [...BASE, 'sleep', 'theme'];
  return [...BASE, ...((!gateway && EXTRA_FIELDS[uiType]) || [])];
}

export type SettingsFeedback =
  { ok: false } | { ok: true; settings: DeviceSettings; complete: boolean };

/** One invalid supported value refuses the whole feedback; unsupported fields are ignored. */
export function readSettingsFeedback(
  registration: DeviceOfRegistration,
  feedback: unknown,
  gateway = false,
): SettingsFeedback {
  if (!isPlainRecord(feedback)) return { ok: false };
  const { supported, required } = registrationSettingsSpec(registration, gateway);
  const reported = supported.filter((field) => Object.hasOwn(feedback, field));
  if (reported.some((field) => normalizeSetting(field, feedback[field]) === undefined)) {
    return { ok: false };
  }
  const settings = normalizeSettings(feedback, gateway);
  for (const field of SETTING_FIELDS) {
    if (!supported.includes(field)) delete settings[field];
  }
  return { ok: true, settings, complete: required.every((field) => field in settings) };
}

/** The very registration when there is nothing to apply. */
export function applySettingsFeedback(registration: Registration, feedback: unknown): Registration {
  const read = readSettingsFeedback(registration, feedback);
  if (!read.ok || Object.keys(read.settings).length === 0) return registration;
  const { partial } = registrationSettingsSpec(registration);
  const settings = partial ? read.settings : { ...registration.device.settings, ...read.settings };
  return { ...registration, device: { ...registration.device, settings } };
}
