import { beforeEach, expect, it, vi } from 'vitest';
import type { AudioRecorder } from '../../platform/audioRecorder';
import {
  createVoiceRecording,
  createVoiceReplyPlayback,
  discardVoiceRecording,
} from './voiceFiles';

const files = vi.hoisted(() => new Set<string>());
const platform = vi.hoisted(() => ({ recorder: vi.fn<() => AudioRecorder>(), load: vi.fn() }));
vi.mock('../../platform/audioRecorder', () => ({ openAudioRecorder: platform.recorder }));
vi.mock('../../platform/cacheFiles', () => ({
  async writeCacheFile(name: string) {
    files.add(name);
    return name;
  },
  deleteCacheFile: (uri: string) => files.delete(uri),
}));
vi.mock('../audio/audioPlayback', () => ({ createAudioPlayback: platform.load }));

function openRecorder(patch: Partial<Omit<AudioRecorder, 'release'>> = {}) {
  const recorder = {
    prepare: vi.fn(async () => void files.add('recording')),
    record: () => true,
    stop: vi.fn(async () => {}),
    getURI: () => 'recording',
    getMimeType: () => 'audio/mp4',
    ...patch,
    release: vi.fn(),
  };
  platform.recorder.mockReturnValueOnce(recorder);
  return recorder;
}

const { signal } = new AbortController();
beforeEach(() => files.clear());

it('stops a recording once for all who ask, and deletes its file also when that fails', async () => {
  const stop = vi.fn(() => Promise.reject(new Error('too short')));
  const recorder = openRecorder({ stop });
  const recording = await createVoiceRecording({ signal });
  await expect(recording.stopAndUnloadAsync()).rejects.toThrow('too short');
  await discardVoiceRecording(recording);
  expect(stop).toHaveBeenCalledTimes(1);
  expect(recorder.release).toHaveBeenCalledTimes(1);
  expect(files.size).toBe(0);
});

it('lets the microphone go when it does not record, or when nobody wants it any more', async () => {
  const silent = openRecorder({ record: () => false });
  await expect(createVoiceRecording({ signal })).rejects.toThrow('VOICE_RECORDING_FAILED');
  const controller = new AbortController();
  const unwanted = openRecorder();
  const starting = createVoiceRecording(controller);
  controller.abort();
  await expect(starting).rejects.toThrow('VOICE_CANCELLED');
  expect([silent, unwanted].map(({ release }) => release.mock.calls.length)).toEqual([1, 1]);
  expect(files.size).toBe(0);
});

it('gives every answer a file of its own, and leaves none that could not be loaded', async () => {
  platform.load.mockResolvedValue({ sound: {} });
  const one = await createVoiceReplyPlayback('SUQz', { signal });
  const other = await createVoiceReplyPlayback('SUQz', { signal });
  expect(one?.temporaryUri).not.toBe(other?.temporaryUri);
  platform.load.mockRejectedValueOnce(new Error('MEDIA_LOAD_FAILED'));
  await expect(createVoiceReplyPlayback('SUQz', { signal })).rejects.toThrow('MEDIA_LOAD_FAILED');
  expect([...files]).toEqual([one?.temporaryUri, other?.temporaryUri]);
});
