import type {
  NavigationContainerRef,
  NavigationState,
  ParamListBase,
} from '@react-navigation/native';
import type { OpenScreens } from './dialogQueue';

type State = NavigationState | NonNullable<NavigationState['routes'][number]['state']>;

const holds = (state: State | undefined, key: string): boolean =>
  state?.routes.some((route) => route.key === key || holds(route.state, key)) ?? false;

export const openScreens = (root: NavigationContainerRef<ParamListBase>): OpenScreens => ({
  current: () => root.getCurrentRoute()?.key,
  isOpen: (key) => holds(root.getRootState(), key),
  subscribe: (listener) => root.addListener('state', listener),
});
