import type { LinkingOptions } from '@react-navigation/native';
import { Platform } from 'react-native';
import { type RouteName, type RouteParams, routes } from '../../core/routes';
// Imported before the navigation listens: open dialogs must hear the browser's back button first.
import '../../platform/backButton';

/** The addresses of the tabs. All other screens have their route's name as address. */
const TABS: Record<string, RouteName> = {
  '': routes.HOME,
  scenes: routes.SCENES,
  products: routes.PRODUCTS,
  cameras: routes.CAMERA,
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
const NAMES: ReadonlySet<string> = new Set(Object.values(routes));
const isRoute = (name: string): name is RouteName => NAMES.has(name);

/** Parameters are plain values: they stand in the address as JSON. */
function writeParams(params: object = {}): string {
  const pairs = Object.entries(params)
    .filter(([, value]) => value === null || !['undefined', 'object'].includes(typeof value))
    .map(([name, value]) => [name, JSON.stringify(value)]);
  return pairs.length ? `?${new URLSearchParams(pairs)}` : '';
}

function readParams(query = ''): Record<string, unknown> {
  return Object.fromEntries(
    [...new URLSearchParams(query)].map(([name, value]) => [name, readValue(value)]),
  );
}

/** People can write anything into an address. */
function readValue(text: string): unknown {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' ? null : value;
  } catch {
    return text;
  }
}

/** Gives the browser an address for each screen, so that its Back button goes back in the app. */
export const linking: LinkingOptions<RouteParams> = {
  enabled: Platform.OS === 'web',
  prefixes: [],
  getPathFromState: (state) => {
    let route = state.routes[state.index ?? 0];
    while (route?.state) route = route.state.routes[route.state.index ?? 0];
    const name = route?.name ?? '';
    return `/${ADDRESSES.get(name) ?? name}${writeParams(route?.params)}`;
  },
  getStateFromPath: (path) => {
    const [place = '', query] = path.split('?');
    const address = place.replaceAll('/', '');
    const tab = TABS[address];
    const signIn = SIGN_IN[address];
    // The first screen lies beneath, so that there is a way back.
    if (signIn) return { routes: [{ name: routes.WELCOME }, { name: signIn }] };
    if (tab) return { routes: [{ name: routes.TABS, state: { routes: [{ name: tab }] } }] };
    if (!isRoute(address)) return undefined;
    return { routes: [{ name: routes.TABS }, { name: address, params: readParams(query) }] };
  },
};
