import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AudioFile, AudioFiles } from '../../platform/audioFiles';
import { createMusicLibrary, MUSIC_SCAN_TIMEOUT_MS } from './createMusicLibrary';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const file = (id: string, filename: string, uri = `content://media/${id}`): AudioFile => ({
  id,
  filename,
  uri,
  duration: 187,
});

function setUp(pages: AudioFile[][] = [[file('1', 'My_Song.MP3')]]) {
  const panel = { isInUse: true, access: { granted: true, canAskAgain: true }, ends: true };
  let wake: () => void = () => undefined;
  const files = {
    getAccess: vi.fn(async () => panel.access),
    requestAccess: vi.fn(async () => ({ granted: true, canAskAgain: true })),
    readPage: vi.fn<AudioFiles['readPage']>(async (_, from) => {
      const at = Number(from ?? 0);
      return { files: pages[at] ?? [], next: at + 1 < pages.length ? String(at + 1) : null };
    }),
  };
  const library = createMusicLibrary({
    files,
    canScan: () => panel.isInUse,
    untilUsable: () => new Promise((resolve) => (panel.isInUse ? resolve() : (wake = resolve))),
    getLocale: () => 'en',
  });
  return {
    panel,
    files,
    library,
    wake() {
      panel.isInUse = true;
      wake();
    },
    /** Phase, titles and error. */
    state() {
      const { phase, tracks, error } = library.getSnapshot();
      return [phase, tracks.map(({ title }) => title), error?.code];
    },
  };
}

it('finds what can be played, each once, sorted as people look for it', async () => {
  const { library, state } = setUp([
    [file('1', 'Track 10.mp3'), file('2', 'notes.ogg'), file('3', '.mp3')],
    [file('1', 'Track 10.mp3'), file('4', 'a_b_ c.flac'), file('5', 'track 2.wav')],
    [file('6', 'stream.mp3', 'https://example.org/stream.mp3')],
  ]);
  await expect(library.scan()).resolves.toMatchObject({ ok: true });
  expect(state()).toEqual(['ready', ['a b c', 'track 2', 'Track 10'], undefined]);
});

it('reads the files once for two who ask, and not again for a mere check', async () => {
  const { library, files } = setUp();
  await Promise.all([library.scan(), library.scan()]);
  await library.scan({ refresh: false });
  expect(files.readPage).toHaveBeenCalledTimes(1);
});

it('asks for the permission only when told to, and only while the system still asks', async () => {
  const { library, files, panel, state } = setUp();
  panel.access = { granted: false, canAskAgain: true };
  await library.scan();
  expect([state()[0], files.requestAccess.mock.calls.length]).toEqual(['permission', 0]);
  panel.access = { granted: false, canAskAgain: false };
  await library.scan({ requestPermission: true });
  expect([state()[0], files.requestAccess.mock.calls.length]).toEqual(['permission', 0]);
  expect(library.getSnapshot().canAskAgain).toBe(false);
});

it('is not put off by the question for the permission, however long it stands there', async () => {
  const { library, files, panel, state, wake } = setUp();
  panel.access = { granted: false, canAskAgain: true };
  files.requestAccess.mockImplementation(async () => {
    // The question lies over the app, which is in the background for that long.
    panel.isInUse = false;
    library.cancel('paused');
    await new Promise((resolve) => setTimeout(resolve, 2 * MUSIC_SCAN_TIMEOUT_MS));
    return { granted: true, canAskAgain: true };
  });
  const scan = library.scan({ requestPermission: true });
  await vi.advanceTimersByTimeAsync(2 * MUSIC_SCAN_TIMEOUT_MS);
  expect(state()[0]).toBe('checking');
  wake();
  await expect(scan).resolves.toMatchObject({ ok: true });
  expect(state()).toEqual(['ready', ['My Song'], undefined]);
});

it('shows what it knew before when a scan is cancelled, and a time-out as one', async () => {
  const { library, files, panel, state } = setUp();
  await library.scan();
  files.readPage.mockReturnValue(new Promise(() => undefined));
  const cancelled = library.scan();
  await vi.advanceTimersByTimeAsync(1);
  library.cancel();
  await expect(cancelled).resolves.toEqual({ ok: false, error: { code: 'CANCELLED' } });
  expect(state()).toEqual(['ready', ['My Song'], undefined]);

  void library.scan();
  await vi.advanceTimersByTimeAsync(MUSIC_SCAN_TIMEOUT_MS);
  expect(state()).toEqual(['error', ['My Song'], 'SCAN_TIMEOUT']);

  void library.scan();
  await vi.advanceTimersByTimeAsync(1);
  panel.isInUse = false;
  await vi.advanceTimersByTimeAsync(MUSIC_SCAN_TIMEOUT_MS);
  expect(state()).toEqual(['error', ['My Song'], 'SCAN_TIMEOUT']);
  await expect(library.scan()).resolves.toEqual({
    ok: false,
    error: { code: 'PANEL_POLICY_DENIED' },
  });
});

it('ends where the reader goes round in circles', async () => {
  const { library, files, state } = setUp();
  files.readPage.mockResolvedValue({ files: [], next: '1' });
  await library.scan();
  expect(state()).toEqual(['error', [], 'SCAN_FAILED']);
});
