import type { PanelIdleController } from '../../core/panel/panelContexts';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { sessionStore } from '../../core/session/sessionStore';
import { until } from '../../core/shapes/until';
import { i18n } from '../../i18n/i18n';
import { audioFiles } from '../../platform/audioFiles';
import { createAudioPlayback } from '../audio/audioPlayback';
import { createMusicLibrary } from './createMusicLibrary';
import { createMusicPlayback } from './createMusicPlayback';
import { createVoiceViews } from './createVoiceViews';
import { musicCanUse, musicOwnerCurrent, type MusicScope, voiceCanUse } from './musicScope';

/** Library and player for the home that the panel shows now; another home gets its own. */
export function createMusic(idle: PanelIdleController | null) {
  const scope: MusicScope = {
    ...panelRuntime.capture(),
    homeID: panelRuntime.getSnapshot().config?.homeID ?? null,
  };
  const holds = (rule: typeof musicCanUse) => () =>
    rule(panelRuntime.getSnapshot(), sessionStore.getSnapshot(), scope);
  const canUse = holds(musicCanUse);
  const ownerCurrent = holds(musicOwnerCurrent);

  const library = createMusicLibrary({
    files: audioFiles,
    canScan: canUse,
    untilUsable: () => until(panelRuntime, () => canUse() || !ownerCurrent()),
    getLocale: () => i18n.locale,
  });
  const playback = createMusicPlayback({
    createSound: ({ uri }, options, control) => createAudioPlayback({ uri }, options, control),
    ownerCurrent,
    canUse,
    canUseVoice: holds(voiceCanUse),
    acquireIdleBlock: (reason) => idle?.acquireBlock(reason) ?? (() => undefined),
  });
  const voiceViews = createVoiceViews();

  function followPanel(): void {
    if (!canUse()) library.cancel(ownerCurrent() ? 'paused' : 'cancelled');
    playback.scopeChanged();
  }
  let handedOver = library.getSnapshot().tracks;
  function handTracksOver(): void {
    const { tracks } = library.getSnapshot();
    if (tracks !== handedOver) playback.setTracks(tracks);
    handedOver = tracks;
  }

  return {
    music: { library, playback, voiceVisible: voiceViews.visible },
    audio: { beginVoice: playback.beginVoice, registerPresentation: voiceViews.register },

    /** Returns the function that ends it all. */
    start: (): (() => void) => {
      followPanel();
      const stops = [
        library.subscribe(handTracksOver),
        panelRuntime.subscribe(followPanel),
        sessionStore.subscribe(followPanel),
      ];
      return () => {
        stops.forEach((stop) => stop());
        library.dispose();
        void playback.dispose();
      };
    },
  };
}
