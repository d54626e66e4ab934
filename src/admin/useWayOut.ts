import { CommonActions, StackActions, useNavigation } from '@react-navigation/native';
import { routes } from '../core/routes';

/** How a screen that changed or removed something leaves. Nothing happens once the person has left it. */
export function useWayOut() {
  const navigation = useNavigation();
  return {
    /** Back to the tabs as they were left. */
    toTabs(): void {
      if (navigation.isFocused()) navigation.dispatch(StackActions.popToTop());
    },
    /** The tabs begin anew: the list of homes has changed. False when the person had left before. */
    toNewTabs(): boolean {
      const isThere = navigation.isFocused();
      const tabs = { index: 0, routes: [{ name: routes.TABS }] };
      if (isThere) navigation.dispatch(CommonActions.reset(tabs));
      return isThere;
    },
  };
}
