import type { PlainRecord } from '../../../core/model/types';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

const level = (value: number) => Math.round(Math.min(100, Math.max(0, value)));

export interface DimmerState {
  active: boolean;
  /** Percent; null when the device has not told it. */
  brightness: number | null;
  /** Where the slider stands: at its beginning while the brightness is not known. */
  sliderValue: number;
}

export function readDimmerState({ value, brightness }: PlainRecord): DimmerState {
  const percent = readNumber(brightness);
  const known = percent === null ? null : level(percent);
  return { active: readFlag(value), brightness: known, sliderValue: known ?? 0 };
}

export const dimmerPowerPatch = (active: boolean) => ({ value: active ? 0 : 1 });

export const dimmerBrightnessPatch = (percent: number) => ({ brightness: level(percent) });
