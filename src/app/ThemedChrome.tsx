import { NavigationContainer } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StatusBar, View } from 'react-native';
import { getNavigationTheme } from '../theme/styles';
import { useActiveTheme } from '../theme/ThemeProvider';
import { linking } from './navigation/linking';

/** The frame of every screen, with the one navigation container. */
export function ThemedChrome({ children }: { children: ReactNode }) {
  const { theme, isDark } = useActiveTheme();
  return (
    <View style={{ flex: 1, backgroundColor: theme.background }}>
      <StatusBar barStyle={isDark ? 'light-content' : 'dark-content'} />
      <NavigationContainer theme={getNavigationTheme(theme)} linking={linking}>
        {children}
      </NavigationContainer>
    </View>
  );
}
