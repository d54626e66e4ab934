import { useEffectEvent, useLayoutEffect } from 'react';
import { onBackPress } from '../../platform/backButton';

/** Calls this in place of the phone's own way back. Undefined leaves that alone. */
export function useBackPress(onBack: (() => void) | undefined): void {
  const isTaken = onBack !== undefined;
  const take = useEffectEvent(() => {
    onBack?.();
    return true;
  });
  // By a layout effect, since only those end when another page covers this one.
  useLayoutEffect(() => (isTaken ? onBackPress(() => take()) : undefined), [isTaken]);
}
