import type { VideoPlayer } from 'expo-video';
import { cameraSource } from './cameraSource';
import type { CameraPlaybackController } from './createCameraPlaybackController';

/** What is used of the platform's player. */
type CameraVideo = Pick<
  VideoPlayer,
  | 'status'
  | 'muted'
  | 'volume'
  | 'loop'
  | 'audioMixingMode'
  | 'staysActiveInBackground'
  | 'keepScreenOnWhilePlaying'
  | 'replaceAsync'
  | 'play'
  | 'pause'
> & {
  addListener: (
    event: 'statusChange',
    listener: (change: { status: VideoPlayer['status'] }) => void,
  ) => { remove: () => void };
};

interface Binding {
  uri: string;
  controller: Pick<CameraPlaybackController, 'status' | 'fail'>;
  generation: number;
}

/** Plays a camera's stream silently and reports how it goes. Call what it returns to stop that. */
export function bindCameraPlayback(
  player: CameraVideo,
  { uri, controller, generation }: Binding,
): () => void {
  let isLive = true;

  function report(status: VideoPlayer['status']): void {
    if (!isLive) return;
    if (status === 'error') controller.fail(generation);
    if (status === 'loading') controller.status(generation, { isLoaded: true, isBuffering: true });
    if (status === 'readyToPlay') controller.status(generation, { isLoaded: true });
  }

  async function play(): Promise<void> {
    // A view that goes again at once must not open the stream.
    await Promise.resolve();
    if (!isLive) return;
    try {
      await player.replaceAsync(cameraSource(uri));
      if (!isLive) return;
      report(player.status);
      player.play();
    } catch {
      if (isLive) controller.fail(generation);
    }
  }

  async function stop(): Promise<void> {
    try {
      player.pause();
      // A player that is only paused keeps its connection to the camera.
      await player.replaceAsync(null);
    } catch {
      // The player has gone already.
    }
  }

  const subscription = player.addListener('statusChange', ({ status }) => report(status));
  player.muted = true;
  player.volume = 0;
  player.audioMixingMode = 'mixWithOthers';
  player.staysActiveInBackground = false;
  // Whether the screen stays on, the panel decides.
  player.keepScreenOnWhilePlaying = false;
  // A camera that ends its stream is asked for it again: a last picture that stands still would lie.
  player.loop = true;
  void play();

  return () => {
    isLive = false;
    subscription.remove();
    void stop();
  };
}
