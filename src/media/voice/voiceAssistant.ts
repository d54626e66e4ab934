import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import type { ResourceId } from '../../core/model/types';
import { createStore, type ReadableStore, type Unsubscribe } from '../../core/shapes/store';
import type { PickedFile } from '../../platform/filePart';
import type { AudioPlaybackStatus, AudioSound } from '../audio/audioPlayback';
import type { VoiceLease } from '../music/musicAudio';
import { audioFileForUri } from './audioFileForUri';
import type { VoiceRecording, VoiceReplyPlayback } from './voiceFiles';
import type { VoiceScope } from './voiceScope';
import {
  localResult,
  type LocalVoiceStatus,
  type VoiceCommandResult,
  voiceResultOf,
} from './voiceStatus';

const TICK_MS = 1000;
const MAX_RECORDING_MS = 10_000;
/** Within which the app is in front again after the system's question. */
const MAX_RETURN_MS = 10_000;
/** After which a sound has stopped by itself: one that plays tells of itself four times a second. */
const MAX_SILENCE_MS = 10_000;

export interface VoiceState {
  phase: 'idle' | 'preparing' | 'recording' | 'processing' | 'result';
  /** Seconds of the recording. */
  elapsed: number;
  result: VoiceCommandResult | null;
  /** The spoken answer could not be played. */
  playbackError: boolean;
}

export const IDLE: VoiceState = { phase: 'idle', elapsed: 0, result: null, playbackError: false };

interface Cancellable {
  signal: AbortSignal;
}

export interface VoiceAssistantTools {
  beginVoice: () => VoiceLease;
  captureScope: (homePK: ResourceId) => VoiceScope;
  watchScope: (listener: () => void) => Unsubscribe;
  microphone: {
    /** Asks the user where the system has no answer yet. */
    request: () => Promise<boolean>;
    setMode: (allowsRecording: boolean) => Promise<void>;
    record: (run: Cancellable) => Promise<VoiceRecording>;
    discard: (recording: VoiceRecording) => Promise<void>;
  };
  speaker: {
    load: (base64: string, run: Cancellable) => Promise<VoiceReplyPlayback | null>;
    release: (playback: VoiceReplyPlayback) => Promise<void>;
  };
  send: (
    homePK: ResourceId,
    recording: PickedFile,
    options: ApiRequestOptions,
  ) => Promise<ApiResponse>;
  /** Something lies over the screen with the button. */
  isCovered: () => boolean;
  /** Says what came of a command to somebody who does not see the button. */
  tell: (result: VoiceCommandResult) => void;
}

/** From one press to the end of the spoken answer. A replay is a run of its own. */
interface Run {
  homePK: ResourceId;
  scope: VoiceScope;
  lease: VoiceLease;
  /** Aborted when the run is cancelled: every wait ends then. */
  ending: AbortController;
  /** Why it was cancelled. */
  reason?: FinishReason;
  /** The system asks for the microphone, and may cover the app. */
  isAsking: boolean;
  /** The command was sent, and the app was not in front since the answer came. */
  isOwed: boolean;
  stopRecording: () => void;
  /** Settles when nothing of the run is left: no sound, no file, no lease. Never rejects. */
  work: Promise<unknown>;
}

type FinishReason = NonNullable<Parameters<VoiceLease['finish']>[0]>;
type Task = (run: Run, audioIsFree: Promise<unknown>) => Promise<void>;

export interface VoiceAssistant extends ReadableStore<VoiceState> {
  /** The button is on the screen, until the returned function is called. */
  appear: () => () => void;
  /** The button: records for that home, or stops and sends. */
  press: (homePK: ResourceId) => void;
  replay: () => void;
  dismiss: () => void;
}

const ignore = () => undefined;

/**
 * The one assistant of the app. A recording ends when the person leaves; what was sent goes on, like
 * every change, and its outcome is told wherever they are.
 */
export function createVoiceAssistant(tools: VoiceAssistantTools): VoiceAssistant {
  const { beginVoice, microphone, speaker } = tools;
  const store = createStore(IDLE);
  /** The latest run. It stays when it is over, since what is shown belongs to it. */
  let current: Run | null = null;
  let isOnScreen = false;

  const change = (patch: Partial<VoiceState>) =>
    store.publish({ ...store.getSnapshot(), ...patch });

  const isCurrent = (run: Run) => run === current && run.scope.isSame();

  /** Called after every wait: a run that has lost the assistant or the audio goes no further. */
  function requireOwner(run: Run) {
    if (!isCurrent(run) || !run.lease.isCurrent()) throw new Error('VOICE_CANCELLED');
  }

  function cancel(reason: FinishReason): Promise<unknown> {
    const run = current;
    current = null;
    if (!run) return Promise.resolve();
    run.reason = reason;
    run.ending.abort();
    return run.work;
  }

  function reset(reason: FinishReason) {
    void cancel(reason);
    store.publish(IDLE);
  }

  function begin(homePK: ResourceId, task: Task) {
    // Takes the audio before the last run gives it back: the music would sound up in between.
    const lease = beginVoice();
    const audioIsFree = Promise.all([cancel('superseded'), lease.ready]);
    const run: Run = {
      homePK,
      scope: tools.captureScope(homePK),
      lease,
      ending: new AbortController(),
      isAsking: false,
      isOwed: false,
      stopRecording: ignore,
      work: Promise.resolve(),
    };
    current = run;
    run.work = task(run, audioIsFree)
      .finally(() => {
        if (run === current && !isOnScreen) reset('complete');
        return run.lease.finish(run.reason ?? 'complete');
      })
      .catch(ignore);
  }

  function show(run: Run, result: VoiceCommandResult) {
    if (!isCurrent(run)) return;
    run.isOwed = !run.scope.isOpen();
    change({ phase: 'result', result });
    if (!isOnScreen || tools.isCovered()) tools.tell(result);
  }

  const converse: Task = async (run, audioIsFree) => {
    const recording = await record(run, audioIsFree);
    if (typeof recording === 'string') return show(run, localResult(recording));
    const result = await ask(run, recording);
    show(run, result);
    if (result.replyAudioBase64) await playReply(run, result.replyAudioBase64);
  };

  async function record(
    run: Run,
    audioIsFree: Promise<unknown>,
  ): Promise<VoiceRecording | LocalVoiceStatus> {
    let recording: VoiceRecording | null = null;
    try {
      await audioIsFree;
      requireOwner(run);
      if (!(await requestMicrophone(run))) return 'PERMISSION_DENIED';
      requireOwner(run);
      await microphone.setMode(true);
      requireOwner(run);
      recording = await microphone.record(run.ending);
      requireOwner(run);
      await untilStopped(run);
      requireOwner(run);
      run.isOwed = true;
      change({ phase: 'processing' });
      await recording.stopAndUnloadAsync();
      if (!recording.getURI()) throw new Error('VOICE_RECORDING_FAILED');
      return recording;
    } catch {
      if (recording) await microphone.discard(recording);
      return 'RECORDING_FAILED';
    } finally {
      await microphone.setMode(false).catch(ignore);
    }
  }

  /** On Android the question sends the app to the background, which must not end who asked. */
  async function requestMicrophone(run: Run): Promise<boolean> {
    run.isAsking = true;
    const isGranted = await microphone.request().finally(async () => {
      await untilOpen(run);
      run.isAsking = false;
      follow();
    });
    if (isGranted && isCurrent(run) && !run.lease.isCurrent()) {
      // A wall panel took the audio back meanwhile.
      const lost = run.lease;
      run.lease = beginVoice();
      await lost.finish('superseded');
      await run.lease.ready;
    }
    return isGranted;
  }

  function untilOpen({ scope, ending }: Run): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(limit);
        stopWatching();
        resolve();
      };
      const limit = setTimeout(end, MAX_RETURN_MS);
      const stopWatching = tools.watchScope(() => scope.isOpen() && end());
      ending.signal.addEventListener('abort', end);
      if (scope.isOpen()) end();
    });
  }

  function untilStopped(run: Run): Promise<void> {
    return new Promise((resolve) => {
      change({ phase: 'recording' });
      const tick = setInterval(() => change({ elapsed: store.getSnapshot().elapsed + 1 }), TICK_MS);
      const limit = setTimeout(() => run.stopRecording(), MAX_RECORDING_MS);
      run.stopRecording = () => {
        clearInterval(tick);
        clearTimeout(limit);
        resolve();
      };
      run.ending.signal.addEventListener('abort', run.stopRecording);
    });
  }

  async function ask(run: Run, recording: VoiceRecording): Promise<VoiceCommandResult> {
    const uri = recording.getURI() ?? '';
    const file = { uri, ...audioFileForUri(uri, recording.getMimeType()) };
    const { sessionGeneration } = run.scope;
    try {
      return voiceResultOf(
        await tools.send(run.homePK, file, { signal: run.ending.signal, sessionGeneration }),
      );
    } catch {
      return localResult('NETWORK_ERROR');
    } finally {
      await microphone.discard(recording);
    }
  }

  async function playReply(run: Run, base64: string, audioIsFree?: Promise<unknown>) {
    let playback: VoiceReplyPlayback | null = null;
    try {
      await audioIsFree;
      requireOwner(run);
      if (!run.scope.isOpen()) throw new Error('VOICE_REPLY_UNHEARD');
      playback = await speaker.load(base64, run.ending);
      requireOwner(run);
      if (playback) await playToEnd(playback.sound, run.ending.signal);
    } catch {
      if (isCurrent(run)) change({ playbackError: true });
    } finally {
      if (playback) await speaker.release(playback);
    }
  }

  function follow() {
    if (!current) return;
    const { scope, isAsking, isOwed } = current;
    if (!scope.isSame() || !(isAsking || isOwed || scope.isOpen())) reset('invalidated');
    else if (store.getSnapshot().phase === 'result') current.isOwed = !scope.isOpen();
  }
  tools.watchScope(follow);

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    appear() {
      isOnScreen = true;
      return () => {
        isOnScreen = false;
        if (store.getSnapshot().phase !== 'processing') reset('invalidated');
      };
    },

    press(homePK) {
      const { phase } = store.getSnapshot();
      if (phase === 'recording') current?.stopRecording();
      if (phase !== 'idle' && phase !== 'result') return;
      store.publish({ ...IDLE, phase: 'preparing' });
      begin(homePK, converse);
    },

    replay() {
      const { result, playbackError } = store.getSnapshot();
      const base64 = result?.replyAudioBase64;
      if (!current || !base64 || !playbackError) return;
      change({ playbackError: false });
      begin(current.homePK, (run, audioIsFree) => playReply(run, base64, audioIsFree));
    },

    dismiss: () => reset('complete'),
  };
}

/** Rejects when the sound fails, or never starts: during a phone call Android keeps it silent. */
async function playToEnd(sound: AudioSound, signal: AbortSignal): Promise<void> {
  let silence: ReturnType<typeof setTimeout> | undefined;
  try {
    await new Promise<void>((resolve, reject) => {
      const fail = () => reject(new Error('VOICE_REPLY_FAILED'));
      const take = ({ isLoaded, error, didJustFinish }: AudioPlaybackStatus) => {
        clearTimeout(silence);
        if (!isLoaded || error) fail();
        else if (didJustFinish) resolve();
        else silence = setTimeout(fail, MAX_SILENCE_MS);
      };
      signal.addEventListener('abort', () => resolve());
      sound.setOnPlaybackStatusUpdate(take);
      sound.playAsync().then(take, fail);
    });
  } finally {
    clearTimeout(silence);
  }
}
