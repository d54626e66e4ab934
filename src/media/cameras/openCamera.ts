import { panelRuntime } from '../../core/panel/panelRuntime';
import { playsAddress } from '../../platform/video';
import type { CameraPlaybackController } from './createCameraPlaybackController';

interface Opening {
  controller: CameraPlaybackController;
  /** Clears the failure of an earlier start. */
  force: boolean;
  readAddress: (owner: ReturnType<typeof panelRuntime.capture>) => Promise<string>;
  /** Null when nothing may be shown any more. */
  onAddress: (address: string | null) => void;
}

/** Starts a camera and looks its address up. Call what it returns to stop both. */
export function openCamera({ controller, force, readAddress, onAddress }: Opening): () => void {
  const generation = controller.start(force);
  if (generation === null) return () => undefined;
  let isLive = true;
  const owner = panelRuntime.capture();
  const isWanted = () => isLive && panelRuntime.owns(owner);

  readAddress(owner).then(
    (address) => {
      const { failed, generation: current } = controller.getSnapshot();
      if (!isWanted() || failed || current !== generation) return;
      if (playsAddress(address)) onAddress(address);
      else controller.fail(generation, 'unsupported');
    },
    () => {
      if (isWanted()) controller.fail(generation, 'storage-error');
    },
  );
  return () => {
    isLive = false;
    controller.suspend();
    onAddress(null);
  };
}
