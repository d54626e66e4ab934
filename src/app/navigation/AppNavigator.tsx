import { type BottomTabBarProps, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { mayUseRoute } from '../../core/panel/policy';
import { routes, type RouteParams } from '../../core/routes';
import { useFirstConnection } from '../../core/socket/useFirstConnection';
import { useUserWebSocketState } from '../../core/socket/useUserWebSocketState';
import { i18n } from '../../i18n/i18n';
import { legacyStyles } from '../../theme/styles';
import { lazyPart } from '../../ui/state/lazyPart';
import { AppIcon } from '../../ui/text/AppIcon';
import { keepRest } from './keepRest';
import { screensOf, TABS } from './screens';
import { TabBar } from './TabBar';
import { useReturnToSetup } from './useReturnToSetup';

const MusicMiniPlayer = lazyPart(
  () => import('../../media/music/MusicMiniPlayer').then((module) => module.MusicMiniPlayer),
  null,
  null,
);

const Tabs = createBottomTabNavigator<RouteParams>();

export function AppNavigator() {
  const { connected } = useUserWebSocketState();
  const isConnecting = useFirstConnection();
  const panel = usePanelPolicy();
  useReturnToSetup();
  const tabs = screensOf(TABS, panel.enabled).filter(({ name }) => mayUseRoute(panel, name));
  return (
    <Tabs.Navigator
      initialRouteName={routes.HOME}
      // Android's back button leads home from every tab, not to the one declared first.
      backBehavior="initialRoute"
      screenOptions={{ ...legacyStyles.stackScreenStyle, headerShown: false }}
      screenLayout={keepRest}
      tabBar={(props) => (
        <>
          {panel.enabled ? (
            <MusicMiniPlayer
              currentRoute={nameOf(props.state)}
              onOpen={() => props.navigation.navigate(routes.MUSIC)}
            />
          ) : null}
          <TabBar {...props} isConnected={connected || isConnecting} />
        </>
      )}
    >
      {tabs.map(({ name, Screen, title, icon }) => (
        <Tabs.Screen
          key={name}
          name={name}
          component={Screen}
          options={{
            title: i18n.t(title),
            // Always built: it finds the home for the other tabs, also when an address opens one of them.
            lazy: name !== routes.HOME,
            tabBarIcon: ({ color, size }) => <AppIcon name={icon} {...{ color, size }} />,
          }}
        />
      ))}
    </Tabs.Navigator>
  );
}

const nameOf = ({ routes: tabs, index }: BottomTabBarProps['state']) => tabs[index]?.name ?? '';
