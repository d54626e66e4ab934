import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlainRecord, Registration } from '../../core/model/types';
import { createStore } from '../../core/shapes/store';
import type { OutgoingMessage } from '../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import { createDeviceController } from './createDeviceController';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Send = (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;

function setUp(...device: Parameters<typeof createFakeHome>) {
  const home = createFakeHome(...device);
  const screen = createFakeScreen();
  const send = vi.fn<Send>(async () => ({ type: 'WS', ok: true }));
  let isBlocked = false;
  let onFirmware = () => {};
  const connection = createStore(true);
  const isAnswering = vi.fn<UserWebsocket['isAnswering']>(async () => connection.getSnapshot());
  const onTooEarly = vi.fn();
  const controller = createDeviceController(home.reg(), {
    send,
    owner: screen,
    panelOwner: { sessionGeneration: 0, policyGeneration: 0 },
    onTooEarly,
    connection: { isOpen: connection.getSnapshot, subscribe: connection.subscribe, isAnswering },
    firmware: {
      isBlocked: () => isBlocked,
      subscribe: (_, listener) => {
        onFirmware = listener;
        return () => undefined;
      },
    },
  });
  const stop = controller.start();
  return {
    home,
    screen,
    send,
    controller,
    stop,
    connection,
    isAnswering,
    state: controller.getSnapshot,
    onTooEarly,
    follow: (reg: Registration) => controller.follow(reg),
    requireUpdate() {
      isBlocked = true;
      onFirmware();
    },
    sent: (command: OutgoingMessage['command']) =>
      send.mock.calls.map(([message]) => message).filter((message) => message.command === command),
  };
}

const lamps = { states: [{ value: 0 }, { value: 0 }], version: 7 };
const plug = { states: [{ value: 0 }], ui_type: 0 };
const bathroom = { states: [0, 0, 0, 0].map((value) => ({ value })), ui_type: 12 };

describe('a press', () => {
  it('shows at once, and ends with the report of the device alone', async () => {
    const { home, controller, state, follow } = setUp(lamps);
    void controller.sendChannelData(0, { value: 1 });
    expect(state().pending).toEqual({ 0: { value: 1 } });
    await vi.advanceTimersByTimeAsync(100);
    follow(home.reload({ index: 0, data: { value: 1 }, version: 8 }));
    expect(state().commandStates[0]).toMatchObject({ status: 'sent' });
    follow(home.report({ index: 0, data: { value: 1 }, version: 8 }));
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
    expect(state().pending).toEqual({});
  });

  it('on a busy channel is refused, while another channel sends at once', async () => {
    const { controller, sent, state } = setUp(lamps);
    await controller.sendChannelData(0, { value: 1 });
    await expect(controller.sendChannelData(0, { value: 0 })).resolves.toEqual({
      ok: false,
      status: 'sent',
    });
    await controller.sendChannelData(1, { value: 1 });
    expect(sent('update_state')).toEqual([
      { command: 'update_state', pk: 12, index: 0, data: { value: 1 } },
      { command: 'update_state', pk: 12, index: 1, data: { value: 1 } },
    ]);
    expect(Object.keys(state().pending)).toEqual(['0', '1']);
  });

  it('without a connection blames nobody, and leaves no mark once there is one', async () => {
    const { controller, connection, send, state } = setUp(lamps);
    connection.publish(false);
    send.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    await controller.sendChannelData(0, { value: 1 });
    // The connection may also have been gone for a while before anyone noticed.
    await controller.sendChannelData(1, { value: 1 });
    await vi.advanceTimersByTimeAsync(5000);
    expect(state().errors).toEqual({ 0: 'not_connected', 1: 'not_connected' });
    connection.publish(true);
    expect(state().errors).toEqual({});
  });

  it('that the device does not answer fails after five seconds and asks for the state', async () => {
    const { home, controller, state, sent, follow } = setUp(lamps);
    await controller.sendChannelData(0, { value: 1 });
    await vi.advanceTimersByTimeAsync(4999);
    expect(state().errors).toEqual({});
    await vi.advanceTimersByTimeAsync(1);
    expect(state().errors).toEqual({ 0: 'timed_out' });
    expect(sent('get_state')).toHaveLength(1);
    follow(home.report({ index: 0, data: { value: 0 }, version: 7 }));
    expect(state().errors).toEqual({ 0: 'timed_out' });
    follow(home.report({ index: 0, data: { value: 1 }, version: 8 }));
    expect(state().errors).toEqual({});
  });

  it.each([
    [true, 'timed_out'],
    [false, 'not_connected'],
  ])('waits until it is known whether the service answers: %s', async (answers, error) => {
    const { controller, state, isAnswering } = setUp(lamps);
    let tell = (_: boolean) => {};
    isAnswering.mockReturnValueOnce(new Promise((resolve) => (tell = resolve)));
    await controller.sendChannelData(0, { value: 1 });
    await vi.advanceTimersByTimeAsync(8000);
    expect(state().pending).toEqual({ 0: { value: 1 } });
    expect(isAnswering.mock.calls).toEqual([[12, performance.now() - 8000]]);
    tell(answers);
    await vi.advanceTimersByTimeAsync(0);
    expect([state().pending, state().errors]).toEqual([{}, { 0: error }]);
  });

  it('that cannot be sent fails, and a late answer to a command that ended changes nothing', async () => {
    const { controller, send, state, screen } = setUp(lamps);
    send.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    await controller.sendChannelData(0, { value: 1 });
    expect(state().commandStates[0]).toMatchObject({ status: 'failed', reason: 'not-connected' });

    let answer = (_: UserWebSocketSendResult) => {};
    send.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const outcome = controller.sendChannelData(1, { value: 1 });
    screen.show(false);
    expect(send.mock.lastCall![1]!.signal!.aborted).toBe(true);
    answer({ type: 'WS', ok: true });
    await expect(outcome).resolves.toEqual({ ok: false, status: 'cancelled' });
    expect(state().errors).toEqual({ 0: 'not_connected', 1: 'cancelled' });
  });

  it.each<[string, (test: ReturnType<typeof setUp>) => void]>([
    ['an offline device', ({ home, follow }) => follow(home.change({ is_online: false }))],
    ['a screen that is not in front', ({ screen }) => screen.show(false)],
    ['a person who may only look', ({ home, follow }) => follow(home.load('ready', 3))],
    ['a device that needs an update', ({ requireUpdate }) => requireUpdate()],
    ['a widget that is gone', ({ stop }) => stop()],
  ])('on %s does nothing and leaves no mark', async (_, hinder) => {
    const test = setUp(lamps);
    hinder(test);
    await expect(test.controller.sendChannelData(0, { value: 1 })).resolves.toMatchObject({
      ok: false,
    });
    expect(test.send).not.toHaveBeenCalled();
    expect(test.onTooEarly).not.toHaveBeenCalled();
    expect(test.state().commandStates).toEqual({});
  });

  it('while the home loads is refused, and the person is told to wait', async () => {
    const { home, controller, follow, send, onTooEarly } = setUp(lamps);
    follow(home.load('refreshing'));
    await controller.sendChannelData(0, { value: 1 });
    expect(onTooEarly).toHaveBeenCalledOnce();
    follow(home.load('ready'));
    expect(send).not.toHaveBeenCalled();
    await controller.sendChannelData(0, { value: 1 });
    expect(send).toHaveBeenCalledOnce();
  });
});

describe('a command under way', () => {
  it('lives through a reload of the home, and so do the marks', async () => {
    const { home, controller, state, follow, send } = setUp(lamps);
    send.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    await controller.sendChannelData(1, { value: 1 });
    await controller.sendChannelData(0, { value: 1 });
    follow(home.load('refreshing'));
    follow(home.load('ready'));
    expect(state().errors).toEqual({ 1: 'not_connected' });
    follow(home.report({ index: 0, data: { value: 1 }, version: 8 }));
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });

  it.each<[string, (test: ReturnType<typeof setUp>) => void]>([
    ['the right to use is lost', ({ home, follow }) => follow(home.load('ready', 3))],
    ['another device stands there', ({ home, follow }) => follow(home.change({ device_id: 'b' }))],
    ['it moves behind a bridge', ({ home, follow }) => follow(home.change({ bridged_by: 7 }))],
    ['an update becomes necessary', ({ requireUpdate }) => requireUpdate()],
  ])('ends without a mark when %s', async (_, happen) => {
    const test = setUp(lamps);
    await test.controller.sendChannelData(0, { value: 1 });
    happen(test);
    expect(test.state().commandStates).toEqual({});
    expect(test.send.mock.lastCall![1]!.signal!.aborted).toBe(true);
  });
});

describe('a retry', () => {
  it('repeats what was asked, with the time after which the plug turns off', async () => {
    const { controller, sent } = setUp(plug);
    await controller.sendChannelData(0, { value: 1, duration: 60 });
    await expect(controller.retryChannelData(0)).resolves.toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
    await controller.retryChannelData(0);
    expect(sent('update_state').map(({ data }) => data)).toEqual([
      { value: 1, duration: 60 },
      { value: 1, duration: 60 },
    ]);
  });

  it('keeps the widget’s own test of the report', async () => {
    const { home, controller, state, follow } = setUp(plug);
    const acknowledges = vi.fn(() => true);
    await controller.sendChannelData(0, { value: 1 }, { acknowledges });
    await vi.advanceTimersByTimeAsync(5000);
    await controller.retryChannelData(0);
    follow(home.report({ index: 0, data: { value: 0 } }));
    expect(acknowledges).toHaveBeenCalledWith(expect.anything(), { value: 1 }, true);
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });
});

describe('a pulse', () => {
  it('is shown by a newer version in which it is over', async () => {
    const { home, controller, state, follow } = setUp({ ...bathroom, version: 3 });
    await controller.sendChannelData(1, { value: 1 });
    follow(home.report({ index: 1, data: { value: 0 }, version: 3 }));
    follow(home.report({ index: 1, data: { value: 1 }, version: 4 }));
    expect(state().commandStates[1]).toMatchObject({ status: 'sent' });
    follow(home.report({ index: 1, data: { value: 0 }, version: 5 }));
    expect(state().commandStates[1]).toMatchObject({ status: 'acknowledged' });
  });

  it('of a remote is shown by a newer version alone, since the same code may be sent twice', async () => {
    const code = { pairing: 0, channel: 3 };
    const { home, controller, state, follow } = setUp({ ui_type: 11, states: [code], version: 3 });
    await controller.sendChannelData(0, code);
    follow(home.report({ index: 0, data: code, version: 3 }));
    expect(state().commandStates[0]).toMatchObject({ status: 'sent' });
    follow(home.report({ index: 0, data: code, version: 4 }));
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });

  it.each([
    ['five seconds later', 3, 5000],
    ['at once when the channel has no version', undefined, 0],
  ])('stays unconfirmed, and is no failure, %s', async (_, version, ms) => {
    const { controller, state, sent } = setUp({ ...bathroom, version });
    await controller.sendChannelData(1, { value: 1 });
    await vi.advanceTimersByTimeAsync(ms);
    expect(state().commandStates[1]).toMatchObject({ status: 'unconfirmed', dispatched: true });
    expect(state().errors).toEqual({});
    expect(sent('get_state')).toHaveLength(1);
  });
});

it.each<[string, number, PlainRecord, PlainRecord, boolean]>([
  ['opens a curtain', 7, { value: 0, duration: 30 }, { value: 1 }, true],
  ['does not change its travel time', 7, { value: 0, duration: 30 }, { duration: 60 }, false],
  ['sends a code', 11, {}, { pairing: 0, channel: 3 }, true],
  ['does not teach the remote', 11, {}, { pairing: 1, channel: 3 }, false],
  ['does not set the sensitivity', 10, { value: 0, sensitivity: 1 }, { sensitivity: 9 }, false],
])('who may use but not edit %s', async (_, ui_type, data, patch, isAllowed) => {
  const { home, follow, controller, send } = setUp({ ui_type, states: [data], version: 1 });
  follow(home.load('ready', 2));
  const outcome = await controller.sendChannelData(0, patch);
  expect(outcome.ok).toBe(isAllowed);
  expect(send).toHaveBeenCalledTimes(isAllowed ? 1 : 0);
});

it('a demo device answers by itself', async () => {
  const { home, controller, state, send, follow } = setUp(lamps);
  follow({ ...home.change({ device_id: 'demo' }), __mock: true });
  await controller.sendChannelData(1, { value: 1 });
  await vi.advanceTimersByTimeAsync(180);
  expect(state().demoChannels?.map(({ data }) => data)).toEqual([{ value: 0 }, { value: 1 }]);
  expect(send).not.toHaveBeenCalled();
});

it('keeps its promises whatever happens in whatever order', async () => {
  const seed = Number(process.env['SEED'] ?? Math.floor(Math.random() * 2 ** 31));
  let randomState = seed;
  const random = (below: number) => {
    randomState = (Math.imul(randomState, 48271) >>> 0) % 2147483647 || 1;
    return randomState % below;
  };
  const { home, screen, controller, state, follow, send } = setUp(lamps);
  const answers: ((result: UserWebSocketSendResult) => void)[] = [];
  send.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  let version = 8;
  const channel = () => ({ index: random(2), data: { value: random(2) }, version: (version += 1) });
  const happenings: (() => void | Promise<unknown>)[] = [
    () => void controller.sendChannelData(random(2), { value: random(2) }),
    () => void controller.retryChannelData(random(2)),
    () => follow(home.report(channel())),
    () => follow(home.reload(channel())),
    () => follow(home.load(random(2) ? 'ready' : 'refreshing')),
    () => screen.show(random(3) > 0),
    () => answers.splice(random(answers.length + 1), 1)[0]?.({ type: 'WS', ok: true }),
    () => vi.advanceTimersByTimeAsync(random(3000)),
  ];
  for (let step = 0; step < 2000; step += 1) {
    await happenings[random(happenings.length)]!();
    const open = send.mock.calls.filter(([, options]) => options?.signal?.aborted === false);
    const busy = open.map(([message]) => String(message.index)).sort();
    expect(busy, `seed ${seed}, step ${step}`).toEqual(Object.keys(state().pending));
    if (!screen.getSnapshot()) expect(busy, `seed ${seed}, step ${step}`).toEqual([]);
  }
  await vi.advanceTimersByTimeAsync(5000);
  expect(state().pending, `seed ${seed}`).toEqual({});
});
