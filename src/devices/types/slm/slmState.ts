import { NOISE_LIMIT } from '../../../core/model/deviceKinds';
import type { PlainRecord } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { Tone } from '../../../theme/palettes';
import type { IconName } from '../../../ui/text/AppIcon';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

export const SLM_LIMIT_MAX = NOISE_LIMIT.max;
/** Where the slider stands while the limit is unknown. */
const MIDDLE = 50;

export interface SlmState {
  active: boolean;
  /** In dB, like the limit; null when it is not known. */
  noise: number | null;
  sensitivity: number | null;
  /** As loud as the limit, or louder. */
  exceeded: boolean;
  sliderValue: number;
}

const within = (value: number) => Math.min(SLM_LIMIT_MAX, Math.max(0, value));

export function readSlmState(data: PlainRecord): SlmState {
  const active = readFlag(data['value']);
  const noise = readNumber(data['noise']);
  const sensitivity = readNumber(data['sensitivity']);
  return {
    active,
    noise,
    sensitivity,
    exceeded: active && noise !== null && sensitivity !== null && noise >= sensitivity,
    sliderValue: within(sensitivity ?? MIDDLE),
  };
}

export const slmSensitivityPatch = (level: number) => ({ sensitivity: Math.round(within(level)) });

interface SlmStatus {
  icon: IconName;
  text: PlainTextKey;
  tone: Tone;
}

export function slmStatus({ active, noise, sensitivity, exceeded }: SlmState): SlmStatus {
  if (!active) return { icon: 'power-standby', text: 'home.slmInactive', tone: 'textSecondary' };
  if (noise === null || sensitivity === null) {
    return { icon: 'help-circle-outline', text: 'home.slmUnavailable', tone: 'textSecondary' };
  }
  return exceeded
    ? { icon: 'alert-circle-outline', text: 'home.slmAboveLimit', tone: 'danger' }
    : { icon: 'check-circle-outline', text: 'home.slmWithinLimit', tone: 'success' };
}
