import {
  AudioModule,
  RecordingPresets,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';

/** One recording from the microphone, into a file of the cache folder. */
export interface AudioRecorder {
  prepare: () => Promise<void>;
  /** Tells whether it is recording now. */
  record: () => boolean;
  stop: () => Promise<void>;
  getURI: () => string | null;
  getMimeType: () => string;
  /** Lets the microphone go. Nothing else may be called after it. */
  release: () => void;
}

/** Asks the user where the system has no answer yet. */
export async function requestMicrophone(): Promise<boolean> {
  const { granted } = await requestRecordingPermissionsAsync();
  return granted;
}

/** How the app sounds beside others. On iPhones only one that may record can use the microphone. */
export const setAudioMode = (allowsRecording: boolean): Promise<void> =>
  setAudioModeAsync({
    allowsRecording,
    playsInSilentMode: true,
    shouldPlayInBackground: false,
    shouldRouteThroughEarpiece: false,
    interruptionMode: 'duckOthers',
  });

export function openAudioRecorder(): AudioRecorder {
  const { android, ios: _ios, web: _web, ...common } = RecordingPresets.HIGH_QUALITY!;
  const recorder = new AudioModule.AudioRecorder({ ...common, ...android });
  return {
    prepare: () => recorder.prepareToRecordAsync(),
    record() {
      if (!recorder.getStatus().canRecord) return false;
      recorder.record();
      return recorder.isRecording;
    },
    stop: () => recorder.stop(),
    getURI: () => recorder.uri || null,
    getMimeType: () => 'audio/mp4',
    release: () => recorder.release(),
  };
}
