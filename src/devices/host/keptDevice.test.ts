import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserWebSocketSubscriptions } from '../../core/socket/subscriptions';
import { createDeviceController } from '../commands/createDeviceController';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import { createLiveDevice } from './createLiveDevice';
import { keptDeviceOf } from './keptDevice';
import { conventionalRules } from './liveRules';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const panelOwner = { sessionGeneration: 0, policyGeneration: 0 };

/** A card that shows the device, as often as a list makes one. */
function setUp() {
  const home = createFakeHome({ states: [{ value: 0 }], version: 7 });
  const screen = createFakeScreen();
  const reports = new UserWebSocketSubscriptions();
  const send = vi.fn(async () => ({ type: 'WS', ok: true }) as const);
  const input = {
    registration: home.listed,
    source: home.listed,
    accessContext: home.reg().__accessContext!,
    rules: conventionalRules,
  };
  function show() {
    const device = keptDeviceOf(screen, 12, () =>
      createLiveDevice(input, {
        owner: screen,
        capturePanelOwner: () => panelOwner,
        socket: {
          send,
          subscribe: (command, pk, listener) => reports.subscribe(command, pk, listener),
          subscribeConnection: () => () => undefined,
        },
      }),
    );
    const controller = device.controllerOf(() =>
      createDeviceController(home.reg(), {
        send,
        owner: screen,
        panelOwner,
        onTooEarly: () => undefined,
        firmware: { isBlocked: () => false, subscribe: () => () => undefined },
        connection: {
          isOpen: () => true,
          subscribe: () => () => undefined,
          isAnswering: async () => true,
        },
      }),
    );
    device.update(input);
    return { device, controller, hide: device.show() };
  }
  const report = (value: number, version: number) =>
    reports.publish('new_state', 12, {
      command: 'new_state',
      registration: { pk: 12, device: { channels: [{ index: 0, data: { value }, version }] } },
    });
  return { show, report };
}

it('lets a command end while no card shows the device, and then rests', async () => {
  const { show, report } = setUp();
  const first = show();
  void first.controller.sendChannelData(0, { value: 1 });
  await vi.advanceTimersByTimeAsync(50);
  first.hide();
  report(1, 8);
  expect(first.controller.getSnapshot().pending).toEqual({});
  // Nobody listens any more.
  report(0, 9);
  const second = show();
  const [channel] = Object.values(second.device.getSnapshot().device.channels);
  expect(channel?.data).toEqual({ value: 1 });
});

it('still says that a device did not answer when its card comes back', async () => {
  const { show } = setUp();
  const first = show();
  void first.controller.sendChannelData(0, { value: 1 });
  first.hide();
  await vi.advanceTimersByTimeAsync(6000);
  expect(show().controller.getSnapshot().errors).toEqual({ 0: 'timed_out' });
});

it('keeps its dialog open when the screen is turned, and not when it is left', async () => {
  const { show } = setUp();
  const first = show();
  first.device.details.publish(true);
  first.hide();
  const second = show();
  await vi.advanceTimersByTimeAsync(1000);
  expect(second.device.details.getSnapshot()).toBe(true);
  second.hide();
  await vi.advanceTimersByTimeAsync(1000);
  expect(show().device.details.getSnapshot()).toBe(false);
});
