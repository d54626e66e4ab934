import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { useColorScheme } from 'react-native';
import { runtimeConfig } from '../core/config/runtimeConfig';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { getTheme, SCHEMES, type Scheme, type Theme } from './palettes';
import { themeModeStore, type ThemeMode } from './themeModeStore';

export interface ThemeContextValue {
  theme: Readonly<Theme>;
  mode: ThemeMode;
  setMode: (mode: ThemeMode) => void;
  isDark: boolean;
  scheme: Scheme;
}

export const ThemeContext = createContext<ThemeContextValue>({
  theme: getTheme(SCHEMES.LIGHT),
  mode: themeModeStore.getSnapshot(),
  setMode: () => {},
  isDark: false,
  scheme: SCHEMES.LIGHT,
});

export function ThemeProvider({ children }: { children: ReactNode }) {
  const mode = useStore(themeModeStore);
  // The brand may become known, or change its colours, while something is on the screen.
  const primary = useStore(runtimeConfig, (company) => company.primary_color);
  const secondary = useStore(runtimeConfig, (company) => company.secondary_color);
  const device = useColorScheme() === 'dark' ? SCHEMES.DARK : SCHEMES.LIGHT;
  const scheme = mode === 'system' ? device : mode;
  // A mode that leaves the scheme as it was keeps the record, so that no style sheet is built again.
  const theme = useMemo(
    () => getTheme(scheme, { primary_color: primary, secondary_color: secondary }),
    [scheme, primary, secondary],
  );
  const value = useMemo(
    () => ({
      theme,
      mode,
      setMode: (next: ThemeMode) => void themeModeStore.setMode(next),
      isDark: theme.isDark,
      scheme,
    }),
    [theme, mode, scheme],
  );
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

export function useActiveTheme(): ThemeContextValue {
  return useContext(ThemeContext);
}

type MakeStyles<Styles> = (theme: Readonly<Theme>) => Styles;

/** What each function made for one theme and language. */
interface Sheets {
  theme: Readonly<Theme>;
  locale: string;
  made: WeakMap<MakeStyles<unknown>, unknown>;
}

let sheets: Sheets | null = null;

function sheetsFor(theme: Readonly<Theme>): Sheets['made'] {
  const { locale } = i18n;
  if (sheets?.theme !== theme || sheets.locale !== locale) {
    sheets = { theme, locale, made: new WeakMap() };
  }
  return sheets.made;
}

/** Tells the compiler the type of a sheet: the one that is held for a function was made by it. */
function isMade<Styles>(sheet: unknown, _by: MakeStyles<Styles>): sheet is Styles {
  return sheet !== undefined;
}

/**
 * Define `makeStyles` once, at module level. The sheet is built once for each scheme and language, and
 * the direction helpers called in it answer for that time.
 */
export function useThemedStyles<Styles>(makeStyles: MakeStyles<Styles>): Styles {
  const { theme } = useActiveTheme();
  // Shared by all that use it: a list that scrolls makes the same card many times a second.
  const made = sheetsFor(theme);
  const held = made.get(makeStyles);
  if (isMade(held, makeStyles)) return held;
  const styles = makeStyles(theme);
  made.set(makeStyles, styles);
  return styles;
}
