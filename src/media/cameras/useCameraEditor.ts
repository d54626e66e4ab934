import { useNavigation } from '@react-navigation/native';
import { idText } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { mayUseRoute } from '../../core/panel/policy';
import { routes } from '../../core/routes';

/** Opens the form of a camera, or of a new one, if the panel allows it at the moment of the press. */
export function useCameraEditor(homeID: ResourceId) {
  const navigation = useNavigation();
  return (cameraID: ResourceId | null) => {
    const panel = panelRuntime.getSnapshot();
    if (!mayUseRoute(panel, routes.CAMERA_EDIT) || panel.config?.homeID !== idText(homeID)) return;
    navigation.navigate(routes.CAMERA_EDIT, { cameraID, homeID });
  };
}
