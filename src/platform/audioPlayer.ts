import { createAudioPlayer } from 'expo-audio';

export interface PlayerStatus {
  /** "idle", "buffering", "ready", "ended", "failed" and others. */
  playbackState: string;
  isLoaded: boolean;
  isBuffering: boolean;
  playing: boolean;
  /** In seconds, as is `duration`. */
  currentTime: number;
  duration: number;
  didJustFinish: boolean;
  error: string | null;
}

/** One sound of the system's player. It starts loading at once, and silent. */
export interface AudioPlayer {
  getStatus: () => PlayerStatus;
  onStatus: (listener: (status: PlayerStatus) => void) => () => void;
  play: () => Promise<void>;
  pause: () => void;
  seekTo: (seconds: number) => Promise<void>;
  /** 0 to 1, where 0 mutes. */
  setVolume: (volume: number) => void;
  /** Nothing else may be called after it. */
  release: () => void;
}

export function openAudioPlayer(uri: string, updateInterval: number): AudioPlayer {
  const player = createAudioPlayer({ uri }, { updateInterval });
  return {
    getStatus: () => player.currentStatus,
    onStatus(listener) {
      const subscription = player.addListener('playbackStatusUpdate', listener);
      return () => subscription.remove();
    },
    play: async () => player.play(),
    pause: () => player.pause(),
    seekTo: (seconds) => player.seekTo(seconds),
    setVolume(volume) {
      // In this order: on Android the end of muting brings back the volume from before.
      player.muted = volume === 0;
      player.volume = volume;
    },
    // On Android `remove()` alone would leave the player itself in memory.
    release: () => player.release(),
  };
}
