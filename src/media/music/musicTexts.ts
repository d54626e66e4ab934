import { i18n } from '../../i18n/i18n';
import type { MusicPlaybackState } from './createMusicPlayback';

/** What the selected track does. */
export function playbackStatus({
  phase,
  interrupted,
}: Pick<MusicPlaybackState, 'phase' | 'interrupted'>): string {
  if (interrupted) return i18n.t('music.pausedForVoice');
  if (phase === 'loading') return i18n.t('music.loadingTrack');
  if (phase === 'error') return i18n.t('music.playbackError');
  return i18n.t(phase === 'playing' ? 'music.playing' : 'music.paused');
}
