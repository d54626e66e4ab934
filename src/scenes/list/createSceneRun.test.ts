import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { UserWebSocketSendResult } from '../../core/socket/sending';
import { createSceneRun } from './createSceneRun';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('holds the button while the request leaves and 1200 ms longer', async () => {
  const send = vi.fn(async (): Promise<UserWebSocketSendResult> => ({ type: 'WS', ok: true }));
  const run = createSceneRun(4, send);
  const leaving = run.launchScene();
  expect(run.getSnapshot()).toBe('requested');
  await leaving;
  vi.advanceTimersByTime(1199);
  await run.launchScene();
  expect([run.getSnapshot(), send.mock.calls.length]).toEqual(['sent', 1]);
  vi.advanceTimersByTime(1);
  expect(run.getSnapshot()).toBeNull();
});

it('can be tried again at once when nothing was sent', async () => {
  const send = vi.fn((): Promise<UserWebSocketSendResult> => Promise.reject(new Error('broken')));
  const run = createSceneRun(4, send);
  await run.launchScene();
  expect(run.getSnapshot()).toBe('failed');
  send.mockResolvedValue({ type: 'Unavailable', ok: false, reason: 'not-connected' });
  await run.launchScene();
  expect([run.getSnapshot(), send.mock.calls.length]).toEqual(['failed', 2]);
});

it('says nothing of a request whose card has gone', async () => {
  const run = createSceneRun(4, async () => ({ type: 'WS', ok: true }));
  const leave = run.attach();
  const leaving = run.launchScene();
  leave();
  await leaving;
  expect([run.getSnapshot(), vi.getTimerCount()]).toEqual([null, 0]);
});
