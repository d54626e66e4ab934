/*
 * Drives the font loader on fake timers through a timeout, a load by hand and a retry by itself,
 * so minutes of waiting pass at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createFontLoader } from './fontLoader';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('gives up after its time limit, and a retry counts alone', async () => {
  let finish = () => {};
  const loadFont = vi
    .fn<() => Promise<void>>()
    .mockReturnValueOnce(new Promise((resolve) => (finish = resolve)))
    .mockReturnValueOnce(new Promise(() => {}));
  const font = createFontLoader(loadFont);
  const first = font.load();
  await vi.advanceTimersByTimeAsync(8000);
  await first;
  expect(font.getSnapshot()).toMatchObject({ status: 'error', error: { message: 'FONT_TIMEOUT' } });
  void font.load();
  // The first font arrives only now, after its attempt has timed out; the second is still pending,
  // so the state must stay at loading.
  finish();
  await vi.advanceTimersByTimeAsync(1);
  expect(font.getSnapshot().status).toBe('loading');
});

it('is tried again by itself, and the screen says nothing of that', async () => {
  const loadFont = vi.fn(async () => {});
  loadFont.mockRejectedValueOnce(new Error('offline'));
  const font = createFontLoader(loadFont);
  await font.load();
  const seen: string[] = [];
  font.subscribe(({ status }) => seen.push(status));
  await vi.advanceTimersByTimeAsync(5000);
  // Neither loading nor a second error was published on the way: the retry shows only its success.
  expect(seen).toEqual(['ready']);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(loadFont).toHaveBeenCalledTimes(2);
});
