import { createStore } from '../../core/shapes/store';

/** Why a camera shows nothing. It stays so until somebody tries again. */
export type CameraFailure =
  | 'error'
  /** Its address cannot be read on this tablet. */
  | 'storage-error'
  /** What plays here cannot play such a stream. */
  | 'unsupported';

export interface CameraPlaybackState {
  readonly status: CameraFailure | 'paused' | 'loading' | 'buffering' | 'playing';
  readonly failed: boolean;
  /** Each start and each stop has a number. News of an earlier one is ignored. */
  readonly generation: number;
}

interface PlayerReport {
  isLoaded?: boolean;
  isBuffering?: boolean;
  error?: unknown;
}

/** Within which a stream must play, from its start on. */
const WATCHDOG_MS = 15_000;

export function createCameraPlaybackController() {
  const store = createStore<CameraPlaybackState>({
    status: 'paused',
    failed: false,
    generation: 0,
  });
  let watchdog: ReturnType<typeof setTimeout> | undefined;

  const change = (fields: Partial<CameraPlaybackState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const isCurrent = (generation: number) => generation === store.getSnapshot().generation;

  function fail(generation: number, failure: CameraFailure = 'error'): void {
    if (!isCurrent(generation)) return;
    clearTimeout(watchdog);
    change({ status: failure, failed: true });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    fail,

    /** Answers the new generation; null while a failure stands that `force` does not clear. */
    start(force = false): number | null {
      const { failed, generation } = store.getSnapshot();
      if (failed && !force) return null;
      clearTimeout(watchdog);
      const started = generation + 1;
      change({ status: 'loading', failed: false, generation: started });
      watchdog = setTimeout(() => fail(started), WATCHDOG_MS);
      return started;
    },

    status(generation: number, { isLoaded, isBuffering, error }: PlayerReport): void {
      if (!isCurrent(generation) || store.getSnapshot().failed) return;
      if (error) return fail(generation);
      if (!isLoaded) return;
      // Once it has played, a pause in the stream is no failure.
      if (!isBuffering) clearTimeout(watchdog);
      change({ status: isBuffering ? 'buffering' : 'playing' });
    },

    suspend(): void {
      clearTimeout(watchdog);
      const { failed, generation } = store.getSnapshot();
      change({ generation: generation + 1, ...(!failed && { status: 'paused' }) });
    },
  };
}

export type CameraPlaybackController = ReturnType<typeof createCameraPlaybackController>;
