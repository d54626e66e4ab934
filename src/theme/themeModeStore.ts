import { createStore } from '../core/shapes/store';
import { type JsonStore, storage } from '../core/storage/storage';
import { keepPageTheme, readPageTheme } from '../platform/pageTheme';

const KEY = 'theme';

export type ThemeMode = 'system' | 'light' | 'dark';

function toMode(stored: unknown): ThemeMode {
  if (!stored) return 'system';
  // Any other scheme is drawn in the light palette.
  return stored === 'system' || stored === 'dark' ? stored : 'light';
}

/** The person's choice between light, dark and what the device says, kept between starts. */
export function createThemeModeStore(secure: Pick<JsonStore, 'get' | 'set'>) {
  const store = createStore<ThemeMode>(toMode(readPageTheme()));
  let isKnown = false;

  function show(mode: ThemeMode): void {
    isKnown = true;
    if (mode !== store.getSnapshot()) store.publish(mode);
    keepPageTheme(mode);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Restyles at once and keeps the choice for the next start. */
    async setMode(mode: ThemeMode): Promise<void> {
      try {
        show(mode);
        await secure.set(KEY, mode);
      } catch (error) {
        console.error('Error storing the theme', error);
      }
    },

    /** Shows what the last run kept, unless somebody has chosen meanwhile. */
    async loadMode(): Promise<void> {
      try {
        const stored = await secure.get(KEY);
        if (!isKnown) show(toMode(stored));
      } catch (error) {
        console.error('Error getting the theme', error);
      }
    },
  };
}

export const themeModeStore = createThemeModeStore(storage.secure);
