import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { ResourceId } from '../../core/model/types';
import type { RouteParams } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { CameraForm } from './CameraForm';
import { type LegacyCamera, legacyCameraStore } from './legacyCameraStore';

/** A camera that is kept on this phone and belongs to no home. */
export function LegacyCameraEdit() {
  const { cameraID } = useRoute<RouteProp<RouteParams, 'CameraEdit'>>().params;
  const { camera, reload } = useLegacyCamera(cameraID);
  if (camera === undefined || (cameraID !== null && camera === null)) {
    return (
      <AppScreen loading={camera === undefined}>
        <AppHeader back title={i18n.t('camera.cameraEdit')} />
        {camera === null ? <AppRequestState state="error" message="" onRetry={reload} /> : null}
      </AppScreen>
    );
  }
  return (
    <CameraForm
      camera={camera}
      isAddress={(url) => url !== ''}
      addressHint={i18n.t('error.required')}
      failure={i18n.t('camera.storageError')}
      save={(values) =>
        camera ? legacyCameraStore.store(camera.id, values) : legacyCameraStore.add(values)
      }
      remove={async () => camera && legacyCameraStore.remove(camera.id)}
    />
  );
}

/** Undefined while it is read. */
function useLegacyCamera(id: ResourceId | null) {
  const [camera, setCamera] = useState<LegacyCamera | null | undefined>(
    id === null ? null : undefined,
  );
  const [reading, setReading] = useState(0);
  useEffect(() => {
    if (id !== null) void legacyCameraStore.get(id).then(setCamera);
  }, [id, reading]);
  return { camera, reload: () => setReading(reading + 1) };
}
