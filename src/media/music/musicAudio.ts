import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';

/** The audio, lent to the voice assistant: the music waits until the last lease has ended. */
export interface VoiceLease {
  /** Resolves once the music is silent. Rejects when voice may not use the audio now. */
  readonly ready: Promise<void>;
  isCurrent(): boolean;
  /** The music plays on only after "complete". Further calls change nothing. */
  finish(reason?: 'complete' | 'superseded' | 'invalidated'): Promise<unknown>;
}

/** A place that shows the voice assistant. While it does, the small player of the tab bar steps aside. */
export interface VoiceView {
  setVisible(visible: boolean): void;
  dispose(): void;
}

export interface MusicAudio {
  beginVoice(): VoiceLease;
  registerPresentation(): VoiceView;
}

const freeLease: VoiceLease = {
  ready: Promise.resolve(),
  isCurrent: () => true,
  finish: () => Promise.resolve(),
};
const unseen: VoiceView = { setVisible: () => undefined, dispose: () => undefined };

/** On a phone nothing else of this app plays: voice has the audio for itself. */
const free: MusicAudio = { beginVoice: () => freeLease, registerPresentation: () => unseen };

const store = createStore(free);

export const useMusicAudio = () => useStore(store);

/** Borrows the audio from whoever has it now: a wall panel's music comes after the first screen. */
export const beginVoice = () => store.getSnapshot().beginVoice();

/** From now on the music lends the audio. Returns the function that ends it. */
export function takeAudio(audio: MusicAudio): () => void {
  store.publish(audio);
  return () => {
    if (store.getSnapshot() === audio) store.publish(free);
  };
}
