import { createContext, useContext, useMemo, useState, type ReactNode } from 'react';
import { useColorScheme } from 'react-native';
import { getTheme, SCHEMES, type Scheme, type Theme } from './palettes';
import { themeModeStore, type ThemeMode } from './themeModeStore';

export interface ThemeContextValue {
  theme: Readonly<Theme>;
  mode: ThemeMode;
  /** Restyles at once and keeps the choice for the next start. */
  setMode: (mode: ThemeMode) => void;
  isDark: boolean;
  scheme: Scheme;
}

export const ThemeContext = createContext<ThemeContextValue>({
  theme: getTheme(SCHEMES.LIGHT),
  mode: themeModeStore.defaultMode,
  setMode: () => {},
  isDark: false,
  scheme: SCHEMES.LIGHT,
});

interface Props {
  children: ReactNode;
  initialMode?: ThemeMode;
}

export function ThemeProvider({ children, initialMode = themeModeStore.defaultMode }: Props) {
  const [mode, showMode] = useState(initialMode);
  const device = useColorScheme() === 'dark' ? SCHEMES.DARK : SCHEMES.LIGHT;
  const scheme = mode === 'system' ? device : mode;
  // A mode that leaves the scheme as it was keeps the record, so that no style sheet is built again.
  const theme = useMemo(() => getTheme(scheme), [scheme]);
  const value = useMemo(
    () => ({
      theme,
      mode,
      setMode: (next: ThemeMode) => {
        showMode(next);
        void themeModeStore.setMode(next);
      },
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

/**
 * Define `makeStyles` once, at module level. The sheet is built when a component first draws and
 * again when the scheme changes, and the direction helpers called in it answer for that time.
 */
export function useThemedStyles<Styles>(makeStyles: (theme: Readonly<Theme>) => Styles): Styles {
  const { theme } = useActiveTheme();
  return useMemo(() => makeStyles(theme), [makeStyles, theme]);
}
