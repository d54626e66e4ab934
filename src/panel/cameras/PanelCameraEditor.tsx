import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { featureAllowed } from '../../core/panel/policy';
import type { PanelOwner } from '../../core/panel/types';
import type { RouteParams } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { panelText } from '../../i18n/panelText';
import { CameraForm, NEW_CAMERA } from '../../media/cameras/CameraForm';
import { panelCameraRepository } from '../../media/cameras/panelCameraRepository';
import { validCameraURL } from '../../media/cameras/validCameraURL';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { KeptCameraDraft } from './KeptCameraDraft';
import { usePanel } from '../settings/usePanel';

/** Lets the unlocked administrator add, change and delete the cameras of the home on the panel. */
export function PanelCameraEditor() {
  const { cameraID, homeID } = useRoute<RouteProp<RouteParams, 'CameraEdit'>>().params;
  const { adminUnlocked, config, status } = usePanel();
  // The administrator who opened the form: whoever unlocks the panel later opens it anew.
  const [owner] = useState(panelRuntime.captureAdmin);
  const isAllowed =
    status === 'ready' &&
    adminUnlocked &&
    featureAllowed(config, 'cameras') &&
    sameID(config?.homeID, homeID) &&
    panelRuntime.owns(owner, true);
  if (homeID === undefined || !isAllowed) {
    return (
      <AppScreen>
        <AppRequestState state="permission" message={panelText('denied')} />
      </AppScreen>
    );
  }
  return <Editor {...{ cameraID, homeID, owner }} />;
}

interface EditorProps {
  /** Null adds one. */
  cameraID: ResourceId | null;
  homeID: ResourceId;
  owner: PanelOwner;
}

function Editor({ cameraID, homeID, owner }: EditorProps) {
  const panel = usePanel();
  const { camera, failed, reload } = useStoredCamera({ cameraID, homeID, owner });
  if (cameraID !== null && !camera) {
    return (
      <AppScreen>
        <AppHeader back title={i18n.t('camera.cameraEdit')} />
        <AppRequestState
          state={failed ? 'error' : 'loading'}
          message={failed ? panelText('storageError') : undefined}
          onRetry={failed ? reload : undefined}
        />
      </AppScreen>
    );
  }
  return (
    <CameraForm
      camera={camera}
      isAddress={(url) => validCameraURL(url)}
      addressHint={panelText('cameraInvalid')}
      failure={panelText('storageError')}
      save={(values) =>
        panel.protectedSubmit(() =>
          panelCameraRepository.save(homeID, { id: cameraID ?? undefined, ...values }, owner),
        )
      }
      remove={() =>
        panel.protectedSubmit(async () => {
          if (cameraID !== null) await panelCameraRepository.remove(homeID, cameraID, owner);
        })
      }
    >
      <KeptCameraDraft {...{ cameraID, homeID, owner }} stored={camera ?? NEW_CAMERA} />
    </CameraForm>
  );
}

const LOST: ReadonlySet<string> = new Set(['CAMERA_STORAGE', 'SECURE_STORE_UNREADABLE']);

/** Android can lose an address, or the key to it. Here it is entered anew, or the camera deleted. */
function emptyWhenLost(error: unknown): string {
  if (error instanceof Error && LOST.has(error.message)) return '';
  throw error;
}

/** Name and address of a camera; null until both have been read. */
function useStoredCamera({ cameraID, homeID, owner }: EditorProps) {
  const [camera, setCamera] = useState<{ name: string; url: string } | null>(null);
  const [failed, setFailed] = useState(false);
  const [reading, setReading] = useState(0);
  useEffect(() => {
    if (cameraID === null) return;
    let isLive = true;
    Promise.all([
      panelCameraRepository.list(homeID, owner),
      panelCameraRepository.url(homeID, cameraID, owner, true).catch(emptyWhenLost),
    ]).then(
      ([cameras, url]) => {
        const found = cameras.find(({ id }) => sameID(id, cameraID));
        if (!isLive) return;
        if (found) setCamera({ name: found.name, url });
        else setFailed(true);
      },
      () => {
        if (isLive) setFailed(true);
      },
    );
    return () => {
      isLive = false;
    };
  }, [cameraID, homeID, owner, reading]);
  return {
    camera,
    failed,
    reload: () => {
      setFailed(false);
      setReading(reading + 1);
    },
  };
}
