import { useNavigation } from '@react-navigation/native';
import type { RouteName } from './routes';

interface Navigator {
  getState(): { routeNames: readonly string[] } | undefined;
  getParent(): Navigator | undefined;
}

/**
 * Tells which screens can be reached from here: those that a navigator around this one has
 * registered. An entry whose screen is missing is left out, so that nothing leads nowhere.
 */
export function useCanOpen(): (route: RouteName) => boolean {
  const navigation: Navigator = useNavigation();
  return (route) => isRegistered(navigation, route);
}

function isRegistered(navigator: Navigator | undefined, route: RouteName): boolean {
  if (!navigator) return false;
  const isHere = navigator.getState()?.routeNames.includes(route) ?? false;
  return isHere || isRegistered(navigator.getParent(), route);
}
