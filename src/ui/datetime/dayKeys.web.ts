import type { dayKeys as OnPhone } from './dayKeys';

const WEEKS: Partial<Record<string, number>> = { ArrowUp: -7, ArrowDown: 7 };

export const dayKeys: typeof OnPhone = {
  grid: {
    onKeyDownCapture(event) {
      const { nativeEvent: key } = event;
      if (!(key instanceof KeyboardEvent && key.target instanceof HTMLElement)) return;
      const week = WEEKS[key.key];
      if (!week) return;
      event.stopPropagation();
      key.preventDefault();
      const places = [...(key.target.parentElement?.children ?? [])];
      const next = places[places.indexOf(key.target) + week];
      if (next instanceof HTMLElement && next.matches('[role=radio]:not([aria-disabled])')) {
        next.focus();
      }
    },
  },
  day: (isTabStop) => ({ tabIndex: isTabStop ? 0 : -1 }),
};
