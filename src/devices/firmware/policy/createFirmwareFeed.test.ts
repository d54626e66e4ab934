import { expect, it, vi } from 'vitest';
import { UserWebSocketSubscriptions } from '../../../core/socket/subscriptions';
import type { UserWebSocketConnectionSnapshot } from '../../../core/socket/userWebsocket';
import { createFakeHome, createFakeScreen } from '../../fakeHome';
import { createFirmwareFeed } from './createFirmwareFeed';
import { createFirmwarePolicy } from './createFirmwarePolicy';

function setUp(needs_firmware_update: boolean | undefined = false) {
  const home = createFakeHome({ states: [{ value: 0 }], needs_firmware_update });
  const app = createFakeScreen();
  const messages = new UserWebSocketSubscriptions();
  const policy = createFirmwarePolicy();
  const refreshAll = vi.spyOn(policy, 'refreshAll').mockResolvedValue();
  const requestDetail = vi.fn(async () => ({ ok: true, data: home.listed }) as const);
  let onConnection = (_: UserWebSocketConnectionSnapshot) => {};
  const feed = createFirmwareFeed({
    policy,
    home: home.live,
    socket: {
      send: async () => ({ type: 'WS', ok: true }),
      subscribe: (command, pk, listener) => messages.subscribe(command, pk, listener),
      subscribeConnection(listener) {
        onConnection = listener;
        return () => undefined;
      },
    },
    foreground: app,
    session: { getSnapshot: () => ({ generation: 3 }) },
    requestDetail,
    requestMetadata: requestDetail,
    refreshHome: vi.fn(),
    onAmbiguous: vi.fn(),
  });
  return {
    policy,
    refreshAll,
    app,
    home,
    stop: feed.start(),
    connect: (connected: boolean) =>
      onConnection({ state: 'connected', connected, retryCount: 0, reason: null }),
    progress: (state: string) =>
      messages.publish('firmware_update', 12, { command: 'firmware_update', pk: 12, state }),
  };
}

it('knows from the home which devices to block, and follows their news', () => {
  const { policy, home } = setUp(true);
  expect(policy.isBlocked(12)).toBe(true);
  home.change({ needs_firmware_update: false });
  expect(policy.isBlocked(12)).toBe(false);
});

it('asks again after a reload, a reconnection and a return to the app', () => {
  const { refreshAll, home, connect, app } = setUp();
  expect(refreshAll).toHaveBeenCalledTimes(0);
  connect(true);
  connect(true);
  expect(refreshAll).toHaveBeenCalledTimes(1);
  home.change({ rssi: 5 });
  expect(refreshAll).toHaveBeenCalledTimes(1);
  home.beginLoad();
  home.load();
  expect(refreshAll).toHaveBeenCalledTimes(2);
  connect(false);
  connect(true);
  expect(refreshAll).toHaveBeenCalledTimes(3);
  app.show(false);
  app.show(true);
  expect(refreshAll).toHaveBeenCalledTimes(4);
});

it('loses sight of an update with the connection and in the background, not with a reload', () => {
  const { policy, home, progress, connect, app } = setUp(true);
  connect(true);
  home.beginLoad();
  progress('10%');
  home.load();
  expect(policy.getSnapshot(12).update).toMatchObject({ status: 'progress', report: '10%' });
  connect(false);
  expect(policy.getSnapshot(12).update.status).toBe('uncertain');
  progress('20%');
  app.show(false);
  expect(policy.getSnapshot(12).update.status).toBe('uncertain');
});

it('forgets the home when it is left, and hears nothing of it any more', () => {
  const { policy, home, stop } = setUp(true);
  home.live.show({ isShown: false, isConfirmed: false });
  home.change({ needs_firmware_update: true });
  expect(policy.isBlocked(12)).toBe(false);
  home.load();
  expect(policy.isBlocked(12)).toBe(true);
  stop();
  expect(policy.isBlocked(12)).toBe(false);
});
