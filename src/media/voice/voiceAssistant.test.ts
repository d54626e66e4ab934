import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import type { AudioPlaybackStatus, AudioSound } from '../audio/audioPlayback';
import type { VoiceLease } from '../music/musicAudio';
import { createVoiceAssistant } from './voiceAssistant';

const REPLY = {
  status: 'SUCCESS',
  transcript: 'Switch the light',
  reply_text: 'It is on.',
  reply_audio_base64: 'SUQz',
};
const answered = (data: unknown): ApiResponse => ({ ok: true, data });
const HOME = 1;
const PLAYING = { isLoaded: true, isPlaying: true };

/** Lets everything that waits for nothing but promises go on. */
const settle = () => vi.advanceTimersByTimeAsync(0);

function createWorld() {
  /** What happened to the audio, the microphone, the files and the sounds, in order. */
  const log: string[] = [];
  const news = new Set<() => void>();
  const scope = { isSame: true, isOpen: true, isCovered: false };
  const leases: (VoiceLease & { isValid: boolean; ends: string[] })[] = [];
  const sounds: ((status: AudioPlaybackStatus) => void)[] = [];

  const tools = {
    beginVoice: vi.fn((): VoiceLease => {
      const number = leases.length + 1;
      log.push(`lease ${number}`);
      const lease = {
        isValid: true,
        ends: [] as string[],
        ready: Promise.resolve(),
        isCurrent: () => lease.isValid && lease.ends.length === 0,
        async finish(reason = 'complete') {
          lease.ends.push(reason);
          log.push(`end ${number} ${reason}`);
        },
      };
      leases.push(lease);
      return lease;
    }),
    captureScope: () => ({
      sessionGeneration: 7,
      isSame: () => scope.isSame,
      isOpen: () => scope.isOpen,
    }),
    watchScope: (listener: () => void) => {
      news.add(listener);
      return () => news.delete(listener);
    },
    microphone: {
      request: vi.fn(async () => true),
      setMode: vi.fn(async () => {}),
      record: vi.fn(async () => {
        log.push('record');
        return {
          getURI: () => 'blob:1',
          getMimeType: () => 'audio/webm;codecs=opus',
          stopAndUnloadAsync: async () => void log.push('stop'),
        };
      }),
      discard: vi.fn(async () => void log.push('delete')),
    },
    speaker: {
      load: vi.fn(async () => {
        log.push('play');
        const sound: AudioSound = {
          setOnPlaybackStatusUpdate: (listener) => listener && sounds.push(listener),
          playAsync: async () => PLAYING,
          pauseAsync: async () => PLAYING,
          setPositionAsync: async () => PLAYING,
          setVolumeAsync: async () => PLAYING,
          unloadAsync: async () => ({ isLoaded: false }),
        };
        return { sound, temporaryUri: 'blob:2' };
      }),
      release: vi.fn(async () => void log.push('silence')),
    },
    send: vi.fn(async (): Promise<ApiResponse> => answered(REPLY)),
    isCovered: () => scope.isCovered,
    tell: vi.fn(),
  };

  const assistant = createVoiceAssistant(tools);
  const stop = assistant.appear();
  return {
    ...tools,
    assistant,
    stop,
    log,
    leases,
    /** The sound that plays now says something. */
    hear: (status: AudioPlaybackStatus) => sounds.at(-1)?.(status),
    phase: () => assistant.getSnapshot().phase,
    change(next: Partial<typeof scope>) {
      Object.assign(scope, next);
      news.forEach((listener) => listener());
    },
    async press() {
      assistant.press(HOME);
      await settle();
    },
  };
}

let world: ReturnType<typeof createWorld>;
beforeEach(() => {
  vi.useFakeTimers();
  world = createWorld();
});
afterEach(async () => {
  world.stop();
  await settle();
  vi.useRealTimers();
  expect(world.leases.map(({ ends }) => ends.length)).toEqual(world.leases.map(() => 1));
});

it('records between two presses, sends it as what it is, and answers in words and sound', async () => {
  await world.press();
  expect(world.phase()).toBe('recording');
  await vi.advanceTimersByTimeAsync(2500);
  expect(world.assistant.getSnapshot().elapsed).toBe(2);
  await world.press();
  expect(world.send.mock.calls).toMatchObject([
    [
      HOME,
      { uri: 'blob:1', name: 'voice-command.webm', type: 'audio/webm' },
      { sessionGeneration: 7, signal: expect.any(AbortSignal) },
    ],
  ]);
  expect(world.assistant.getSnapshot()).toMatchObject({
    phase: 'result',
    result: { status: 'SUCCESS', transcript: 'Switch the light', replyText: 'It is on.' },
  });
  expect(world.leases[0]?.ends).toEqual([]);
  world.hear({ isLoaded: true, didJustFinish: true });
  await settle();
  expect(world.log).toEqual([
    'lease 1',
    'record',
    'stop',
    'delete',
    'play',
    'silence',
    'end 1 complete',
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

it('stops by itself after 10 s and sends once, also when somebody presses just then', async () => {
  await world.press();
  await vi.advanceTimersByTimeAsync(9999);
  expect(world.phase()).toBe('recording');
  vi.advanceTimersByTime(1);
  world.assistant.press(HOME);
  await settle();
  expect(world.send).toHaveBeenCalledTimes(1);
  expect(world.assistant.getSnapshot().elapsed).toBeLessThanOrEqual(10);
});

it('starts once for two quick presses', async () => {
  world.assistant.press(HOME);
  world.assistant.press(HOME);
  await settle();
  expect(world.beginVoice).toHaveBeenCalledTimes(1);
  expect(world.phase()).toBe('recording');
});

it('takes the audio for the new wish before the old answer lets go of it', async () => {
  await world.press();
  await world.press();
  await world.press();
  expect(world.phase()).toBe('recording');
  expect(world.log.slice(4)).toEqual(['play', 'lease 2', 'silence', 'end 1 superseded', 'record']);
  expect(world.assistant.getSnapshot().result).toBeNull();
});

describe('the system asks for the microphone', () => {
  let answer: (isGranted: boolean) => void;
  beforeEach(() => {
    world.microphone.request.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  });

  it('and covers the app meanwhile: the recording still begins, when the app is back', async () => {
    await world.press();
    world.change({ isOpen: false });
    answer(true);
    await settle();
    expect(world.phase()).toBe('preparing');
    world.change({ isOpen: true });
    await settle();
    expect(world.phase()).toBe('recording');
  });

  it('and a wall panel takes the audio back meanwhile: it is asked for anew', async () => {
    await world.press();
    world.leases[0]!.isValid = false;
    answer(true);
    await settle();
    expect(world.phase()).toBe('recording');
    expect(world.log).toEqual(['lease 1', 'lease 2', 'end 1 superseded', 'record']);
  });

  it('and the app does not come back: nothing is recorded', async () => {
    await world.press();
    world.change({ isOpen: false });
    answer(true);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(world.phase()).toBe('idle');
    expect(world.microphone.record).not.toHaveBeenCalled();
    expect(world.leases[0]?.ends).toEqual(['invalidated']);
  });

  it('and is refused: the card says so, and the music goes on', async () => {
    await world.press();
    answer(false);
    await settle();
    expect(world.assistant.getSnapshot().result?.status).toBe('PERMISSION_DENIED');
    expect(world.leases[0]?.ends).toEqual(['complete']);
  });
});

it.each([
  ['RATE_LIMITED', { ok: false, status: 429, problem: 'CLIENT_ERROR', data: null }],
  ['REQUEST_TIMEOUT', { ok: false, status: null, problem: 'TIMEOUT_ERROR', data: null }],
  ['ACCESS_REFUSED', { ok: false, status: 403, problem: 'CLIENT_ERROR', data: null }],
  ['ACCESS_REFUSED', { ok: false, status: 404, problem: 'CLIENT_ERROR', data: null }],
  ['NETWORK_ERROR', { ok: false, status: 500, problem: 'SERVER_ERROR', data: null }],
  ['INVALID_RESPONSE', answered({ status: 'success' })],
  ['ASR_FAILED', answered({ status: ' ASR_FAILED ' })],
] satisfies [string, ApiResponse][])('ends with %s, without a sound', async (status, reply) => {
  world.send.mockResolvedValueOnce(reply);
  await world.press();
  await world.press();
  expect(world.assistant.getSnapshot()).toMatchObject({ phase: 'result', result: { status } });
  expect(world.log.slice(-2)).toEqual(['delete', 'end 1 complete']);
});

it.each([
  ['the microphone fails', () => world.microphone.record.mockRejectedValueOnce(new Error())],
  ['the sound system refuses', () => world.microphone.setMode.mockRejectedValueOnce(new Error())],
  [
    'the audio is not to be had',
    () =>
      world.beginVoice.mockReturnValueOnce({
        ready: Promise.reject(new Error('MUSIC_UNAVAILABLE')),
        isCurrent: () => false,
        finish: async () => undefined,
      }),
  ],
])('says that the recording failed when %s', async (_, fail) => {
  fail();
  await world.press();
  expect(world.assistant.getSnapshot().result?.status).toBe('RECORDING_FAILED');
  expect(world.send).not.toHaveBeenCalled();
});

it.each([
  ['refuses to play', () => world.speaker.load.mockRejectedValueOnce(new Error()), () => {}],
  ['breaks off', () => {}, () => world.hear({ isLoaded: false, error: 'MEDIA_PLAYBACK_FAILED' })],
  ['never starts', () => {}, () => vi.advanceTimersByTime(10_000)],
])('offers the answer again when it %s, with the audio for itself', async (_, fail, end) => {
  fail();
  await world.press();
  await world.press();
  end();
  await settle();
  expect(world.assistant.getSnapshot()).toMatchObject({ phase: 'result', playbackError: true });
  expect(world.leases[0]?.ends).toEqual(['complete']);
  world.assistant.replay();
  world.assistant.replay();
  await settle();
  world.hear({ isLoaded: true, didJustFinish: true });
  await settle();
  expect(world.assistant.getSnapshot()).toMatchObject({ phase: 'result', playbackError: false });
  expect(world.leases.map(({ ends }) => ends)).toEqual([['complete'], ['complete']]);
});

describe('what comes in between', () => {
  const steps = ['preparing', 'recording', 'result'] as const;
  const events = {
    'the app goes to the background': () => world.change({ isOpen: false }),
    'another person signs in': () => world.change({ isSame: false }),
    'the control leaves the screen': () => world.stop(),
  };

  it.each(
    steps.flatMap((step) => Object.entries(events).map((event) => [step, ...event] as const)),
  )('while %s, %s: nothing stays behind', async (step, _, happen) => {
    world.assistant.press(HOME);
    if (step !== 'preparing') await settle();
    if (step === 'result') await world.press();
    expect(world.phase()).toBe(step);
    happen();
    expect(world.phase()).toBe('idle');
    await settle();
    expect(world.phase()).toBe('idle');
    expect(world.leases.map(({ ends }) => ends)).toEqual([['invalidated']]);
    const count = (word: string) => world.log.filter((entry) => entry === word).length;
    expect(count('delete')).toBe(count('record'));
    expect(count('silence')).toBe(count('play'));
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('a command that was sent', () => {
  let reply: (response: ApiResponse) => Promise<void>;
  const hearOut = async () => {
    world.hear({ isLoaded: true, didJustFinish: true });
    await settle();
  };
  beforeEach(async () => {
    const answer = Promise.withResolvers<ApiResponse>();
    world.send.mockReturnValueOnce(answer.promise);
    reply = async (response) => {
      answer.resolve(response);
      await settle();
    };
    await world.press();
    await world.press();
    expect(world.phase()).toBe('processing');
  });

  it('goes on when the person leaves, and is told and spoken wherever they are', async () => {
    world.stop();
    await reply(answered(REPLY));
    expect(world.tell.mock.calls).toMatchObject([[{ status: 'SUCCESS' }]]);
    await hearOut();
    expect(world.phase()).toBe('idle');
    expect(world.leases[0]?.ends).toEqual(['complete']);
  });

  it('is waited for by the button again when the person comes back', async () => {
    world.stop();
    world.assistant.appear();
    await reply({ ok: false, status: 500, problem: 'SERVER_ERROR', data: null });
    expect(world.assistant.getSnapshot().result?.status).toBe('NETWORK_ERROR');
    expect(world.tell).not.toHaveBeenCalled();
  });

  it('is told in front of the dialog that covers the button', async () => {
    world.change({ isCovered: true });
    await reply(answered(REPLY));
    expect(world.tell).toHaveBeenCalledTimes(1);
    await hearOut();
    expect(world.phase()).toBe('result');
  });

  it('goes on when the phone is locked, and keeps its answer until somebody looks', async () => {
    world.change({ isOpen: false });
    await reply(answered(REPLY));
    world.change({});
    expect(world.speaker.load).not.toHaveBeenCalled();
    world.change({ isOpen: true });
    expect(world.assistant.getSnapshot()).toMatchObject({ phase: 'result', playbackError: true });
    world.change({ isOpen: false });
    expect(world.phase()).toBe('idle');
  });

  it('says nothing to the person who signs in next', async () => {
    world.stop();
    world.change({ isSame: false });
    await reply(answered(REPLY));
    expect(world.phase()).toBe('idle');
    expect(world.tell).not.toHaveBeenCalled();
    expect(world.leases[0]?.ends).toEqual(['invalidated']);
  });
});

it('lets the music go on when the card is closed while the answer sounds', async () => {
  await world.press();
  await world.press();
  world.assistant.dismiss();
  await settle();
  expect(world.phase()).toBe('idle');
  expect(world.log.slice(-2)).toEqual(['silence', 'end 1 complete']);
});
