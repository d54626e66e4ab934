import { THERMOSTAT_TARGET } from '../../../core/model/deviceKinds';
import type { PlainRecord } from '../../../core/model/types';
import { localizeDigits } from '../../../i18n/digits';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import { readNumber } from '../../tiles/deviceMetric';

export interface ThermostatMode {
  value: 0 | 1;
  label: PlainTextKey;
  /** An icon of the Ionicons. */
  icon: IconName;
}

export const THERMOSTAT_MODES: readonly ThermostatMode[] = [
  { value: 0, label: 'home.thermostatCooling', icon: 'snow' },
  { value: 1, label: 'home.thermostatHeating', icon: 'sunny' },
];

const FAN_OFF = 0;
const FAN_AUTO = 4;
/** Each by its number: off, three speeds, automatic. */
const FAN_ICONS = ['fan-off', 'fan-speed-1', 'fan-speed-2', 'fan-speed-3', 'fan-auto'] as const;

export const FAN_SETTINGS: readonly number[] = FAN_ICONS.map((_, setting) => setting);

export interface ThermostatState {
  /** The temperature of the room, in °C. */
  temperature: number | null;
  target: number | null;
  /** Nothing while the device has not said it. */
  mode?: ThermostatMode;
  fan?: number;
  /** All that the device must have told before it is commanded. */
  isComplete: boolean;
}

export function readThermostatState({ temp, dtemp, mode, fan }: PlainRecord): ThermostatState {
  const target = readNumber(dtemp);
  const known = {
    mode: THERMOSTAT_MODES.find(({ value }) => value === mode),
    fan: FAN_SETTINGS.find((setting) => setting === fan),
  };
  const isComplete = target !== null && known.mode !== undefined && known.fan !== undefined;
  return { temperature: readNumber(temp), target, ...known, isComplete };
}

export function mayStep(target: number | null, direction: 1 | -1): boolean {
  if (target === null) return false;
  return direction === 1 ? target < THERMOSTAT_TARGET.max : target > THERMOSTAT_TARGET.min;
}

/** One degree from the reported target. A command that runs or failed does not count. */
export function targetPatch(target: number | null, direction: 1 | -1): PlainRecord | null {
  if (target === null || !mayStep(target, direction)) return null;
  return {
    dtemp: Math.min(THERMOSTAT_TARGET.max, Math.max(THERMOSTAT_TARGET.min, target + direction)),
  };
}

/** Whether a command came from this button, by the target that is reported now. */
export function isStep(target: number | null, direction: 1 | -1, { dtemp }: PlainRecord): boolean {
  const asked = readNumber(dtemp);
  return target !== null && asked !== null && Math.sign(asked - target) === direction;
}

/** The round of the card's button: off, the speeds, automatic, off. */
export const nextFan = (fan: number) => (fan + 1) % FAN_SETTINGS.length;

export const fanIcon = (fan?: number): IconName => FAN_ICONS[fan ?? -1] ?? 'help-circle-outline';

/** Names a setting of the fan in one or two words; `fanLabel` says it in full. */
export function fanOption(fan: number): string {
  if (fan === FAN_OFF) return i18n.t('public.off');
  return fan === FAN_AUTO ? i18n.t('home.thermostatAuto') : localizeDigits(fan);
}

export function fanLabel(fan?: number): string {
  if (fan === undefined) return `${i18n.t('home.thermostatFan')}, ${i18n.t('home.stateUnknown')}`;
  if (fan === FAN_OFF) return i18n.t('home.thermostatFanOff');
  if (fan === FAN_AUTO) return i18n.t('home.thermostatFanAuto');
  return i18n.t('home.thermostatFanSpeed', { speed: localizeDigits(fan) });
}
