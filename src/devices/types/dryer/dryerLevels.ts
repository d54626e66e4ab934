import type { PlainRecord } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { IconName } from '../../../ui/text/AppIcon';
import { readNumber } from '../../tiles/deviceMetric';

export interface DryerLevel {
  value: number;
  label: PlainTextKey;
  icon: IconName;
}

export const DRYER_LEVELS: readonly DryerLevel[] = [
  { value: 0, label: 'home.dryerOff', icon: 'power-standby' },
  { value: 1, label: 'home.dryerLow', icon: 'speedometer-slow' },
  { value: 2, label: 'home.dryerMedium', icon: 'speedometer-medium' },
  { value: 3, label: 'home.dryerHigh', icon: 'speedometer' },
];

/** The reported level, if it is one. */
export function readDryerLevel({ value }: PlainRecord): DryerLevel | undefined {
  const number = readNumber(value);
  return DRYER_LEVELS.find((level) => level.value === number);
}
