import type { SettingField } from '../../../core/model/deviceKinds';
import {
  type DeviceSettings,
  normalizeSetting,
  normalizeSettings,
  registrationSettingsSpec,
} from '../../../core/model/settings';
import type { Registration } from '../../../core/model/types';

/** What the settings screen shows and sends. */
export type SettingsChange =
  | { ok: false; reason: 'invalid' | 'incomplete' }
  | { ok: true; value: number; unchanged: boolean; settings: DeviceSettings };

/** One of the links of `autoon`: 1, 2 and 4 stand for the second, third and fourth channel. */
export const LINK_BITS = [1, 2, 4] as const;
export type LinkBit = (typeof LINK_BITS)[number];

/** The valid settings that the device has told. */
export function reportedSettings(registration: Registration): DeviceSettings {
  const { supported } = registrationSettingsSpec(registration);
  const settings = normalizeSettings(registration.device.settings);
  return Object.fromEntries(
    Object.entries(settings).filter(([field]) => supported.some((known) => known === field)),
  );
}

/** Some kinds of device must be sent all their settings, or those left out would be reset. */
export function areSettingsComplete(registration: Registration): boolean {
  const { partial, required, supported } = registrationSettingsSpec(registration);
  const told = registration.device.settings ?? {};
  const needed = supported.filter(
    (field) => required.includes(field) || Object.hasOwn(told, field),
  );
  const settings = reportedSettings(registration);
  return partial || needed.every((field) => field in settings);
}

/** Turns one control's change into the message for the device. */
export function buildSettingsChange(
  registration: Registration,
  field: SettingField,
  wanted: number | boolean,
  bit?: LinkBit,
): SettingsChange {
  const { editable, partial, brightnessMin } = registrationSettingsSpec(registration);
  const settings = reportedSettings(registration);
  const held = settings[field];
  if (!editable.includes(field) || held === undefined) return { ok: false, reason: 'invalid' };
  const value = normalizeSetting(field, bit ? (wanted ? held | bit : held & ~bit) : wanted);
  if (value === undefined || (field === 'backlight' && value < brightnessMin)) {
    return { ok: false, reason: 'invalid' };
  }
  if (!areSettingsComplete(registration)) return { ok: false, reason: 'incomplete' };
  const change = { [field]: value };
  return {
    ok: true,
    value,
    unchanged: held === value,
    settings: partial ? change : { ...settings, ...change },
  };
}
