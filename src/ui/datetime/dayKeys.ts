interface KeyEvent {
  nativeEvent: unknown;
  stopPropagation: () => void;
}

/** A phone's keyboard finds its way over the days by itself. */
export const dayKeys: {
  /** For the grid: the arrows up and down move by a week. */
  grid: { onKeyDownCapture?: (event: KeyEvent) => void };
  /** For a day: the Tab key stops at one of them only. */
  day: (isTabStop: boolean) => { tabIndex?: 0 | -1 };
} = { grid: {}, day: () => ({}) };
