import { expect, it, vi } from 'vitest';
import type { Device, PlainRecord, Registration } from '../../core/model/types';
import type { IncomingPayloads, OutgoingMessage } from '../../core/socket/protocol';
import { UserWebSocketSubscriptions } from '../../core/socket/subscriptions';
import type { UserWebSocketConnectionSnapshot } from '../../core/socket/userWebsocket';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import { createLiveDevice, type LiveDeviceInput } from './createLiveDevice';
import { conventionalRules } from './liveRules';

function setUp(device: Partial<Parameters<typeof createFakeHome>[0]> = {}) {
  const home = createFakeHome({ states: [{ value: 0 }], version: 7, ...device });
  const screen = createFakeScreen();
  const messages = new UserWebSocketSubscriptions();
  const connections = new Set<(snapshot: UserWebSocketConnectionSnapshot) => void>();
  const online = { state: 'connected', connected: true, retryCount: 0, reason: null } as const;
  const send = vi.fn(async (_: OutgoingMessage) => ({ type: 'WS', ok: true }) as const);
  const onLiveRegistration = vi.fn();
  const inputOf = (registration: Registration): LiveDeviceInput => ({
    registration,
    source: registration,
    accessContext: home.reg().__accessContext!,
    rules: conventionalRules,
    onLiveRegistration,
  });
  const live = createLiveDevice(inputOf(home.listed), {
    owner: screen,
    capturePanelOwner: () => ({ sessionGeneration: 0, policyGeneration: 0 }),
    socket: {
      send,
      subscribe: (command, pk, listener) => messages.subscribe(command, pk, listener),
      subscribeConnection(listener) {
        connections.add(listener);
        listener(online);
        return () => connections.delete(listener);
      },
    },
  });
  const report = (registration: Omit<IncomingPayloads['new_state']['registration'], 'pk'>) =>
    messages.publish('new_state', 12, {
      command: 'new_state',
      registration: { pk: 12, ...registration },
    });
  return {
    home,
    screen,
    send,
    live,
    report,
    onLiveRegistration,
    stop: live.start(),
    listen: (registration = home.listed) => live.update(inputOf(registration)),
    reconnect: () => connections.forEach((listener) => listener(online)),
    reportValue: (value: number, version: number, device: Partial<Device> = {}) =>
      report({ device: { channels: [{ index: 0, data: { value }, version }], ...device } }),
    reportSettings: (settings: PlainRecord) =>
      messages.publish('settings_update', 12, { command: 'settings_update', pk: 12, settings }),
    value: () => Object.values(live.getSnapshot().device.channels)[0]?.data['value'],
  };
}

it('asks for the state once, and again after a reconnection and a return to the screen', () => {
  const { send, reconnect, screen, listen, stop } = setUp();
  listen();
  expect(send.mock.calls.map(([message]) => message)).toEqual([{ command: 'get_state', pk: 12 }]);
  reconnect();
  expect(send).toHaveBeenCalledTimes(2);
  screen.show(false);
  reconnect();
  expect(send).toHaveBeenCalledTimes(2);
  screen.show(true);
  expect(send).toHaveBeenCalledTimes(3);
  stop();
  reconnect();
  expect(send).toHaveBeenCalledTimes(3);
});

it('neither asks nor follows a device of the demo home', () => {
  const { home, listen, send, reportValue, value } = setUp();
  send.mockClear();
  listen({ ...home.listed, __mock: true });
  reportValue(1, 8);
  expect([value(), send.mock.calls]).toEqual([0, []]);
});

it('takes newer reports of this very device alone', () => {
  const { reportValue, value, onLiveRegistration } = setUp();
  reportValue(1, 8);
  expect(value()).toBe(1);
  reportValue(0, 7);
  expect(value()).toBe(1);
  onLiveRegistration.mockClear();
  reportValue(0, 9, { device_id: 'replaced' });
  expect([value(), onLiveRegistration.mock.calls.length]).toEqual([1, 0]);
});

it('stays subscribed while the home loads, and keeps what is newer than the list', () => {
  const { home, listen, send, reportValue, value, live } = setUp();
  reportValue(1, 8);
  home.load('refreshing');
  listen();
  home.load('ready');
  const heard = vi.fn();
  live.subscribe(heard);
  listen({ ...home.listed });
  expect(send).toHaveBeenCalledTimes(1);
  expect(value()).toBe(1);
  expect(heard).not.toHaveBeenCalled();
  listen({ ...home.listed, permission: { edit: false } });
  expect(live.getSnapshot().permission).toEqual({ edit: false });
  listen({ ...home.listed });
  expect(live.getSnapshot().permission).toBeUndefined();
});

it('follows the settings for who may use the device, and nothing for who may not see it', () => {
  const { home, listen, reportSettings, reportValue, live, value } = setUp();
  const settings = {
    lock: 1,
    networkled: 0,
    localapi: 0,
    backlight: 5,
    pushbutton: 0,
    holdbutton: 0,
  };
  reportSettings(settings);
  expect(live.getSnapshot().device.settings).toEqual(settings);
  home.load('ready', 3);
  listen();
  reportSettings({ ...settings, lock: 0 });
  reportValue(1, 8);
  expect(live.getSnapshot().device.settings).toEqual(settings);
  expect(value()).toBe(1);
  home.load('ready', 4);
  listen();
  reportValue(0, 9);
  expect(value()).toBe(1);
});

it('takes the rights alone from a report without a device', () => {
  const { report, live, value } = setUp();
  report({ name: 'Other', permission: { edit: false } });
  expect(live.getSnapshot()).toMatchObject({ name: 'Lamp', permission: { edit: false } });
  expect(value()).toBe(0);
});
