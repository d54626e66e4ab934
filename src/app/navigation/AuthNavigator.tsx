import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { LoginScreen } from '../../auth/LoginScreen';
import { PasswordRecover } from '../../auth/PasswordRecover';
import { PrivacyScreen } from '../../auth/PrivacyScreen';
import { SessionNotice } from '../../auth/SessionNotice';
import { SignUpScreen } from '../../auth/SignUpScreen';
import { WelcomeScreen } from '../../auth/WelcomeScreen';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes, type RouteParams } from '../../core/routes';
import { sessionStore } from '../../core/session/sessionStore';
import { useStore } from '../../core/shapes/useStore';
import { legacyStyles } from '../../theme/styles';

const Stack = createNativeStackNavigator<RouteParams>();

/** A wall panel signs in with an account that exists: it neither makes one nor recovers one. */
export function AuthNavigator() {
  const { enabled: isPanel } = usePanelPolicy();
  return (
    <View style={{ flex: 1 }}>
      <SessionNotice />
      <BelowNotice>
        <Stack.Navigator
          initialRouteName={routes.WELCOME}
          screenOptions={{ ...legacyStyles.stackScreenStyle, headerShown: false }}
        >
          <Stack.Screen name={routes.WELCOME} component={WelcomeScreen} />
          <Stack.Screen name={routes.LOGIN} component={LoginScreen} />
          {!isPanel && <Stack.Screen name={routes.SIGNUP} component={SignUpScreen} />}
          {!isPanel && <Stack.Screen name={routes.PASSWORD_RECOVER} component={PasswordRecover} />}
          <Stack.Screen name={routes.PRIVACY} component={PrivacyScreen} />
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
