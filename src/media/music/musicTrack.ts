import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { matchesSearchText } from '../../i18n/searchText';
import type { AudioFile } from '../../platform/audioFiles';

export interface MusicTrack {
  readonly id: string;
  readonly title: string;
  readonly uri: string;
  /** In seconds; 0 when unknown. */
  readonly duration: number;
}

/** What the player can open. */
export const SUPPORTED_MUSIC_EXTENSION = /\.(?:mp3|m4a|aac|wav|flac)$/i;
/** Files of this device, and what somebody chose in a browser. */
const PLAYABLE_ADDRESS = /^(?:(?:file|content):\/\/|blob:)/i;

/** Null for a file that is no music. */
export function normalizeMusicAsset(file: AudioFile): MusicTrack | null {
  const { id, filename, uri, duration } = file;
  if (!id.trim() || !SUPPORTED_MUSIC_EXTENSION.test(filename) || !PLAYABLE_ADDRESS.test(uri)) {
    return null;
  }
  const title = filename
    .replace(SUPPORTED_MUSIC_EXTENSION, '')
    .replace(/[\s_]+/g, ' ')
    .trim();
  if (!title) return null;
  return { id, title, uri, duration: Number.isFinite(duration) && duration > 0 ? duration : 0 };
}

/** As people of the language look for titles: "2" stands before "10". */
export function sortMusicTracks(tracks: readonly MusicTrack[], locale: string): MusicTrack[] {
  const { compare } = new Intl.Collator(locale, { numeric: true, sensitivity: 'base' });
  return [...tracks].sort(
    (a, b) => compare(a.title, b.title) || (a.id < b.id ? -1 : Number(a.id > b.id)),
  );
}

export const filterMusicTracks = (tracks: readonly MusicTrack[], query: string) =>
  query.trim() ? tracks.filter(({ title }) => matchesSearchText(title, query)) : tracks;

/** "03:07", and "1:02:03" from one hour on. */
export function formatMusicTime(millis: number, locale = i18n.locale): string {
  const seconds = Number.isFinite(millis) ? Math.max(0, Math.floor(millis / 1000)) : 0;
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60];
  const text = parts.map((part) => String(part).padStart(2, '0')).join(':');
  const hours = Math.floor(seconds / 3600);
  return localizeDigits(hours > 0 ? `${hours}:${text}` : text, locale);
}
