import { expect, it, vi } from 'vitest';
import { createFamilySelectionState, type FamilySelection } from '../../../core/family/selection';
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
  let selection: FamilySelection = createFamilySelectionState();
  const feed = createFirmwareFeed({
    policy,
    socket: {
      send: async () => ({ type: 'WS', ok: true }),
      subscribe: (command, pk, listener) => messages.subscribe(command, pk, listener),
      subscribeConnection(listener) {
        onConnection = listener;
        return () => undefined;
      },
    },
    foreground: app,
    session: { getSnapshot: () => ({ generation: 3, status: 'authenticated' }) },
    selection: () => selection,
    requestDetail,
    requestMetadata: requestDetail,
    refreshHome: vi.fn(),
    onAmbiguous: vi.fn(),
  });
  return {
    policy,
    refreshAll,
    app,
    feed,
    select(fields: Partial<FamilySelection>) {
      selection = { ...selection, selectedFamily: home.family(), ...fields };
      feed.update(selection);
    },
    connect: (connected: boolean) =>
      onConnection({ state: 'connected', connected, retryCount: 0, reason: null }),
    report: (fields: object) => {
      const device = { ...home.listed.device, ...fields };
      messages.publish('new_state', 12, {
        command: 'new_state',
        registration: { pk: 12, device },
      });
    },
    progress: (state: string) =>
      messages.publish('firmware_update', 12, { command: 'firmware_update', pk: 12, state }),
  };
}

it('knows from the list and the reports which devices to block', () => {
  const { policy, select, report } = setUp(true);
  select({ status: 'refreshing' });
  expect(policy.isBlocked(12)).toBe(false);
  select({ status: 'ready' });
  expect(policy.isBlocked(12)).toBe(true);
  report({ needs_firmware_update: false });
  select({ status: 'ready', generation: 5 });
  expect(policy.isBlocked(12)).toBe(false);
});

it('asks again after a reload, a reconnection and a return to the app', () => {
  const { refreshAll, select, connect, app } = setUp();
  select({ status: 'ready' });
  expect(refreshAll).toHaveBeenCalledTimes(0);
  connect(true);
  connect(true);
  expect(refreshAll).toHaveBeenCalledTimes(1);
  select({ status: 'ready', generation: 2 });
  expect(refreshAll).toHaveBeenCalledTimes(2);
  connect(false);
  connect(true);
  expect(refreshAll).toHaveBeenCalledTimes(3);
  app.show(false);
  app.show(true);
  expect(refreshAll).toHaveBeenCalledTimes(4);
});

it('loses sight of an update with the connection and in the background, not with a reload', () => {
  const { policy, select, progress, connect, app } = setUp(true);
  select({ status: 'ready' });
  connect(true);
  select({ status: 'refreshing', generation: 2 });
  progress('10%');
  select({ status: 'ready', generation: 2 });
  expect(policy.getSnapshot(12).update).toMatchObject({ status: 'progress', report: '10%' });
  connect(false);
  expect(policy.getSnapshot(12).update.status).toBe('uncertain');
  progress('20%');
  app.show(false);
  expect(policy.getSnapshot(12).update.status).toBe('uncertain');
});

it('forgets the home when it is left, and hears nothing of it any more', () => {
  const { policy, select, report, feed } = setUp(true);
  select({ status: 'ready' });
  select({ status: 'switching', selectedFamily: null });
  report({ needs_firmware_update: true });
  expect(policy.isBlocked(12)).toBe(false);
  select({ status: 'ready' });
  expect(policy.isBlocked(12)).toBe(true);
  feed.stop();
  expect(policy.isBlocked(12)).toBe(false);
});
