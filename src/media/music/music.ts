import { createStore, type ReadableStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import type { MusicLibrary } from './createMusicLibrary';
import type { MusicPlayback } from './createMusicPlayback';

/** The music of this device, as its screens use it. */
export interface Music {
  readonly library: Omit<MusicLibrary, 'dispose'>;
  /** Tells of each moment of a playing track: select what you need. */
  readonly playback: Omit<MusicPlayback, 'setTracks' | 'scopeChanged' | 'beginVoice' | 'dispose'>;
  /** The voice assistant shows something where the small player would stand. */
  readonly voiceVisible: ReadableStore<boolean>;
}

const store = createStore<Music | null>(null);

/** Null where no music is: on phones, and until a wall panel shows a home. */
export const useMusic = () => useStore(store);

/** Returns the function that takes it back. */
export function offerMusic(music: Music): () => void {
  store.publish(music);
  return () => {
    if (store.getSnapshot() === music) store.publish(null);
  };
}
