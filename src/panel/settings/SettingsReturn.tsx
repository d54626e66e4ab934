import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { routes } from '../../core/routes';
import { useStore } from '../../core/shapes/useStore';
import { settingsPlace, shownPlace } from './settingsPlace';
import { usePanel } from './usePanel';

/**
 * Stands beside the signed-in part, which may begin at the home when new access rules are saved: it
 * leads the administrator back to the settings, where they read that it is done.
 */
export function SettingsReturn() {
  const navigation = useNavigation();
  // Nothing is told to an administrator who has been locked out since.
  const isSaved = shownPlace(useStore(settingsPlace), usePanel()).notice === 'accessSaved';
  useEffect(() => {
    if (isSaved) navigation.navigate(routes.TABS, { screen: routes.ACCOUNT });
  }, [isSaved, navigation]);
  return null;
}
