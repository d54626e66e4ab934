import { createQueue } from '../../core/shapes/queue';
import { withTimeout } from '../../core/shapes/withTimeout';
import type { AudioSound } from '../audio/audioPlayback';
import { MusicError } from './musicResult';

const COMMAND_TIMEOUT_MS = 5000;

export interface HeldSound {
  readonly sound: AudioSound;
  readonly trackID: string;
  /** Commands run one after another, each with its own time limit. */
  command<T>(work: () => Promise<T>): Promise<T>;
  /** Unloads it when its last command has ended. A second call joins the first. */
  retire(): Promise<void>;
}

/** Unloads a sound that nobody waits for any more. */
export function silence(sound: AudioSound): void {
  sound.setOnPlaybackStatusUpdate(null);
  sound.unloadAsync().catch(() => undefined);
}

/** The loaded sounds, of which all but one are on their way out. */
export function createHeldSounds() {
  const leaving = new Set<Promise<void>>();

  function hold(sound: AudioSound, trackID: string): HeldSound {
    const commands = createQueue();
    let exit: Promise<void> | null = null;

    const command = <T>(work: () => Promise<T>) =>
      commands.run(() =>
        withTimeout(
          // A moment later: when the last command hung, its caller first gives the player up.
          Promise.resolve().then(work),
          COMMAND_TIMEOUT_MS,
          new MusicError('MUSIC_COMMAND_TIMEOUT'),
          // A player that wakes up after it was given up must not sound on.
          () => exit && silence(sound),
        ),
      );

    async function leave(): Promise<void> {
      sound.setOnPlaybackStatusUpdate(null);
      await command(() => sound.unloadAsync());
    }

    function retire(): Promise<void> {
      if (exit) return exit;
      const own = leave().finally(() => leaving.delete(own));
      own.catch(() => silence(sound));
      leaving.add(own);
      exit = own;
      return own;
    }
    return { sound, trackID, command, retire };
  }

  return {
    hold,
    /** Rejects when one of them would not go. */
    allGone: () => Promise.all(leaving),
  };
}
