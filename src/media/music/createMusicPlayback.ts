import { createGeneration } from '../../core/shapes/generation';
import { createStore } from '../../core/shapes/store';
import { withTimeout } from '../../core/shapes/withTimeout';
import type {
  AudioPlaybackControl,
  AudioPlaybackOptions,
  AudioPlaybackStatus,
  AudioSound,
} from '../audio/audioPlayback';
import { createVoiceLeases } from './createVoiceLeases';
import { createHeldSounds, type HeldSound, silence } from './heldSounds';
import { codeOf, MusicError, type MusicResult, OK, outcome, refused } from './musicResult';
import type { MusicTrack } from './musicTrack';

const LOAD_TIMEOUT_MS = 15_000;

export interface MusicPlaybackState {
  readonly track: MusicTrack | null;
  readonly phase: 'idle' | 'loading' | 'playing' | 'paused' | 'interrupted' | 'error';
  readonly positionMillis: number;
  readonly durationMillis: number;
  /** 0 to 1. */
  readonly volume: number;
  /** The track should sound, whatever it does at the moment. */
  readonly desiredPlaying: boolean;
  readonly error: { readonly code: string } | null;
  /** The voice assistant has the audio. */
  readonly interrupted: boolean;
}

export const SILENCE: MusicPlaybackState = {
  track: null,
  phase: 'idle',
  positionMillis: 0,
  durationMillis: 0,
  volume: 1,
  desiredPlaying: false,
  error: null,
  interrupted: false,
};

interface Options {
  createSound: (
    track: MusicTrack,
    options: AudioPlaybackOptions,
    control: AudioPlaybackControl,
  ) => Promise<{ sound: AudioSound; status: AudioPlaybackStatus }>;
  /** The sound may stay loaded. */
  ownerCurrent: () => boolean;
  /** Music may sound now. */
  canUse: () => boolean;
  /** The voice assistant may use the audio now. */
  canUseVoice: () => boolean;
  /** Keeps the panel awake until the returned function is called. */
  acquireIdleBlock: (reason: string) => () => void;
}

/**
 * Plays one track at a time. The newest wish wins over whatever still runs, a player that hangs is
 * given up, and a new sound begins only when the last one is gone.
 */
export function createMusicPlayback(options: Options) {
  const { createSound, acquireIdleBlock, canUseVoice } = options;
  const store = createStore(SILENCE);
  const wishes = createGeneration();
  const loads = createGeneration();
  const sounds = createHeldSounds();
  let playlist: readonly MusicTrack[] = [];
  let current: HeldSound | null = null;
  /** The sound whose end has been heard: players tell of it more than once. */
  let finishing: HeldSound | null = null;
  let loading: AbortController | null = null;
  let isDisposed = false;
  let lastStanding: 'none' | 'owned' | 'usable' = 'usable';

  const state = store.getSnapshot;
  const isOwned = () => !isDisposed && options.ownerCurrent();
  const isUsable = () => isOwned() && options.canUse();
  const isCurrent = (loaded: HeldSound) => loaded === current && isOwned();
  const findTrack = (id: string | undefined) => playlist.find((track) => track.id === id);
  const restingPhase = () => (state().track ? 'paused' : 'idle');

  function publish(change: Partial<MusicPlaybackState>): void {
    if (!isDisposed) store.publish({ ...state(), ...change, interrupted: voice.hasAudio() });
  }

  /** Makes everything that was asked for earlier stale. */
  function wish(): number {
    voice.forgetMusic();
    return wishes.next();
  }

  function retire(loaded: HeldSound | null): Promise<void> {
    if (current === loaded) current = null;
    return loaded?.retire() ?? Promise.resolve();
  }

  function fail(loaded: HeldSound, code: string): void {
    if (!isCurrent(loaded)) return;
    wish();
    void retire(loaded);
    publish({ phase: 'error', desiredPlaying: false, error: { code } });
  }

  /** Whatever goes wrong with the sound itself ends it; the track can be loaded anew. */
  async function attempt(loaded: HeldSound, work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      fail(loaded, codeOf(error));
      throw error;
    }
  }

  function hear(loaded: HeldSound, status: AudioPlaybackStatus): void {
    if (!isCurrent(loaded)) return;
    if (status.error) return fail(loaded, status.error);
    if (!status.isLoaded) return;
    const { desiredPlaying, durationMillis } = state();
    const isPlaying = desiredPlaying && status.isPlaying;
    publish({
      positionMillis: status.positionMillis ?? 0,
      durationMillis: status.durationMillis || durationMillis,
      phase: voice.hasAudio() ? 'interrupted' : isPlaying ? 'playing' : 'paused',
    });
    if (status.didJustFinish && desiredPlaying && finishing !== loaded) void goOn(loaded);
  }

  /** The end of a track is followed by the next one. */
  async function goOn(loaded: HeldSound): Promise<void> {
    const asked = wishes.current();
    finishing = loaded;
    await outcome(advance(1, asked));
    finishing = null;
  }

  async function start(loaded: HeldSound, asked: number): Promise<void> {
    const isWanted = () =>
      isCurrent(loaded) && wishes.isCurrent(asked) && state().desiredPlaying && !voice.hasAudio();
    if (!isWanted()) return;
    if (!isUsable()) return publish({ phase: 'paused', desiredPlaying: false });
    await sounds.allGone();
    await loaded.command(async () => {
      if (!isWanted() || !isUsable()) return;
      const status = await loaded.sound.playAsync();
      if (isWanted()) hear(loaded, status);
    });
  }

  async function restart(loaded: HeldSound, asked: number): Promise<void> {
    publish({ desiredPlaying: true, error: null });
    await attempt(loaded, async () => {
      await loaded.command(async () => {
        if (isCurrent(loaded) && wishes.isCurrent(asked)) await loaded.sound.setPositionAsync(0);
      });
      await start(loaded, asked);
    });
  }

  async function load(track: MusicTrack): Promise<void> {
    loading?.abort();
    const own = new AbortController();
    loading = own;
    const token = loads.next();
    const isWanted = () => isOwned() && loads.isCurrent(token);
    const left = retire(current);
    publish({
      track,
      phase: voice.hasAudio() ? 'interrupted' : 'loading',
      positionMillis: 0,
      durationMillis: track.duration * 1000,
      desiredPlaying: true,
      error: null,
    });
    try {
      await left;
      if (!isWanted()) return;
      const { volume } = state();
      const { sound, status } = await withTimeout(
        createSound(track, { volume }, { signal: own.signal }),
        LOAD_TIMEOUT_MS,
        new MusicError('MUSIC_LOAD_TIMEOUT'),
        (made) => silence(made.sound),
      );
      if (!isWanted() || !isUsable()) return silence(sound);
      loading = null;
      await take(track, sound, status, volume);
    } catch (error) {
      own.abort();
      if (isWanted()) {
        void retire(current);
        voice.forgetMusic();
        const code = codeOf(error, 'MUSIC_LOAD_FAILED');
        publish({ phase: 'error', desiredPlaying: false, error: { code } });
      }
      throw error;
    }
  }

  async function take(
    track: MusicTrack,
    sound: AudioSound,
    status: AudioPlaybackStatus,
    loadedVolume: number,
  ): Promise<void> {
    const loaded = sounds.hold(sound, track.id);
    current = loaded;
    sound.setOnPlaybackStatusUpdate((next) => hear(loaded, next));
    hear(loaded, status);
    const { volume } = state();
    if (volume !== loadedVolume) await loaded.command(() => sound.setVolumeAsync(volume));
    await start(loaded, wishes.current());
  }

  /** Plays the track of the playlist, from where it stands when it is the loaded one. */
  async function playTrack(track: MusicTrack | undefined, asked: number): Promise<void> {
    if (!track) throw new MusicError('MUSIC_TRACK_UNAVAILABLE');
    const loaded = current;
    if (loaded?.trackID !== track.id) return load(track);
    publish({ desiredPlaying: true, error: null });
    await attempt(loaded, () => start(loaded, asked));
  }

  /** Goes to the next or the previous track. After the last one comes the first. */
  async function advance(by: 1 | -1, asked: number): Promise<void> {
    if (!isUsable() || voice.hasAudio() || !wishes.isCurrent(asked)) return;
    const at = playlist.findIndex(({ id }) => id === state().track?.id);
    const from = at < 0 && by < 0 ? 0 : at;
    const target = playlist[(from + by + playlist.length) % playlist.length];
    if (!target) throw new MusicError('MUSIC_TRACK_UNAVAILABLE');
    await (current?.trackID === target.id ? restart(current, asked) : load(target));
  }

  async function pauseCurrent(): Promise<void> {
    const loaded = current;
    if (!loaded) return;
    await attempt(loaded, () =>
      loaded.command(async () => hear(loaded, await loaded.sound.pauseAsync())),
    );
  }

  /** A refused press counts as well: after a spoken command the music then does not play on by itself. */
  async function act(work: (asked: number) => Promise<void>): Promise<MusicResult> {
    const asked = wish();
    if (!isUsable()) return refused('MUSIC_UNAVAILABLE');
    if (voice.hasAudio()) return refused('MUSIC_BUSY_VOICE');
    return outcome(work(asked));
  }

  /** Changes the sound without starting or stopping it. */
  async function adjust(work: (loaded: HeldSound) => Promise<unknown>): Promise<MusicResult> {
    voice.forgetMusic();
    const loaded = current;
    if (!isUsable()) return refused('MUSIC_UNAVAILABLE');
    if (!loaded) return refused('MUSIC_TRACK_UNAVAILABLE');
    return outcome(
      attempt(loaded, async () => {
        await loaded.command(async () => isCurrent(loaded) && (await work(loaded)));
      }),
    );
  }

  const play = () => act((asked) => playTrack(findTrack(state().track?.id), asked));

  /** Ends what plays, and what is about to. */
  function stopLoading(): void {
    wish();
    loads.next();
    loading?.abort();
    loading = null;
  }

  const voice = createVoiceLeases({
    canUseVoice,
    acquireIdleBlock,
    isMusicWanted() {
      const { desiredPlaying, track, error } = state();
      return isUsable() && desiredPlaying && !!track && !error;
    },
    onTaken: () => publish(state().track ? { phase: 'interrupted' } : {}),
    pauseMusic: pauseCurrent,
    untilSilent: sounds.allGone,
    async giveBack(mayPlayOn) {
      const resumes = mayPlayOn && isUsable();
      const rest = state().error ? 'error' : restingPhase();
      // A track that still loads will start by itself.
      publish({ phase: resumes && !current ? 'loading' : rest, desiredPlaying: resumes });
      const loaded = current;
      if (!resumes || !loaded) return OK;
      return outcome(attempt(loaded, () => start(loaded, wishes.current())));
    },
  });

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Ends the selected track when it is gone, or stands elsewhere now. */
    setTracks(tracks: readonly MusicTrack[]): void {
      playlist = tracks;
      const { track } = state();
      if (!track || isDisposed) return;
      const found = findTrack(track.id);
      if (found?.uri === track.uri) return publish({ track: found });
      stopLoading();
      void retire(current);
      publish({
        track: found ?? track,
        phase: 'error',
        desiredPlaying: false,
        error: { code: 'MUSIC_TRACK_UNAVAILABLE' },
      });
    },

    select: (id: string) => act((asked) => playTrack(findTrack(id), asked)),
    play,
    retry: play,
    previous: () => act((asked) => advance(-1, asked)),
    next: () => act((asked) => advance(1, asked)),

    async pause(): Promise<MusicResult> {
      wish();
      if (!isOwned()) return refused('MUSIC_UNAVAILABLE');
      const phase = voice.hasAudio() && state().track ? 'interrupted' : restingPhase();
      publish({ desiredPlaying: false, phase });
      return outcome(pauseCurrent());
    },

    seek(millis: number): Promise<MusicResult> {
      const end = state().durationMillis || Infinity;
      const position = Math.min(end, Math.max(0, Number.isFinite(millis) ? millis : 0));
      return adjust(async (loaded) => hear(loaded, await loaded.sound.setPositionAsync(position)));
    },

    async setVolume(volume: number): Promise<MusicResult> {
      if (!isUsable()) return refused('MUSIC_UNAVAILABLE');
      const next = Number.isFinite(volume) ? Math.min(1, Math.max(0, volume)) : state().volume;
      publish({ volume: next });
      if (!current) return OK;
      return adjust((loaded) => loaded.sound.setVolumeAsync(next));
    },

    /**
     * The panel, its home or its session changed. A panel that sleeps keeps the paused sound; another
     * home or session ends it.
     */
    scopeChanged(): void {
      const standing = isUsable() ? 'usable' : isOwned() ? 'owned' : 'none';
      const isWorse = standing !== lastStanding && standing !== 'usable' && lastStanding !== 'none';
      lastStanding = standing;
      voice.scopeChanged();
      if (!isWorse) return;
      stopLoading();
      publish({ desiredPlaying: false, phase: restingPhase() });
      if (standing === 'none') void retire(current);
      else void outcome(pauseCurrent());
    },

    beginVoice: () => voice.begin(),

    async dispose(): Promise<void> {
      if (isDisposed) return;
      stopLoading();
      voice.dispose();
      void retire(current);
      isDisposed = true;
      await outcome(sounds.allGone());
    },
  };
}

export type MusicPlayback = ReturnType<typeof createMusicPlayback>;
