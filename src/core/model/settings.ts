import {
  type DeviceOfRegistration,
  deviceKindOf,
  SETTING_FIELDS,
  type SettingField,
} from './deviceKinds';
import { isPlainRecord } from './records';
import type { Registration } from './types';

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

const WHOLE_RECORD_SPEC: Omit<RegistrationSettingsSpec, 'required'> = {
  editable: ['lock', 'networkled'],
  supported: SETTING_FIELDS.filter((field) => field !== 'autoon'),
  partial: false,
  brightnessMin: 1,
};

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

export function normalizeSettings(settings: unknown): DeviceSettings {
  const result: DeviceSettings = {};
  if (!isPlainRecord(settings)) return result;
  for (const field of SETTING_FIELDS) {
    const value = normalizeSetting(field, settings[field]);
    if (value !== undefined) result[field] = value;
  }
  return result;
}

export function registrationSettingsSpec(
  registration: DeviceOfRegistration,
): RegistrationSettingsSpec {
  const { settings: fields, sendsWholeRecord } = deviceKindOf(registration);
  if (sendsWholeRecord) return { ...WHOLE_RECORD_SPEC, required: fields };
  return {
    editable: fields,
    supported: fields,
    required: fields,
    partial: true,
    brightnessMin: 0,
  };
}

export type SettingsFeedback =
  { ok: false } | { ok: true; settings: DeviceSettings; complete: boolean };

/** One invalid supported value refuses the whole feedback; unsupported fields are ignored. */
export function readSettingsFeedback(
  registration: DeviceOfRegistration,
  feedback: unknown,
): SettingsFeedback {
  if (!isPlainRecord(feedback)) return { ok: false };
  const { supported, required } = registrationSettingsSpec(registration);
  const reported = supported.filter((field) => Object.hasOwn(feedback, field));
  if (reported.some((field) => normalizeSetting(field, feedback[field]) === undefined)) {
    return { ok: false };
  }
  const settings = normalizeSettings(feedback);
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
