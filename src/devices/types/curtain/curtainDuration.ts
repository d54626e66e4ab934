import { CURTAIN_DURATION } from '../../../core/model/deviceKinds';
import type { PlainRecord } from '../../../core/model/types';
import { toAsciiDigits } from '../../../i18n/digits';

export const CURTAIN_DURATION_MIN = CURTAIN_DURATION.min;
export const CURTAIN_DURATION_MAX = CURTAIN_DURATION.max;
export const CURTAIN_DURATION_PRESETS: readonly number[] = [30, 60, 120, 180];

export function isCurtainDuration(value: unknown): value is number {
  return (
    typeof value === 'number' &&
    Number.isInteger(value) &&
    value >= CURTAIN_DURATION_MIN &&
    value <= CURTAIN_DURATION_MAX
  );
}

/** A typed duration; null unless it is one. */
export function parseCurtainDurationInput(input: string): number | null {
  const digits = toAsciiDigits(input).trim();
  const number = /^\d{1,3}$/.test(digits) ? Number(digits) : null;
  return isCurtainDuration(number) ? number : null;
}

/** The nearest duration that a curtain can have. */
export function clampCurtainDuration(value: unknown): number {
  const number = Number(value);
  if (!Number.isFinite(number)) return CURTAIN_DURATION_MIN;
  return Math.min(CURTAIN_DURATION_MAX, Math.max(CURTAIN_DURATION_MIN, Math.round(number)));
}

/** The seconds of one step, by the milliseconds for which its button is held. */
export function curtainDurationStepForHold(heldFor: number): number {
  if (heldFor >= 2600) return 10;
  return heldFor >= 1200 ? 5 : 1;
}

export function buildCurtainDurationPatch(value: unknown): PlainRecord {
  return { duration: clampCurtainDuration(value) };
}
