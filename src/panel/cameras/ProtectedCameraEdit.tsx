import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { mayUseRoute } from '../../core/panel/policy';
import { routes } from '../../core/routes';
import { panelText } from '../../i18n/panelText';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppScreen } from '../../ui/surface/AppScreen';
import { usePanel } from '../settings/usePanel';
import { PanelCameraEditor } from './PanelCameraEditor';

/** The form of a camera goes when the administrator's access is locked. */
export function ProtectedCameraEdit() {
  const navigation = useNavigation();
  const panel = usePanel();
  const { adminGeneration, adminUnlocked } = panel;
  useEffect(() => {
    if (!adminUnlocked && navigation.canGoBack()) navigation.goBack();
  }, [adminUnlocked, navigation]);
  // A check of the panel takes nothing away that is typed here.
  const isAllowed = mayUseRoute({ ...panel, validating: false }, routes.CAMERA_EDIT);
  if (isAllowed) return <PanelCameraEditor key={adminGeneration} />;
  return (
    <AppScreen>
      <AppRequestState state="permission" message={panelText('denied')} />
    </AppScreen>
  );
}
