import type { VoiceLease } from './musicAudio';
import { MusicError, type MusicResult, OK } from './musicResult';

interface Lease {
  /** False once the panel had to take the audio away. */
  isValid: boolean;
  readonly release: () => void;
}

interface Options {
  /** The voice assistant may use the audio now. */
  canUseVoice: () => boolean;
  /** Keeps the panel awake until the returned function is called. */
  acquireIdleBlock: (reason: string) => () => void;
  /** Whether the music would sound if nobody else had the audio. */
  isMusicWanted: () => boolean;
  /** Called when the voice assistant has taken the audio. */
  onTaken: () => void;
  pauseMusic: () => Promise<void>;
  /** Resolves once no track sounds any more. Rejects when one would not go. */
  untilSilent: () => Promise<unknown>;
  /** Called when the audio belongs to the music again. */
  giveBack: (mayPlayOn: boolean) => Promise<MusicResult>;
}

/**
 * Who has the audio: the music, unless the voice assistant has a lease. A newer spoken command may
 * begin its own before the last one has ended.
 */
export function createVoiceLeases(options: Options) {
  const { canUseVoice, acquireIdleBlock } = options;
  const leases = new Set<Lease>();
  /** The music plays on after the voice assistant, unless somebody changes something meanwhile. */
  let willResume = false;
  let isDisposed = false;

  return {
    hasAudio: () => leases.size > 0,

    /** Somebody changed the music: after the voice assistant it does what they wanted, and nothing else. */
    forgetMusic(): void {
      willResume = false;
    },

    /** Pauses the music: the microphone would hear it, and the spoken answer would drown in it. */
    begin(): VoiceLease {
      if (leases.size === 0) willResume = options.isMusicWanted();
      const isValid = !isDisposed && canUseVoice();
      const lease: Lease = { isValid, release: isValid ? acquireIdleBlock('voice') : () => {} };
      const isLent = () => lease.isValid && leases.has(lease) && canUseVoice();
      leases.add(lease);
      options.onTaken();

      async function clearTheAir(): Promise<void> {
        if (isLent()) await options.pauseMusic();
        await options.untilSilent();
        if (!isLent()) throw new MusicError('MUSIC_UNAVAILABLE');
      }
      const ready = clearTheAir();
      ready.catch(() => {
        // A lease that a newer spoken command has replaced says nothing about the music.
        if (leases.has(lease)) willResume = false;
        lease.isValid = false;
      });
      return {
        ready,
        isCurrent: isLent,
        async finish(reason = 'complete') {
          if (!leases.delete(lease)) return OK;
          lease.release();
          if (reason === 'invalidated') willResume = false;
          if (leases.size > 0 || isDisposed) return OK;
          const mayPlayOn = willResume && reason === 'complete' && lease.isValid;
          willResume = false;
          return options.giveBack(mayPlayOn);
        },
      };
    },

    /** The panel, its home or its session changed. */
    scopeChanged(): void {
      if (!canUseVoice()) for (const lease of leases) lease.isValid = false;
    },

    dispose(): void {
      isDisposed = true;
      for (const lease of leases) lease.release();
      leases.clear();
    },
  };
}
