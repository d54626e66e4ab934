import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { View } from 'react-native';
import { LoginScreen } from '../../auth/LoginScreen';
import { PasswordRecover } from '../../auth/PasswordRecover';
import { PrivacyScreen } from '../../auth/PrivacyScreen';
import { SessionNotice } from '../../auth/SessionNotice';
import { SignUpScreen } from '../../auth/SignUpScreen';
import { WelcomeScreen } from '../../auth/WelcomeScreen';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes, type RouteParams } from '../../core/routes';
import { legacyStyles } from '../../theme/styles';

const Stack = createNativeStackNavigator<RouteParams>();

/** A wall panel signs in with an account that exists: it neither makes one nor recovers one. */
export function AuthNavigator() {
  const { enabled: isPanel } = usePanelPolicy();
  return (
    <View style={{ flex: 1 }}>
      <SessionNotice />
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
    </View>
  );
}
