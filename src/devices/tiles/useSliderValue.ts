import { useState } from 'react';

interface Input {
  /** What the device says, or where the thumb starts when it says nothing. */
  reported: number;
  /** What a running command asks for: the thumb waits there until the device has answered. */
  asked: unknown;
  /** Once for each drag, also when the value is the same. */
  onRelease: (value: number) => void;
}

/** The value of a slider that commands a device, for the slider and for whatever else shows it. */
export function useSliderValue({ reported, asked, onRelease }: Input) {
  const [moving, setMoving] = useState<number | null>(null);
  return {
    isMoving: moving !== null,
    value: moving ?? (typeof asked === 'number' ? asked : reported),
    onMove: setMoving,
    onRelease,
  };
}

export type SliderValue = ReturnType<typeof useSliderValue>;
