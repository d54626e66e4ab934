import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AudioPlaybackStatus, AudioSound } from '../audio/audioPlayback';
import { createMusicPlayback } from './createMusicPlayback';
import type { MusicTrack } from './musicTrack';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const track = (id: string): MusicTrack => ({ id, title: id, uri: `file://${id}`, duration: 60 });

/** A player that notes what it is told, and never plays two sounds at once. */
function fakeSound(id: string, log: string[], sounding: Set<string>) {
  const status = { isLoaded: true, isPlaying: false, positionMillis: 0, durationMillis: 60_000 };
  let listener: ((status: AudioPlaybackStatus) => void) | null = null;
  const sound = {
    status,
    setOnPlaybackStatusUpdate: (next) => void (listener = next ?? null),
    async playAsync() {
      sounding.add(id);
      expect([...sounding]).toEqual([id]);
      log.push(`play ${id}`);
      status.isPlaying = true;
      return status;
    },
    async pauseAsync() {
      sounding.delete(id);
      log.push(`pause ${id}`);
      status.isPlaying = false;
      return status;
    },
    async setPositionAsync(millis: number) {
      status.positionMillis = millis;
      return status;
    },
    setVolumeAsync: vi.fn(async () => status),
    async unloadAsync() {
      sounding.delete(id);
      log.push(`unload ${id}`);
      return { isLoaded: false };
    },
    tell: (change: Partial<AudioPlaybackStatus>) => listener?.({ ...status, ...change }),
  } satisfies AudioSound & Record<string, unknown>;
  return sound;
}

function setUp(ids = ['a', 'b', 'c']) {
  const panel = { isOwner: true, isInUse: true, mayVoice: true };
  const log: string[] = [];
  const sounding = new Set<string>();
  const sounds: ReturnType<typeof fakeSound>[] = [];
  const awake = new Set<string>();
  const createSound = vi.fn(async ({ id }: MusicTrack) => {
    const sound = fakeSound(id, log, sounding);
    sounds.push(sound);
    return { sound, status: sound.status as AudioPlaybackStatus };
  });
  const music = createMusicPlayback({
    createSound,
    ownerCurrent: () => panel.isOwner,
    canUse: () => panel.isInUse,
    canUseVoice: () => panel.mayVoice,
    acquireIdleBlock(reason) {
      awake.add(reason);
      return () => void awake.delete(reason);
    },
  });
  music.setTracks(ids.map(track));
  return {
    panel,
    log,
    music,
    awake,
    createSound,
    sound: () => sounds.at(-1)!,
    state() {
      const { track: selected, phase, error } = music.getSnapshot();
      return [selected?.id, phase, error?.code];
    },
  };
}

describe('the playlist', () => {
  it('goes round, also where nothing was selected', async () => {
    const { music, state } = setUp();
    await music.previous();
    expect(state()).toEqual(['c', 'playing', undefined]);
    await music.next();
    expect(state()).toEqual(['a', 'playing', undefined]);
  });

  it('plays on by itself, and repeats a single track from its start', async () => {
    const { music, state, sound } = setUp(['a', 'b']);
    await music.select('a');
    sound().tell({ didJustFinish: true, isPlaying: false });
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual(['b', 'playing', undefined]);
    music.setTracks([track('b')]);
    sound().status.positionMillis = 60_000;
    sound().tell({ didJustFinish: true, isPlaying: false });
    await vi.advanceTimersByTimeAsync(0);
    expect([state(), sound().status.positionMillis]).toEqual([['b', 'playing', undefined], 0]);
  });

  it('that lost the selected track says so, and keeps it when only its place changed', async () => {
    const { music, state, log } = setUp();
    await music.select('a');
    music.setTracks([track('b'), track('a')]);
    expect(state()).toEqual(['a', 'playing', undefined]);
    music.setTracks([track('b')]);
    await vi.advanceTimersByTimeAsync(0);
    expect([state(), log.at(-1)]).toEqual([['a', 'error', 'MUSIC_TRACK_UNAVAILABLE'], 'unload a']);
  });
});

describe('a sound', () => {
  it('begins only when the last one is gone', async () => {
    const { music, log } = setUp();
    await music.select('a');
    await music.select('b');
    expect(log).toEqual(['play a', 'unload a', 'play b']);
  });

  it('plays on from where it was paused, without loading anew', async () => {
    const { music, createSound, state } = setUp();
    await music.select('a');
    await music.pause();
    expect(state()).toEqual(['a', 'paused', undefined]);
    await music.select('a');
    expect([state()[1], createSound.mock.calls.length]).toEqual(['playing', 1]);
  });

  it('that hangs is given up after 5 s, and can be played anew', async () => {
    const { music, sound, state, log } = setUp();
    await music.select('a');
    sound().setPositionAsync = () => new Promise(() => undefined);
    const sought = music.seek(1000);
    await vi.advanceTimersByTimeAsync(5000);
    await expect(sought).resolves.toMatchObject({ error: { code: 'MUSIC_COMMAND_TIMEOUT' } });
    expect(state()).toEqual(['a', 'error', 'MUSIC_COMMAND_TIMEOUT']);
    await music.retry();
    expect(state()).toEqual(['a', 'playing', undefined]);
    expect(log).toEqual(['play a', 'unload a', 'play a']);
  });

  it('that comes after its 15 s is silenced at once', async () => {
    const { music, createSound, state, log } = setUp();
    const make = createSound.getMockImplementation()!;
    createSound.mockImplementationOnce(async (wanted) => {
      await new Promise((resolve) => setTimeout(resolve, 16_000));
      return make(wanted);
    });
    const selected = music.select('a');
    await vi.advanceTimersByTimeAsync(16_000);
    await expect(selected).resolves.toMatchObject({ error: { code: 'MUSIC_LOAD_TIMEOUT' } });
    expect([state()[1], log]).toEqual(['error', ['unload a']]);
  });

  it('takes the volume that was chosen while it loaded', async () => {
    const { music, sound, createSound } = setUp();
    const make = createSound.getMockImplementation()!;
    createSound.mockImplementationOnce(async (wanted) => {
      await music.setVolume(0.3);
      return make(wanted);
    });
    await music.select('a');
    expect(sound().setVolumeAsync).toHaveBeenLastCalledWith(0.3);
  });
});

describe('the voice assistant', () => {
  it('silences the music, which then plays on where it stood', async () => {
    const { music, state, log, awake } = setUp();
    await music.select('a');
    const lease = music.beginVoice();
    await lease.ready;
    expect([state()[1], log.at(-1), [...awake]]).toEqual(['interrupted', 'pause a', ['voice']]);
    await expect(music.select('b')).resolves.toMatchObject({ error: { code: 'MUSIC_BUSY_VOICE' } });
    await lease.finish();
    expect([state()[1], [...awake]]).toEqual(['paused', []]);
    await music.play();
    const [second, third] = [music.beginVoice(), music.beginVoice()];
    await Promise.allSettled([second.ready, third.ready, second.finish('superseded')]);
    expect(state()[1]).toBe('interrupted');
    await third.finish();
    await third.finish();
    expect(state()[1]).toBe('playing');
  });

  it.each([
    ['paused meanwhile', (music: ReturnType<typeof setUp>['music']) => music.pause()],
    ['made louder meanwhile', (music: ReturnType<typeof setUp>['music']) => music.setVolume(1)],
  ])('leaves music silent that was %s', async (_, change) => {
    const { music, state } = setUp();
    await music.select('a');
    const lease = music.beginVoice();
    await lease.ready;
    await change(music);
    await lease.finish();
    expect(state()[1]).toBe('paused');
  });

  it('gets no audio where the panel forbids it', async () => {
    const { music, panel, awake } = setUp();
    panel.mayVoice = false;
    const lease = music.beginVoice();
    await expect(lease.ready).rejects.toMatchObject({ code: 'MUSIC_UNAVAILABLE' });
    expect([lease.isCurrent(), awake.size]).toEqual([false, 0]);
  });
});

it('pauses when the panel sleeps, and unloads when it shows another home', async () => {
  const { music, panel, state, log } = setUp();
  await music.select('a');
  panel.isInUse = false;
  music.scopeChanged();
  music.scopeChanged();
  await vi.advanceTimersByTimeAsync(0);
  expect([state()[1], log]).toEqual(['paused', ['play a', 'pause a']]);
  await expect(music.play()).resolves.toMatchObject({ error: { code: 'MUSIC_UNAVAILABLE' } });
  panel.isInUse = true;
  music.scopeChanged();
  await music.play();
  panel.isOwner = false;
  music.scopeChanged();
  await vi.advanceTimersByTimeAsync(0);
  expect(log.slice(2)).toEqual(['play a', 'unload a']);
});
