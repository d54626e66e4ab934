import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { routes, type RouteParams } from '../../core/routes';
import { useFirstConnection } from '../../core/socket/useFirstConnection';
import { useUserWebSocketState } from '../../core/socket/useUserWebSocketState';
import { HomeScreen } from '../../home/HomeScreen';
import { i18n } from '../../i18n/i18n';
import { legacyStyles } from '../../theme/styles';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { TabBar } from './TabBar';

const Tabs = createBottomTabNavigator<RouteParams>();

type IconLook = { color: string; size: number };
const tabIcon = (name: IconName) => (look: IconLook) => <AppIcon name={name} {...look} />;
const HomeIcon = tabIcon('home');

/** The bar draws the tabs in reverse order: the last one declared stands at the reading start. */
export function AppNavigator() {
  const { connected } = useUserWebSocketState();
  const isConnecting = useFirstConnection();
  return (
    <Tabs.Navigator
      initialRouteName={routes.HOME}
      // Android's back button leads home from every tab, not to the one declared first.
      backBehavior="initialRoute"
      screenOptions={{ ...legacyStyles.stackScreenStyle, headerShown: false }}
      tabBar={(props) => <TabBar {...props} isConnected={connected || isConnecting} />}
    >
      <Tabs.Screen
        name={routes.HOME}
        component={HomeScreen}
        options={{ title: i18n.t('app.home'), tabBarIcon: HomeIcon }}
      />
    </Tabs.Navigator>
  );
}
