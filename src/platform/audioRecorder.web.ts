import type * as native from './audioRecorder';

export type { AudioRecorder } from './audioRecorder';

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: true });
const close = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop());

export const requestMicrophone: typeof native.requestMicrophone = async () => {
  try {
    close(await openMicrophone());
    return true;
  } catch (error) {
    // Whatever else went wrong, a missing microphone for one, is no refusal.
    return !(error instanceof DOMException && error.name === 'NotAllowedError');
  }
};

export const setAudioMode: typeof native.setAudioMode = () => Promise.resolve();

/** The first that the browser can write. */
const TYPES = ['audio/webm', 'audio/mp4'];

/** expo-audio leaves the microphone open here when a recording never starts. */
export const openAudioRecorder: typeof native.openAudioRecorder = () => {
  let stream: MediaStream | null = null;
  let recorder: MediaRecorder | null = null;
  let recorded: Promise<Blob> | null = null;
  let uri: string | null = null;
  return {
    async prepare() {
      stream = await openMicrophone();
      const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type));
      recorder = new MediaRecorder(stream, { mimeType });
    },
    record() {
      const started = recorder;
      if (!started) return false;
      // It also stops by itself, when somebody pulls the microphone out.
      recorded = new Promise((resolve) => {
        started.addEventListener('dataavailable', ({ data }) => resolve(data), { once: true });
      });
      started.start();
      return started.state === 'recording';
    },
    async stop() {
      if (recorder?.state === 'recording') recorder.stop();
      if (recorded) uri = URL.createObjectURL(await recorded);
    },
    getURI: () => uri,
    getMimeType: () => recorder?.mimeType ?? '',
    release: () => {
      if (stream) close(stream);
    },
  };
};
