import { NavigationContainer } from '@react-navigation/native';
import { NavigationBar } from 'expo-navigation-bar';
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
      {/* Android's own buttons: left alone, they would stay on a white strip under a dark screen. */}
      <NavigationBar style={isDark ? 'light' : 'dark'} />
      <NavigationContainer
        theme={getNavigationTheme(theme)}
        linking={linking}
        // The screens' names are for the code: each page names the browser's tab by its heading.
        documentTitle={{ enabled: false }}
      >
        {children}
      </NavigationContainer>
    </View>
  );
}
