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

const STEPS: Record<string, number> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  Home: -Infinity,
  End: Infinity,
};

/** Where a key leads from here; null for keys that mean nothing to a slider. */
export function valueAfterKey(key: string, value: number, range: SliderRange): number | null {
  const steps = STEPS[key];
  return steps === undefined ? null : snapToStep(value + steps * (range.step || 1), range);
}
