import { type AudioPlayer, openAudioPlayer, type PlayerStatus } from '../../platform/audioPlayer';

const STATUS_INTERVAL_MS = 250;
const LOAD_TIMEOUT_MS = 15_000;

export type MediaErrorCode =
  | 'MEDIA_CANCELLED'
  | 'MEDIA_LOAD_FAILED'
  | 'MEDIA_LOAD_TIMEOUT'
  | 'MEDIA_DISPOSED'
  | 'MEDIA_COMMAND_FAILED';

export class MediaError extends Error {
  readonly code: MediaErrorCode;

  constructor(code: MediaErrorCode) {
    super(code);
    this.code = code;
  }
}

/** Once the sound was unloaded, only `isLoaded` is left. */
export interface AudioPlaybackStatus {
  isLoaded: boolean;
  isPlaying?: boolean;
  isBuffering?: boolean;
  positionMillis?: number;
  durationMillis?: number;
  didJustFinish?: boolean;
  error?: 'MEDIA_PLAYBACK_FAILED';
}

type StatusListener = (status: AudioPlaybackStatus) => void;

export interface AudioSound {
  /** There is one listener at most. */
  setOnPlaybackStatusUpdate(listener: StatusListener | null | undefined): void;
  playAsync(): Promise<AudioPlaybackStatus>;
  pauseAsync(): Promise<AudioPlaybackStatus>;
  setPositionAsync(millis: number): Promise<AudioPlaybackStatus>;
  /** 0 to 1. */
  setVolumeAsync(volume: number): Promise<AudioPlaybackStatus>;
  unloadAsync(): Promise<AudioPlaybackStatus>;
}

export interface AudioPlaybackOptions {
  /** 0 to 1; 1 when missing. */
  volume?: number;
  /** Where to start. */
  positionMillis?: number;
}

export interface AudioPlaybackControl {
  /** Ends the load, and unloads the sound also later. */
  signal?: AbortSignal;
  loadTimeout?: number;
}

/** Loads a sound and resolves when it can play. Rejects with a `MediaError`. */
export async function createAudioPlayback(
  source: { uri: string },
  { volume = 1, positionMillis = 0 }: AudioPlaybackOptions = {},
  { signal, loadTimeout = LOAD_TIMEOUT_MS }: AudioPlaybackControl = {},
): Promise<{ sound: AudioSound; status: AudioPlaybackStatus }> {
  if (signal?.aborted) throw new MediaError('MEDIA_CANCELLED');
  const player = openPlayer(source.uri);
  let endLoad: (failure: MediaErrorCode | null) => void = () => undefined;
  const loadEnd = new Promise<MediaErrorCode | null>((resolve) => (endLoad = resolve));
  const timer = setTimeout(() => endLoad('MEDIA_LOAD_TIMEOUT'), loadTimeout);
  const { sound, readStatus, isUnloaded } = createSound(player, {
    onStatus(status) {
      if (status.error) endLoad('MEDIA_LOAD_FAILED');
      else if (status.isLoaded && !status.isBuffering) endLoad(null);
    },
    onUnload() {
      endLoad('MEDIA_CANCELLED');
      signal?.removeEventListener('abort', unload);
    },
  });
  const unload = () => void sound.unloadAsync();
  // It stays bound after the load: whoever cancels later silences the sound.
  signal?.addEventListener('abort', unload);
  try {
    player.pause();
    player.setVolume(Math.min(1, Math.max(0, volume)));
    readStatus();
    const failure = await loadEnd;
    if (failure) throw new MediaError(failure);
    if (isUnloaded()) throw new MediaError('MEDIA_CANCELLED');
    if (positionMillis > 0) await sound.setPositionAsync(positionMillis);
    return { sound, status: readStatus() };
  } catch (error) {
    unload();
    throw error instanceof MediaError ? error : new MediaError('MEDIA_LOAD_FAILED');
  } finally {
    clearTimeout(timer);
  }
}

function openPlayer(uri: string): AudioPlayer {
  try {
    return openAudioPlayer(uri, STATUS_INTERVAL_MS);
  } catch {
    throw new MediaError('MEDIA_LOAD_FAILED');
  }
}

/** `onStatus` is told whatever the player says, until the sound is unloaded. */
function createSound(
  player: AudioPlayer,
  { onStatus, onUnload }: { onStatus: StatusListener; onUnload: () => void },
) {
  const normalize = createNormalizer();
  let isUnloaded = false;
  let listener: StatusListener | null = null;

  function readStatus(): AudioPlaybackStatus {
    if (isUnloaded) return { isLoaded: false };
    const status = normalize(player.getStatus());
    onStatus(status);
    return status;
  }

  const stopListening = player.onStatus((news) => {
    if (isUnloaded) return;
    const status = normalize(news);
    onStatus(status);
    listener?.(status);
  });

  function requireLoaded() {
    if (isUnloaded) throw new MediaError('MEDIA_DISPOSED');
  }

  async function command(run: () => void | Promise<void>): Promise<AudioPlaybackStatus> {
    requireLoaded();
    try {
      await run();
      return readStatus();
    } catch {
      throw new MediaError('MEDIA_COMMAND_FAILED');
    }
  }

  const sound: AudioSound = {
    setOnPlaybackStatusUpdate(next) {
      listener = typeof next === 'function' ? next : null;
    },
    playAsync: () => command(player.play),
    async pauseAsync() {
      if (isUnloaded) return { isLoaded: false };
      return { ...(await command(player.pause)), isPlaying: false, didJustFinish: false };
    },
    async setPositionAsync(millis) {
      const position = Math.max(0, millis);
      const status = await command(() => player.seekTo(position / 1000));
      requireLoaded();
      return { ...status, positionMillis: position, didJustFinish: false };
    },
    setVolumeAsync: (volume) => command(() => player.setVolume(volume)),
    async unloadAsync() {
      if (!isUnloaded) {
        isUnloaded = true;
        listener = null;
        onUnload();
        stopListening();
        ignoreFailure(player.pause);
        ignoreFailure(player.release);
      }
      return { isLoaded: false };
    },
  };

  return { sound, readStatus, isUnloaded: () => isUnloaded };
}

/** The system may have taken the player away already. */
function ignoreFailure(step: () => void) {
  try {
    step();
  } catch {
    // Nothing is left to end.
  }
}

const toMillis = (seconds: number) => (Number.isFinite(seconds) ? Math.max(0, seconds * 1000) : 0);

/** A player that falls idle after it was ready has failed; one that buffers again is still loaded. */
function createNormalizer() {
  let wasReady = false;
  return (status: PlayerStatus): AudioPlaybackStatus => {
    const state = status.playbackState;
    const hasFailed =
      !!status.error || state === 'failed' || state === 'error' || (state === 'idle' && wasReady);
    const isReady = status.isLoaded && state !== 'idle' && state !== 'buffering';
    wasReady ||= isReady && !hasFailed;
    return {
      isLoaded: !hasFailed && (isReady || (wasReady && status.isBuffering)),
      isPlaying: status.playing,
      isBuffering: status.isBuffering,
      positionMillis: toMillis(status.currentTime),
      durationMillis: toMillis(status.duration),
      didJustFinish: status.didJustFinish,
      ...(hasFailed && { error: 'MEDIA_PLAYBACK_FAILED' }),
    };
  };
}
