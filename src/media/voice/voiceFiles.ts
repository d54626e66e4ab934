import { openAudioRecorder } from '../../platform/audioRecorder';
import { deleteCacheFile, writeCacheFile } from '../../platform/cacheFiles';
import { type AudioSound, createAudioPlayback } from '../audio/audioPlayback';

export interface VoiceRecording {
  /** The file's address; null until there is one. */
  getURI: () => string | null;
  getMimeType: () => string;
  /** Further calls join the first. */
  stopAndUnloadAsync: () => Promise<void>;
}

export interface VoiceReplyPlayback {
  sound: AudioSound;
  temporaryUri: string;
}

interface Cancellable {
  signal: AbortSignal;
}

/** Resolves when the microphone is recording. */
export async function createVoiceRecording({ signal }: Cancellable): Promise<VoiceRecording> {
  if (signal.aborted) throw new Error('VOICE_CANCELLED');
  const recorder = openAudioRecorder();
  let stopping: Promise<void> | null = null;
  let uri: string | null = null;

  async function stop() {
    try {
      await recorder.stop();
    } finally {
      uri = recorder.getURI();
      recorder.release();
    }
  }

  const recording: VoiceRecording = {
    getURI: () => (stopping ? uri : recorder.getURI()),
    getMimeType: recorder.getMimeType,
    stopAndUnloadAsync: () => (stopping ??= stop()),
  };

  try {
    await recorder.prepare();
    if (signal.aborted || !recorder.record()) throw new Error('VOICE_RECORDING_FAILED');
    return recording;
  } catch {
    await discardVoiceRecording(recording);
    throw new Error(signal.aborted ? 'VOICE_CANCELLED' : 'VOICE_RECORDING_FAILED');
  }
}

/** Ends a recording, if it still runs, and deletes its file. Never rejects. */
export async function discardVoiceRecording(recording: VoiceRecording): Promise<void> {
  await recording.stopAndUnloadAsync().catch(() => undefined);
  const uri = recording.getURI();
  if (uri) deleteCacheFile(uri);
}

let replies = 0;

/** Null when the one who asked has cancelled. */
export async function createVoiceReplyPlayback(
  base64: string,
  { signal }: Cancellable,
): Promise<VoiceReplyPlayback | null> {
  if (!base64 || signal.aborted) return null;
  replies += 1;
  const name = `voice-assistant-${Date.now()}-${replies}.mp3`;
  const temporaryUri = await writeCacheFile(name, base64, 'audio/mpeg');
  try {
    const { sound } = await createAudioPlayback({ uri: temporaryUri }, {}, { signal });
    return { sound, temporaryUri };
  } catch (error) {
    deleteCacheFile(temporaryUri);
    if (signal.aborted) return null;
    throw error;
  }
}

/** Never rejects. */
export async function releaseVoiceReplyPlayback(playback: VoiceReplyPlayback): Promise<void> {
  playback.sound.setOnPlaybackStatusUpdate(null);
  await playback.sound.unloadAsync().catch(() => undefined);
  deleteCacheFile(playback.temporaryUri);
}
