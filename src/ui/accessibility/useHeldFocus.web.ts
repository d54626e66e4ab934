import { useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { PressableInstance } from 'react-native';
import type { useHeldFocus as OnPhone } from './useHeldFocus';

export const useHeldFocus: typeof OnPhone = ({ busy, disabled, ref }) => {
  const control = useRef<PressableInstance>(null);
  useImperativeHandle<PressableInstance | null, PressableInstance | null>(
    ref,
    () => control.current,
    [],
  );
  const [hasFocus, setHasFocus] = useState(false);
  const isHeld = busy || (disabled && hasFocus);
  useLayoutEffect(() => {
    // As a property, React Native would make it a disabled button, which has no focus.
    const element: unknown = control.current;
    if (element instanceof HTMLElement) element.ariaDisabled = busy || disabled ? 'true' : null;
  }, [busy, disabled, isHeld]);
  return { isHeld, ref: control, setHasFocus };
};
