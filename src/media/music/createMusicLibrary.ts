import { createStore } from '../../core/shapes/store';
import type { AudioAccess, AudioFiles, AudioPage } from '../../platform/audioFiles';
import { type MusicTrack, normalizeMusicAsset, sortMusicTracks } from './musicTrack';

export const MUSIC_PAGE_SIZE = 100;
export const MUSIC_SCAN_TIMEOUT_MS = 20_000;

export interface MusicLibraryState {
  readonly phase: 'idle' | 'checking' | 'scanning' | 'permission' | 'ready' | 'error';
  /** The tracks of the last complete scan. They stay through later checks and failures. */
  readonly tracks: readonly MusicTrack[];
  /** Whether the system would still show its question for the permission. */
  readonly canAskAgain: boolean;
  readonly error: { readonly code: 'SCAN_TIMEOUT' | 'SCAN_FAILED' } | null;
}

export const EMPTY_LIBRARY: MusicLibraryState = {
  phase: 'idle',
  tracks: [],
  canAskAgain: false,
  error: null,
};

export type MusicScanResult =
  | { ok: true; tracks: readonly MusicTrack[] }
  | {
      ok: false;
      error: { code: 'PANEL_POLICY_DENIED' | 'CANCELLED' | 'PERMISSION_DENIED' | 'SCAN_FAILED' };
    };

export interface MusicScanOptions {
  /** Shows the system's question where the permission is missing. */
  requestPermission?: boolean;
  /** Reads the files again also when they are known. */
  refresh?: boolean;
}

/** "paused": the panel slept or left the foreground, which the system's own question does too. */
export type ScanCancelReason = 'cancelled' | 'paused' | 'timeout' | 'blurred' | 'unmounted';

interface Options {
  files: AudioFiles;
  /** Whether music may be used now. */
  canScan: () => boolean;
  /** Resolves when music may be used again, or never will be. */
  untilUsable: () => Promise<void>;
  getLocale: () => string;
}

interface Scan {
  /** What a cancelled scan goes back to. */
  readonly before: MusicLibraryState;
  /** Rejects when the scan is cancelled, so that no step holds it up. */
  readonly stopped: Promise<never>;
  readonly stop: (reason: Error) => void;
  isAsking: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

const STOPPED = new Error('MUSIC_SCAN_CANCELLED');
const failed = (code: (MusicScanResult & { ok: false })['error']['code']): MusicScanResult => ({
  ok: false,
  error: { code },
});

/** Finds the music on this device. One scan at a time; a second call joins it. */
export function createMusicLibrary({ files, canScan, untilUsable, getLocale }: Options) {
  const store = createStore<MusicLibraryState>(EMPTY_LIBRARY);
  let running: Scan | null = null;
  let latest = Promise.resolve(failed('CANCELLED'));
  let isDisposed = false;

  const isUsable = () => !isDisposed && canScan();

  function publish(change: Partial<MusicLibraryState>): void {
    if (!isDisposed) store.publish({ ...store.getSnapshot(), ...change });
  }

  /** Runs one step of a scan, and gives up when the scan ended meanwhile. */
  async function step<T>(scan: Scan, work: () => Promise<T>): Promise<T> {
    if (scan !== running || !isUsable()) throw STOPPED;
    const result = await Promise.race([work(), scan.stopped]);
    if (scan !== running || !isUsable()) throw STOPPED;
    return result;
  }

  function watchTime(scan: Scan): void {
    clearTimeout(scan.timer);
    scan.timer = setTimeout(() => scan === running && cancel('timeout'), MUSIC_SCAN_TIMEOUT_MS);
  }

  /** The question takes as long as people need for it, and sends the app to the background. */
  async function ask(scan: Scan): Promise<AudioAccess> {
    scan.isAsking = true;
    clearTimeout(scan.timer);
    const access = await Promise.race([files.requestAccess(), scan.stopped]);
    await Promise.race([untilUsable(), scan.stopped]);
    scan.isAsking = false;
    watchTime(scan);
    return access;
  }

  async function read(scan: Scan, options: MusicScanOptions): Promise<MusicScanResult> {
    const { requestPermission = false, refresh = true } = options;
    let access = await step(scan, () => files.getAccess());
    if (!access.granted && requestPermission && access.canAskAgain) access = await ask(scan);
    if (!access.granted) {
      publish({ phase: 'permission', tracks: [], canAskAgain: access.canAskAgain, error: null });
      return failed('PERMISSION_DENIED');
    }
    if (refresh || scan.before.phase !== 'ready') {
      publish({ phase: 'scanning', canAskAgain: true });
      const tracks = await readTracks(scan);
      publish({ tracks: sortMusicTracks(tracks, getLocale()) });
    }
    publish({ phase: 'ready', canAskAgain: true, error: null });
    return { ok: true, tracks: store.getSnapshot().tracks };
  }

  async function readTracks(scan: Scan): Promise<MusicTrack[]> {
    const found = new Map<string, MusicTrack>();
    const places = new Set<string | null>();
    let from: string | null = null;
    do {
      const start: string | null = from;
      // A reader that sends back to where it was would never end.
      if (places.has(start)) throw new Error('MUSIC_CURSOR_INVALID');
      places.add(start);
      const page: AudioPage = await step(scan, () => files.readPage(MUSIC_PAGE_SIZE, start));
      for (const file of page.files) {
        const track = normalizeMusicAsset(file);
        if (track && !found.has(track.id)) found.set(track.id, track);
      }
      from = page.next;
    } while (from !== null);
    return [...found.values()];
  }

  async function run(scan: Scan, options: MusicScanOptions): Promise<MusicScanResult> {
    try {
      return await read(scan, options);
    } catch (error) {
      if (scan !== running) return failed('CANCELLED');
      if (error === STOPPED) {
        cancel('cancelled');
        return failed('CANCELLED');
      }
      publish({ phase: 'error', error: { code: 'SCAN_FAILED' } });
      return failed('SCAN_FAILED');
    } finally {
      clearTimeout(scan.timer);
      if (scan === running) running = null;
    }
  }

  function scan(options: MusicScanOptions = {}): Promise<MusicScanResult> {
    if (!isUsable()) return Promise.resolve(failed('PANEL_POLICY_DENIED'));
    if (running) return latest;
    let stop: Scan['stop'] = () => undefined;
    const stopped = new Promise<never>((_, reject) => (stop = reject));
    stopped.catch(() => undefined);
    const own: Scan = { before: store.getSnapshot(), stopped, stop, isAsking: false };
    running = own;
    watchTime(own);
    publish({ phase: 'checking', error: null });
    latest = run(own, options);
    return latest;
  }

  /** What was known before the scan shows again, except after a time-out. */
  function cancel(reason: ScanCancelReason = 'cancelled'): void {
    const own = running;
    if (!own || (own.isAsking && reason === 'paused')) return;
    running = null;
    clearTimeout(own.timer);
    own.stop(STOPPED);
    if (reason === 'timeout' && isUsable()) {
      publish({ phase: 'error', error: { code: 'SCAN_TIMEOUT' } });
    } else {
      const { phase, canAskAgain, error } = own.before;
      publish({ phase, canAskAgain, error });
    }
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    scan,
    cancel,
    dispose(): void {
      cancel();
      isDisposed = true;
    },
  };
}

export type MusicLibrary = ReturnType<typeof createMusicLibrary>;
