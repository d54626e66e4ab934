export interface SliderRange {
  minimumValue: number;
  maximumValue: number;
  step: number;
}

/** The nearest step, counted from the minimum and never outside the range. */
export function snapToStep(value: number, { minimumValue, maximumValue, step }: SliderRange) {
  const steps = step > 0 ? Math.round((value - minimumValue) / step) * step : value - minimumValue;
  const snapped = Math.min(maximumValue, Math.max(minimumValue, minimumValue + steps));
  // Steps of 0.1 would otherwise end in 0.30000000000000004.
  return Number(snapped.toFixed(6));
}

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 };

/** Parts of the whole range. A screen reader has no keys to get far with, only its two actions. */
const SHARES: Record<string, number> = {
  increment: 0.05,
  decrement: -0.05,
  PageUp: 0.1,
  PageDown: -0.1,
  End: 1,
  Home: -1,
};

/** Where a key or a screen reader's action leads from here; null for what means nothing to a slider. */
export function valueAfterKey(key: string, value: number, range: SliderRange): number | null {
  const step = range.step || 1;
  const share = SHARES[key];
  const steps = STEPS[key] ?? (share && inSteps(share * (range.maximumValue - range.minimumValue)));
  return steps === undefined ? null : snapToStep(value + steps * step, range);

  /** The distance in steps: at least one, so that a key never leads nowhere. */
  function inSteps(distance: number): number {
    return Math.sign(distance) * Math.max(1, Math.round(Math.abs(distance) / step));
  }
}
