import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { SessionNotice } from '../../auth/SessionNotice';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes, type RouteParams } from '../../core/routes';
import { sessionStore } from '../../core/session/sessionStore';
import { useStore } from '../../core/shapes/useStore';
import { legacyStyles } from '../../theme/styles';
import { keepRest } from './keepRest';
import { SIGN_IN_SCREENS, screensOf } from './screens';

const Stack = createNativeStackNavigator<RouteParams>();

export function AuthNavigator() {
  const { enabled: isPanel } = usePanelPolicy();
  return (
    <View style={{ flex: 1 }}>
      <SessionNotice />
      <BelowNotice>
        <Stack.Navigator
          initialRouteName={routes.WELCOME}
          screenOptions={{ ...legacyStyles.stackScreenStyle, headerShown: false }}
          screenLayout={keepRest}
        >
          {screensOf(SIGN_IN_SCREENS, isPanel).map(({ name, Screen }) => (
            <Stack.Screen key={name} name={name} component={Screen} />
          ))}
        </Stack.Navigator>
      </BelowNotice>
    </View>
  );
}

/** A notice already stands below the status bar: what follows it keeps no second distance. */
function BelowNotice({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const hasNotice = useStore(sessionStore, ({ notice }) => notice !== null);
  return (
    <SafeAreaInsetsContext value={hasNotice ? { ...insets, top: 0 } : insets}>
      {children}
    </SafeAreaInsetsContext>
  );
}
