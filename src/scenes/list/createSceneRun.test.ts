import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createLiveHome } from '../../core/family/liveHome';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import type { UserWebSocketSendResult } from '../../core/socket/sending';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { readScene, type Scene } from '../model/scene';
import { createSceneRun, runScene } from './createSceneRun';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const SCENE = readScene({ pk: 4, name: 'Good night', actions: [{ pk: 1, channel: 70 }] })!;
const SENT: UserWebSocketSendResult = { type: 'WS', ok: true };

/** A home with the lamp that the scene drives. */
function setUp() {
  const home = createLiveHome();
  const panel = createPanelRuntime(home);
  const channels = (version: number) => [{ pk: 70, index: 0, version, data: {} }];
  const device = { pk: 7, device_id: 'lamp', channels: channels(1) };
  const registrations = [{ pk: 7, name: 'Lamp', device }];
  const zones = [{ pk: 1, name: 'Hall', registrations }];
  home.takeHome({ pk: 1, name: 'Home', zones }, home.moment());
  home.show({ isShown: true, isConfirmed: true });
  const socket = { send: vi.fn(async () => SENT), hasArrived: vi.fn(async () => true) };
  const onSilent = vi.fn();
  return {
    home,
    panel,
    socket,
    onSilent,
    run: () => runScene(SCENE, { socket, home, panel, onSilent }),
    report: (version: number) =>
      home.takeReport({ pk: 7, device: { channels: channels(version) } }),
  };
}

describe('a scene', () => {
  it.each<[string, UserWebSocketSendResult, boolean, PlainTextKey | null]>([
    ['has arrived', SENT, true, null],
    ['was swallowed by a dead line', SENT, false, 'scenes.manualRunUnanswered'],
    [
      'never left',
      { type: 'Unavailable', ok: false, reason: 'not-connected' },
      true,
      'scenes.manualRunUnavailable',
    ],
  ])('that %s is told as that, and sent once', async (_, result, hasArrived, text) => {
    const { run, socket } = setUp();
    socket.send.mockResolvedValue(result);
    socket.hasArrived.mockResolvedValue(hasArrived);
    const failure = text && { ok: false, data: { error: i18n.t(text) } };
    expect(await run()).toMatchObject(failure ?? { ok: true });
    expect(socket.send).toHaveBeenCalledOnce();
  });

  it('tells when none of its devices reports: it may be gone', async () => {
    const { run, report, onSilent } = setUp();
    await run();
    report(2);
    vi.advanceTimersByTime(5000);
    expect(onSilent).not.toHaveBeenCalled();
    await run();
    // What a device answers to a question tells nothing new.
    report(2);
    vi.advanceTimersByTime(5000);
    expect(onSilent).toHaveBeenCalledOnce();
  });

  it('waits while a wall panel checks its home', async () => {
    const { run, home, panel, socket } = setUp();
    panel.publish({ validating: true });
    home.show({ isShown: true, isConfirmed: false });
    const running = run();
    await vi.advanceTimersByTimeAsync(400);
    expect(socket.send).not.toHaveBeenCalled();
    home.show({ isShown: true, isConfirmed: true });
    expect(await running).toMatchObject({ ok: true });
  });
});

it('the button rests until the request has arrived and 1200 ms longer', async () => {
  let answer = (_: { ok: boolean }) => {};
  const request = vi.fn(
    (_: Scene) => new Promise<{ ok: boolean }>((resolve) => (answer = resolve)),
  );
  const button = createSceneRun(request);
  const press = button.launchScene(SCENE);
  void button.launchScene(SCENE);
  expect([button.getSnapshot(), request.mock.calls.length]).toEqual(['requested', 1]);
  answer({ ok: true });
  await press;
  vi.advanceTimersByTime(1199);
  expect(button.getSnapshot()).toBe('sent');
  vi.advanceTimersByTime(1);
  expect(button.getSnapshot()).toBeNull();

  const next = button.launchScene(SCENE);
  answer({ ok: false });
  await next;
  expect(button.getSnapshot()).toBeNull();
});
