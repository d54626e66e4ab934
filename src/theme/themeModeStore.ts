import { storage } from '../core/storage/storage';

const KEY = 'theme';

export type ThemeMode = 'system' | 'light' | 'dark';

const defaultMode: ThemeMode = 'system';

function toMode(stored: unknown): ThemeMode {
  if (!stored) return defaultMode;
  // Any other scheme is drawn in the light palette.
  return stored === 'system' || stored === 'dark' ? stored : 'light';
}

/** The person's choice between light, dark and what the device says, kept between starts. */
export const themeModeStore = {
  defaultMode,

  async setMode(mode: ThemeMode): Promise<void> {
    try {
      await storage.secure.set(KEY, mode);
    } catch (error) {
      console.error('Error storing the theme', error);
    }
  },

  async loadMode(): Promise<ThemeMode> {
    try {
      return toMode(await storage.secure.get(KEY));
    } catch (error) {
      console.error('Error getting the theme', error);
      return defaultMode;
    }
  },
};
