import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AudioPlayer, PlayerStatus } from '../../platform/audioPlayer';
import { createAudioPlayback } from './audioPlayback';

const platform = vi.hoisted(() => ({ open: vi.fn<(uri: string) => AudioPlayer>() }));
vi.mock('../../platform/audioPlayer', () => ({ openAudioPlayer: platform.open }));

const SILENT: PlayerStatus = {
  playbackState: 'buffering',
  isLoaded: false,
  isBuffering: true,
  playing: false,
  currentTime: 0,
  duration: Number.NaN,
  didJustFinish: false,
  error: null,
};
const READY: PlayerStatus = {
  ...SILENT,
  playbackState: 'ready',
  isLoaded: true,
  isBuffering: false,
  duration: 3,
};

/** `tell` is the player's own report. */
function createPlayer(first: PlayerStatus) {
  let status = first;
  const listeners = new Set<(status: PlayerStatus) => void>();
  return {
    getStatus: () => status,
    onStatus: vi.fn((listener: (status: PlayerStatus) => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    }),
    play: vi.fn(async () => {}),
    pause: vi.fn(),
    seekTo: vi.fn(async (seconds: number) => {
      status = { ...status, currentTime: seconds };
    }),
    setVolume: vi.fn(),
    release: vi.fn(),
    listeners,
    tell(news: Partial<PlayerStatus>) {
      status = { ...status, ...news };
      listeners.forEach((listener) => listener(status));
    },
  };
}

function open(first: PlayerStatus) {
  const player = createPlayer(first);
  platform.open.mockReturnValueOnce(player);
  return player;
}

const source = { uri: 'file:///reply.mp3' };

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  platform.open.mockReset();
});

it('opens nothing for who has cancelled already', async () => {
  const signal = AbortSignal.abort();
  await expect(createAudioPlayback(source, {}, { signal })).rejects.toThrow('MEDIA_CANCELLED');
  expect(platform.open).not.toHaveBeenCalled();
});

it('is loaded at once when the player is ready, and starts where it is told', async () => {
  const player = open(READY);
  const { status } = await createAudioPlayback(source, { positionMillis: 1500, volume: 1.5 });
  expect(status).toMatchObject({ isLoaded: true, positionMillis: 1500, durationMillis: 3000 });
  expect(player.setVolume).toHaveBeenCalledWith(1);
  expect(vi.getTimerCount()).toBe(0);
});

it.each([
  [
    'MEDIA_LOAD_FAILED',
    (player: ReturnType<typeof open>) => player.tell({ error: 'no such file' }),
  ],
  ['MEDIA_LOAD_TIMEOUT', () => vi.advanceTimersByTime(15_000)],
  ['MEDIA_CANCELLED', (_: unknown, controller: AbortController) => controller.abort()],
])('rejects with %s and lets the player go', async (code, end) => {
  const player = open(SILENT);
  const controller = new AbortController();
  const loading = createAudioPlayback(source, {}, { signal: controller.signal });
  player.tell({ playbackState: 'idle' });
  end(player, controller);
  await expect(loading).rejects.toMatchObject({ code });
  expect(player.release).toHaveBeenCalledTimes(1);
  expect(player.listeners.size).toBe(0);
});

it('stays loaded while it buffers again, and has failed when it falls idle', async () => {
  const player = open(SILENT);
  const loading = createAudioPlayback(source);
  player.tell(READY);
  const { sound } = await loading;
  const heard = vi.fn();
  sound.setOnPlaybackStatusUpdate(heard);
  player.tell({ playbackState: 'buffering', isLoaded: false, isBuffering: true });
  player.tell({ playbackState: 'ended', isLoaded: true, isBuffering: false, didJustFinish: true });
  player.tell({ playbackState: 'idle', isLoaded: false, didJustFinish: false });
  expect(heard.mock.calls).toMatchObject([
    [{ isLoaded: true, isBuffering: true }],
    [{ isLoaded: true, didJustFinish: true }],
    [{ isLoaded: false, error: 'MEDIA_PLAYBACK_FAILED' }],
  ]);
});

it('is silenced by who cancels later; then it takes no command, and pausing is no failure', async () => {
  const player = open(READY);
  const controller = new AbortController();
  const { sound } = await createAudioPlayback(source, {}, { signal: controller.signal });
  const heard = vi.fn();
  sound.setOnPlaybackStatusUpdate(heard);
  controller.abort();
  player.tell({ playing: true });
  expect(player.release).toHaveBeenCalledTimes(1);
  expect(heard).not.toHaveBeenCalled();
  await expect(sound.playAsync()).rejects.toMatchObject({ code: 'MEDIA_DISPOSED' });
  await expect(sound.pauseAsync()).resolves.toEqual({ isLoaded: false });
  await expect(sound.unloadAsync()).resolves.toEqual({ isLoaded: false });
  expect(player.release).toHaveBeenCalledTimes(1);
});

it('says when the player refuses, and when the sound went during a seek', async () => {
  const player = open(READY);
  const { sound } = await createAudioPlayback(source);
  player.play.mockRejectedValueOnce(new Error('needs a tap first'));
  await expect(sound.playAsync()).rejects.toMatchObject({ code: 'MEDIA_COMMAND_FAILED' });
  await expect(sound.setPositionAsync(-500)).resolves.toMatchObject({ positionMillis: 0 });
  const seeking = sound.setPositionAsync(2000);
  await sound.unloadAsync();
  await expect(seeking).rejects.toMatchObject({ code: 'MEDIA_DISPOSED' });
});
