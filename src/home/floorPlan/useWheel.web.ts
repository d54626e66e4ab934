import { useEffect, useEffectEvent } from 'react';
import type { useWheel as OnPhone } from './useWheel';

/** The mouse's wheel, and two fingers on a touch pad. */
export const useWheel: typeof OnPhone = (view, onTurn) => {
  const turn = useEffectEvent(onTurn);
  useEffect(() => {
    const area = view.current;
    if (!(area instanceof HTMLElement)) return undefined;
    const listener = (event: WheelEvent) => {
      // Else the browser would enlarge the whole page.
      event.preventDefault();
      const { left, top } = area.getBoundingClientRect();
      turn({
        factor: Math.exp(-event.deltaY / 400),
        x: event.clientX - left,
        y: event.clientY - top,
      });
    };
    area.addEventListener('wheel', listener, { passive: false });
    return () => area.removeEventListener('wheel', listener);
  }, [view]);
};
