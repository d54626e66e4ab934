import type { LinkingOptions } from '@react-navigation/native';
import { Platform } from 'react-native';
import { type RouteName, type RouteParams, routes } from '../../core/routes';

/** Screens that a reloaded page can open by its address alone; the others need a record. */
const TABS: Record<string, RouteName> = {
  '': routes.HOME,
  scenes: routes.SCENES,
  products: routes.PRODUCTS,
  account: routes.ACCOUNT,
};
const SIGN_IN: Record<string, RouteName> = {
  login: routes.LOGIN,
  'sign-up': routes.SIGNUP,
  'recover-password': routes.PASSWORD_RECOVER,
  privacy: routes.PRIVACY,
};
const ADDRESSES = new Map<string, string>(
  Object.entries({ ...TABS, ...SIGN_IN }).map(([address, name]) => [name, address]),
);

/** Gives the browser an address for each screen, so that its Back button goes back in the app. */
export const linking: LinkingOptions<RouteParams> = {
  enabled: Platform.OS === 'web',
  prefixes: [],
  getPathFromState: (state) => {
    let route = state.routes[state.index ?? 0];
    while (route?.state) route = route.state.routes[route.state.index ?? 0];
    const name = route?.name ?? '';
    return `/${ADDRESSES.get(name) ?? name}`;
  },
  getStateFromPath: (path) => {
    const address = path.split('?')[0]!.replaceAll('/', '');
    const tab = TABS[address];
    const signIn = SIGN_IN[address];
    // The first screen lies beneath, so that there is a way back.
    if (signIn) return { routes: [{ name: routes.WELCOME }, { name: signIn }] };
    return tab && { routes: [{ name: routes.TABS, state: { routes: [{ name: tab }] } }] };
  },
};
