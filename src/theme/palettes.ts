import { runtimeConfig } from '../core/config/runtimeConfig';
import { adjustColorForDark, normalizeColor, readableOn } from './color';

export interface Theme {
  isDark: boolean;
  background: string;
  surface: string;
  /** Sheets and raised panels. */
  surfaceElevated: string;
  glass: string;
  glassStrong: string;
  glassBorder: string;
  textPrimary: string;
  textSecondary: string;
  textInverse: string;
  border: string;
  /** Separators, pressed rows, image placeholders. */
  divider: string;
  /** Behind centred dialogs. */
  overlay: string;
  /** Behind bottom sheets. */
  glassScrim: string;
  accent: string;
  accentSecondary: string;
  onAccent: string;
  danger: string;
  warning: string;
  success: string;
  /** What cannot be reached at the moment. */
  offline: string;
  /** Danger and warning in words: these colours can be read on every surface, a tinted one too. */
  dangerText: string;
  warningText: string;
  successText: string;
  sleepBackground: string;
  sleepForeground: string;
  sleepMuted: string;
  sleepForegroundDimmed: string;
  sleepMutedDimmed: string;
}

/** The colours that mean something: good, alarming, chosen, or nothing in particular. */
export type Tone = Extract<
  keyof Theme,
  'accent' | 'accentSecondary' | 'success' | 'warning' | 'danger' | 'offline' | 'textSecondary'
>;

export const lightTheme: Readonly<Theme> = {
  isDark: false,
  background: '#f7f7f7',
  surface: '#ffffff',
  surfaceElevated: '#ffffff',
  glass: 'rgba(255,255,255,0.18)',
  glassStrong: 'rgba(247,247,247,0.58)',
  glassBorder: 'rgba(255,255,255,0.60)',
  textPrimary: '#0c0c0c',
  textSecondary: '#6e6969',
  textInverse: '#ffffff',
  border: '#e6e6e6',
  divider: '#ececec',
  overlay: 'rgba(0,0,0,0.40)',
  glassScrim: 'rgba(0,0,0,0.12)',
  accent: '#0048BA',
  accentSecondary: '#097969',
  onAccent: '#ffffff',
  danger: '#ff4444',
  warning: '#FF9900',
  success: '#00CC00',
  offline: '#6e6969',
  dangerText: '#D30000',
  warningText: '#995C00',
  successText: '#007A00',
  sleepBackground: '#000000',
  sleepForeground: '#bac6d4',
  sleepMuted: '#8d9aab',
  sleepForegroundDimmed: '#95a2b3',
  sleepMutedDimmed: '#718096',
};

export const darkTheme: Readonly<Theme> = {
  isDark: true,
  background: '#0b0f14',
  surface: '#161b22',
  surfaceElevated: '#1c232c',
  glass: 'rgba(22,27,34,0.16)',
  glassStrong: 'rgba(22,27,34,0.55)',
  glassBorder: 'rgba(255,255,255,0.16)',
  textPrimary: '#f2f4f7',
  textSecondary: '#98a2b3',
  textInverse: '#0b0f14',
  border: '#2a313a',
  divider: '#232a32',
  overlay: 'rgba(0,0,0,0.60)',
  glassScrim: 'rgba(0,0,0,0.28)',
  accent: '#0048BA',
  accentSecondary: '#097969',
  onAccent: '#ffffff',
  danger: '#ff6b6b',
  warning: '#ffb020',
  success: '#32d74b',
  offline: '#98a2b3',
  dangerText: '#ff7575',
  warningText: '#ffb020',
  successText: '#32d74b',
  sleepBackground: '#000000',
  sleepForeground: '#a4b1c2',
  sleepMuted: '#8d9aab',
  sleepForegroundDimmed: '#8795a7',
  sleepMutedDimmed: '#718096',
};

export const SCHEMES = Object.freeze({ LIGHT: 'light', DARK: 'dark' } as const);

export type Scheme = (typeof SCHEMES)[keyof typeof SCHEMES];

interface BrandColors {
  primary_color?: string | null;
  secondary_color?: string | null;
}

/** The palette of the scheme in the colours of the brand, which are known once the app has started. */
export function getTheme(
  scheme: string,
  brand: BrandColors = runtimeConfig.getSnapshot(),
): Readonly<Theme> {
  const palette = scheme === SCHEMES.DARK ? darkTheme : lightTheme;
  const forScheme = (color: string) =>
    palette.isDark ? adjustColorForDark(color, { background: palette.background }) : color;
  const pick = (own: string | null | undefined, fallback: string) =>
    forScheme(normalizeColor(own ?? '') || fallback);
  const accent = pick(brand.primary_color, palette.accent);
  return {
    ...palette,
    accent,
    // White cannot be read on a bright brand colour, and the dark scheme makes most of them bright.
    onAccent: readableOn(accent, palette.onAccent, darkTheme.textInverse),
    accentSecondary: pick(brand.secondary_color, palette.accentSecondary),
  };
}

/** For the few places that look the same in every theme. */
export const legacyColors = Object.freeze({
  black: '#000',
  white: '#fff',
  medium: '#6e6969',
  light: '#f7f7f7',
  border: '#e6e6e6',
  dark: '#0c0c0c',
  danger: '#ff4444',
  warning: '#FF9900',
  success: '#00CC00',
  blue: '#0048BA',
  green: '#097969',
  red: '#EE4B2B',
  orange: '#FFA500',
});
