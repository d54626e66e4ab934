import { DarkTheme, DefaultTheme, type Theme as NavigationTheme } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { TextStyle } from 'react-native';
import { textStart } from '../i18n/direction';
import { font, textSize } from './measures';
import { legacyColors, type Theme } from './palettes';

export function getNavigationTheme(theme: Readonly<Theme>): NavigationTheme {
  const base = theme.isDark ? DarkTheme : DefaultTheme;
  return {
    ...base,
    colors: {
      ...base.colors,
      primary: theme.accent,
      background: theme.background,
      card: theme.surface,
      text: theme.textPrimary,
      border: theme.border,
      notification: theme.accent,
    },
  };
}

const headerText = {
  headerTitleStyle: { fontFamily: font.regular, fontSize: textSize.body },
  headerTitleAlign: 'center',
  headerBackTitleStyle: { fontFamily: font.regular, fontSize: textSize.small },
} satisfies NativeStackNavigationOptions;

export function getStackScreenStyle(theme: Readonly<Theme>): NativeStackNavigationOptions {
  return {
    ...headerText,
    headerTintColor: theme.textPrimary,
    headerStyle: { backgroundColor: theme.surface },
    contentStyle: { flex: 1, backgroundColor: theme.background },
  };
}

/** The base of every text. The alignment is that of the language at the time of the call. */
export function getTextStyle(theme: Readonly<Theme>) {
  return {
    color: theme.textPrimary,
    fontSize: textSize.body,
    fontFamily: font.regular,
    textAlign: textStart(),
  } satisfies TextStyle;
}

/** Base options of navigators that stand outside the theme. */
export const legacyStyles = {
  stackScreenStyle: {
    ...headerText,
    headerTintColor: legacyColors.dark,
    headerStyle: { backgroundColor: legacyColors.light },
    contentStyle: { flex: 1 },
  } satisfies NativeStackNavigationOptions,
};
