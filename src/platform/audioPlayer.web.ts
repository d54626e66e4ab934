import type * as native from './audioPlayer';

export type { AudioPlayer, PlayerStatus } from './audioPlayer';

/** Each of these can change the status; "timeupdate" comes about four times a second. */
const NEWS = ['loadedmetadata', 'canplay', 'waiting', 'playing', 'pause', 'seeked', 'timeupdate'];

/** expo-audio takes every sound for loaded here, broken ones too, and never tells of the end. */
export const openAudioPlayer: typeof native.openAudioPlayer = (uri) => {
  const media = new Audio(uri);

  const getStatus = (): native.PlayerStatus => {
    const isBuffering = !media.paused && media.readyState < media.HAVE_FUTURE_DATA && !media.ended;
    const isLoaded = media.readyState >= media.HAVE_METADATA;
    const state = isLoaded ? 'ready' : 'idle';
    return {
      playbackState: media.error
        ? 'failed'
        : media.ended
          ? 'ended'
          : isBuffering
            ? 'buffering'
            : state,
      isLoaded,
      isBuffering,
      playing: !media.paused && !media.ended,
      currentTime: media.currentTime,
      duration: media.duration,
      didJustFinish: false,
      error: media.error?.message ?? null,
    };
  };

  return {
    getStatus,
    onStatus(listener) {
      const closing = new AbortController();
      const { signal } = closing;
      const tell = () => listener(getStatus());
      [...NEWS, 'error'].forEach((name) => media.addEventListener(name, tell, { signal }));
      media.addEventListener('ended', () => listener({ ...getStatus(), didJustFinish: true }), {
        signal,
      });
      return () => closing.abort();
    },
    async play() {
      try {
        await media.play();
      } catch (error) {
        // A pause came in between.
        if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
      }
    },
    pause: () => media.pause(),
    async seekTo(seconds) {
      media.currentTime = seconds;
    },
    setVolume(volume) {
      media.muted = volume === 0;
      media.volume = volume;
    },
    release() {
      media.pause();
      media.removeAttribute('src');
      media.load();
    },
  };
};
