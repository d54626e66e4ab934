import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect } from 'react';
import { SHOW_MOCK_DEVICE_CARDS } from '../../core/flags';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { mayUseRoute } from '../../core/panel/policy';
import { type RouteName, routes, type RouteParams } from '../../core/routes';
import { SelectedFamilyProvider } from '../../core/selection/SelectedFamilyProvider';
import { createShared } from '../../core/shapes/shared';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { demoSources } from '../../devices/demo/demoHome';
import { FirmwarePolicyProvider } from '../../devices/firmware/FirmwarePolicyProvider';
import { legacyStyles } from '../../theme/styles';
import { lazyPart } from '../../ui/state/lazyPart';
import { TabChromeProvider } from '../../ui/tabChrome/TabChromeProvider';
import { AppNavigator } from './AppNavigator';
import { keepRest } from './keepRest';
import { SCREENS, screensOf } from './screens';

const MusicHost = lazyPart(
  () => import('../../media/music/MusicHost').then((module) => module.MusicHost),
  null,
  null,
);

const holdLine = createShared(() => () => UserWebsocket.getInstance().disconnect());

/** Each screen connects, also one that begins after another session ended beside it. */
function connect() {
  const release = holdLine();
  UserWebsocket.getInstance().connect();
  return release;
}

const Stack = createNativeStackNavigator<RouteParams>();

/** Everything that needs a session. It is built anew for each one. */
export function RootNavigator() {
  const { enabled, policyGeneration } = usePanelPolicy();
  return (
    <SelectedFamilyProvider
      key={enabled ? policyGeneration : 'mobile'}
      sources={SHOW_MOCK_DEVICE_CARDS && !enabled ? demoSources : undefined}
    >
      <FirmwarePolicyProvider>
        <TabChromeProvider>
          <RootNavigatorContent />
          {enabled ? <MusicHost /> : null}
        </TabChromeProvider>
      </FirmwarePolicyProvider>
    </SelectedFamilyProvider>
  );
}

function RootNavigatorContent() {
  const panel = usePanelPolicy();
  // The form of a camera judges by itself: a check of the panel must not take away what is typed there.
  const mayOpen = (name: RouteName) => name === routes.CAMERA_EDIT || mayUseRoute(panel, name);
  const screens = screensOf(SCREENS, panel.enabled).filter(({ name }) => mayOpen(name));
  useEffect(connect, []);
  return (
    <Stack.Navigator
      initialRouteName={routes.TABS}
      screenOptions={{ ...legacyStyles.stackScreenStyle, headerShown: false }}
      screenLayout={keepRest}
    >
      <Stack.Screen name={routes.TABS} component={AppNavigator} />
      {screens.map(({ name, Screen }) => (
        <Stack.Screen key={name} name={name} component={Screen} />
      ))}
    </Stack.Navigator>
  );
}
