import { isPlainRecord } from '../../../core/model/records';
import type { PlainRecord } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';

/** The water pump runs or rests (0); the fan rests (0), runs slowly (1) or fast (2). */
export interface CoolerState {
  pump: 0 | 1;
  fan: 0 | 1 | 2;
}

export interface CoolerControl {
  /** What it switches on; 0 ends it. */
  key: keyof CoolerState;
  value: 1 | 2;
  label: PlainTextKey;
  icon: IconName;
}

export const COOLER_CONTROLS: readonly CoolerControl[] = [
  { key: 'pump', value: 1, label: 'home.coolerPump', icon: 'water-pump' },
  { key: 'fan', value: 1, label: 'home.coolerFanLow', icon: 'fan-speed-1' },
  { key: 'fan', value: 2, label: 'home.coolerFanHigh', icon: 'fan-speed-2' },
];

export function readCoolerState({ pump, fan }: PlainRecord): CoolerState | null {
  if (pump !== 0 && pump !== 1) return null;
  return fan === 0 || fan === 1 || fan === 2 ? { pump, fan } : null;
}

export const isRunning = (data: PlainRecord, { key, value }: CoolerControl) => data[key] === value;

/** What a press sends: the pump or the fan alone. Null while the cooler has not told of both. */
export function coolerControlPatch(data: PlainRecord, control: CoolerControl): PlainRecord | null {
  const { key, value } = control;
  return readCoolerState(data) && { [key]: isRunning(data, control) ? 0 : value };
}

/** Whether this control shows the running command. Switching off belongs to what still runs. */
export function isCommandOf(data: PlainRecord, { key, value }: CoolerControl, patch: PlainRecord) {
  const [reported, asked] = [data[key], patch[key]];
  return asked !== undefined && asked !== reported && (asked === 0 ? reported : asked) === value;
}

/** The state that a scene's action asks for. Actions of older scenes hold a single power switch. */
export function coolerSceneDesiredState(action: unknown): CoolerState | null {
  const { data, value } = isPlainRecord(action) ? action : {};
  const record = isPlainRecord(data) ? data : {};
  const isOff = record['value'] === 0 || value === 0;
  return readCoolerState(record) ?? (isOff ? { pump: 0, fan: 0 } : null);
}
