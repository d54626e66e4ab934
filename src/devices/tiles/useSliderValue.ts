import { useState } from 'react';

interface Input {
  /** What was asked for last, or what the device says. */
  wanted: number;
  /** Once for each drag, also when the value is the same. */
  onRelease: (value: number) => void;
}

/** The value of a slider that commands a device, for the slider and for whatever else shows it. */
export function useSliderValue({ wanted, onRelease }: Input) {
  const [moving, setMoving] = useState<number | null>(null);
  return {
    isMoving: moving !== null,
    value: moving ?? wanted,
    onMove: setMoving,
    onRelease,
  };
}

export type SliderValue = ReturnType<typeof useSliderValue>;
