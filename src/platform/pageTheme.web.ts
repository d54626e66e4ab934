import type * as native from './pageTheme';

// The page writes the kept choice there before any code of the app runs, and has its colours from it.
const { dataset } = document.documentElement;

export const readPageTheme: typeof native.readPageTheme = () => dataset.theme;

export const keepPageTheme: typeof native.keepPageTheme = (mode) => {
  dataset.theme = mode;
  try {
    localStorage.setItem('theme', mode);
  } catch {
    // A browser that keeps nothing starts in the colours of the system.
  }
};
