import type { PlainRecord } from '../../../core/model/types';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

export interface BoilerState {
  power: boolean;
  /** Heats the rooms as well; in summer only the water. */
  winter: boolean;
  /** Temperatures in °C. */
  waterTemperature: number | null;
  waterTarget: number | null;
  radiatorTemperature: number | null;
  radiatorTarget: number | null;
  /** Bar. */
  pressure: number | null;
  flame: boolean;
  heating: boolean;
  /** Hot water flows. */
  tap: boolean;
  /** As the appliance's service guide numbers them. */
  faults: readonly number[];
}

/** The bits that the boiler reports for the codes of its guide. Others are shown as they are. */
const FAULT_CODES: Readonly<Record<number, number>> = {
  1: 0,
  2: 1,
  4: 9,
  8: 4,
  32: 7,
  64: 3,
  128: 8,
};

/** Each bit of the report is a fault of its own. */
function faultsIn(report: number): number[] {
  const bits = Array.from({ length: 32 }, (_, place) => 2 ** place);
  return bits.filter((bit) => report & bit).map((bit) => FAULT_CODES[bit] ?? bit);
}

export function readBoilerState(data: PlainRecord): BoilerState {
  return {
    power: readFlag(data['power']),
    winter: readFlag(data['summer_winter']),
    waterTemperature: readNumber(data['temp_water']),
    waterTarget: readNumber(data['dtemp_water']),
    radiatorTemperature: readNumber(data['temp_radiator']),
    radiatorTarget: readNumber(data['dtemp_radiator']),
    pressure: readNumber(data['pressure']),
    flame: readFlag(data['flame']),
    heating: readFlag(data['heater']),
    tap: readFlag(data['tap']),
    faults: faultsIn(readNumber(data['fault']) ?? 0),
  };
}

/** What can be set, in °C. */
export const BOILER_TARGETS = {
  water: { key: 'dtemp_water', min: 35, max: 60 },
  radiator: { key: 'dtemp_radiator', min: 30, max: 80 },
} as const;
export type BoilerTarget = keyof typeof BOILER_TARGETS;

/** Whatever is asked for, the boiler gets a whole number within its range. */
export function boilerTargetPatch(target: BoilerTarget, value: number): PlainRecord {
  const { key, min, max } = BOILER_TARGETS[target];
  return { [key]: Math.min(max, Math.max(min, Math.round(value))) };
}
