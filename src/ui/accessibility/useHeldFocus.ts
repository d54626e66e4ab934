import type { Ref } from 'react';
import type { PressableInstance } from 'react-native';

interface Pressed {
  /** What it was pressed for is under way. */
  busy: boolean;
  disabled: boolean;
  ref: Ref<PressableInstance> | undefined;
}

interface Held {
  /** The keyboard can still reach the control, though it takes no press now. */
  isHeld: boolean;
  ref: Ref<PressableInstance> | undefined;
  setHasFocus: (hasFocus: boolean) => void;
}

/** A control that stops taking presses while somebody is on it must not lose them: they would begin at the top again. */
export function useHeldFocus({ busy, ref }: Pressed): Held {
  return { isHeld: busy, ref, setHasFocus: () => {} };
}
