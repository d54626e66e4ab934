import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlainRecord, Registration } from '../../core/model/types';
import { createFakeChance } from '../../core/shapes/fakeChance';
import type { UserWebSocketSendResult } from '../../core/socket/sending';
import { createFakeHome } from '../fakeHome';
import { createFakeLine } from '../fakeLine';
import { createDeviceController } from './createDeviceController';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp(...device: Parameters<typeof createFakeHome>) {
  const home = createFakeHome(...device);
  const fake = createFakeLine(home.live, home.listed.pk);
  const controller = createDeviceController(fake.line);
  const stop = controller.start();
  // The controller asks for the state when it starts; another test looks at that.
  fake.send.mockClear();
  return { ...fake, home, controller, stop, state: controller.getSnapshot };
}

/** Lets what was asked for leave, and what came of it be heard. */
const settle = () => vi.advanceTimersByTimeAsync(0);

const replaced = (registration: Registration): Registration => ({
  ...registration,
  device: { ...registration.device, device_id: 'b' },
});
const lamps = { states: [{ value: 0 }, { value: 0 }], version: 7 };
const plug = { states: [{ value: 0 }], ui_type: 0 };
const bathroom = { states: [0, 0, 0, 0].map((value) => ({ value })), ui_type: 12 };

describe('a press', () => {
  it('shows at once, and ends with the report of the device alone', async () => {
    const { home, controller, state } = setUp(lamps);
    const draw = vi.fn();
    controller.subscribe(draw);
    controller.sendChannelData(0, { value: 1 });
    expect(state().pending).toEqual({ 0: { value: 1 } });
    await vi.advanceTimersByTimeAsync(100);
    // The command has left by now, which is no reason to draw again.
    expect(draw).toHaveBeenCalledTimes(1);
    home.reload({ index: 0, data: { value: 1 }, version: 8 });
    expect(state().commandStates[0]).toMatchObject({ status: 'requested' });
    home.report({ index: 0, data: { value: 1 }, version: 8 });
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
    expect(state().pending).toEqual({});
  });

  it('on a waiting switch is refused, while another channel sends at once', async () => {
    const { controller, sent, state } = setUp(lamps);
    controller.sendChannelData(0, { value: 1 });
    await settle();
    expect(controller.sendChannelData(0, { value: 0 })).toBe(false);
    controller.sendChannelData(1, { value: 1 });
    await settle();
    expect(sent('update_state')).toEqual([
      { command: 'update_state', pk: 12, index: 0, data: { value: 1 } },
      { command: 'update_state', pk: 12, index: 1, data: { value: 1 } },
    ]);
    expect(Object.keys(state().pending)).toEqual(['0', '1']);
  });

  it('without a connection blames nobody, and leaves no mark once there is one', async () => {
    const { controller, connect, send, state } = setUp(lamps);
    connect(false);
    send.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    controller.sendChannelData(0, { value: 1 });
    await settle();
    // The connection may also have been gone for a while before anyone noticed.
    controller.sendChannelData(1, { value: 1 });
    await settle();
    await vi.advanceTimersByTimeAsync(5000);
    expect(state().errors).toEqual({ 0: 'not_connected', 1: 'line_dead' });
    connect(true);
    expect(state().errors).toEqual({});
  });

  it('that the device does not answer fails after five seconds and asks for the state', async () => {
    const { home, controller, state, sent } = setUp(lamps);
    controller.sendChannelData(0, { value: 1 });
    await settle();
    await vi.advanceTimersByTimeAsync(4999);
    expect(state().errors).toEqual({});
    await vi.advanceTimersByTimeAsync(1);
    expect(state().errors).toEqual({ 0: 'timed_out' });
    expect(sent('get_state')).toHaveLength(1);
    home.report({ index: 0, data: { value: 0 }, version: 7 });
    expect(state().errors).toEqual({ 0: 'timed_out' });
    home.report({ index: 0, data: { value: 1 }, version: 8 });
    expect(state().errors).toEqual({});
  });

  it.each([
    ['loses its mark when a late report shows that it was obeyed', 1, {}],
    ['keeps its mark when only something else had changed', 0, { 0: 'timed_out' }],
  ])('that fails after a reading of the home %s', async (_, value, errors) => {
    const { home, controller, state } = setUp(lamps);
    controller.sendChannelData(0, { value: 1 });
    await settle();
    home.reload({ index: 0, data: { value }, version: 8 });
    await vi.advanceTimersByTimeAsync(5000);
    expect(state().errors).toEqual({ 0: 'timed_out' });
    home.report({ index: 0, data: { value }, version: 8 });
    expect(state().errors).toEqual(errors);
  });

  it.each<[string, boolean, (test: ReturnType<typeof setUp>) => void]>([
    [
      'a newer report without a change',
      true,
      ({ home }) => home.report({ index: 0, data: { value: 0 }, version: 8 }),
    ],
    [
      'the same from the service',
      true,
      ({ home }) => home.reload({ index: 0, data: { value: 0 }, version: 8 }),
    ],
    [
      'a report of the same version',
      false,
      ({ home }) => home.report({ index: 0, data: { value: 0 }, version: 7 }),
    ],
    [
      'a newer report of another channel',
      false,
      ({ home }) => home.report({ index: 1, data: { value: 0 }, version: 8 }),
    ],
    [
      'a device that is back',
      true,
      ({ home }) => [false, true].forEach((is_online) => home.change({ is_online })),
    ],
    ['a new connection', true, ({ connect }) => [false, true].forEach(connect)],
  ])('that changes nothing and fails loses its mark with %s: %s', async (_, isCleared, happen) => {
    const test = setUp(lamps);
    test.controller.sendChannelData(0, { value: 0 });
    await vi.advanceTimersByTimeAsync(5000);
    expect(test.state().errors).toEqual({ 0: 'timed_out' });
    happen(test);
    expect(test.state().errors).toEqual(isCleared ? {} : { 0: 'timed_out' });
  });

  it.each([
    [true, 'timed_out'],
    [false, 'line_dead'],
  ])('waits until it is known whether the service answers: %s', async (answers, error) => {
    const { controller, state, isAnswering } = setUp(lamps);
    let tell = (_: boolean) => {};
    isAnswering.mockReturnValueOnce(new Promise((resolve) => (tell = resolve)));
    controller.sendChannelData(0, { value: 1 });
    await settle();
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
    controller.sendChannelData(0, { value: 1 });
    await settle();
    expect(state().commandStates[0]).toMatchObject({ status: 'failed', reason: 'not_connected' });

    let answer = (_: UserWebSocketSendResult) => {};
    send.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    controller.sendChannelData(1, { value: 1 });
    screen.show(false);
    expect(send.mock.lastCall![1]!.signal!.aborted).toBe(true);
    answer({ type: 'WS', ok: true });
    await settle();
    expect(state().errors).toEqual({ 0: 'not_connected', 1: 'cancelled' });
  });

  it.each<[string, (test: ReturnType<typeof setUp>) => void]>([
    ['an offline device', ({ home }) => home.change({ is_online: false })],
    ['a screen that is not in front', ({ screen }) => screen.show(false)],
    ['a person who may only look', ({ home }) => home.load(3)],
    ['a device that needs an update', ({ requireUpdate }) => requireUpdate(true)],
    ['a widget that is gone', ({ stop }) => stop()],
  ])('on %s does nothing and leaves no mark', async (_, hinder) => {
    const test = setUp(lamps);
    hinder(test);
    expect(test.controller.sendChannelData(0, { value: 1 })).toBe(false);
    expect(test.sent('update_state')).toEqual([]);
    expect(test.state().commandStates).toEqual({});
  });

  it('while the home is read shows as waiting, and goes out when the rights are confirmed', async () => {
    const { home, controller, sent, state } = setUp(lamps);
    home.beginLoad();
    controller.sendChannelData(0, { value: 1 });
    await vi.advanceTimersByTimeAsync(4900);
    expect([state().pending, sent('update_state')]).toEqual([{ 0: { value: 1 } }, []]);
    home.load();
    await settle();
    expect(sent('update_state')).toHaveLength(1);
    // The 5 s of the device count from when the command left, not from the press.
    await vi.advanceTimersByTimeAsync(4900);
    expect(state().errors).toEqual({});
  });

  it('while the home is read takes back nothing of what changes meanwhile', async () => {
    const { home, controller, sent } = setUp({
      ui_type: 25,
      states: [{ switch_ch1: 0, switch_ch2: 0 }],
    });
    home.beginLoad();
    controller.sendChannelData(0, { switch_ch1: true });
    home.report({ index: 0, data: { switch_ch1: 0, switch_ch2: 1 } });
    home.load(1, home.device());
    await vi.advanceTimersByTimeAsync(0);
    expect(sent('update_state')).toMatchObject([{ data: { switch_ch1: true, switch_ch2: 1 } }]);
  });

  it.each<[string, string, (home: ReturnType<typeof createFakeHome>) => unknown]>([
    ['the rights are gone', 'no_access', (home) => home.load(3)],
    ['the home is gone', 'no_access', ({ live }) => live.clear()],
    ['they do not come in time', 'home_unread', () => vi.advanceTimersByTimeAsync(5000)],
  ])('while the home is read fails with its reason when %s', async (_, problem, happen) => {
    const { home, controller, sent, state } = setUp(lamps);
    home.beginLoad();
    controller.sendChannelData(0, { value: 1 });
    await happen(home);
    await settle();
    expect(state().errors).toEqual({ 0: problem });
    await vi.advanceTimersByTimeAsync(5000);
    home.load();
    expect(sent('update_state')).toEqual([]);
  });
});

describe('a command under way', () => {
  it('lives through a reload of the home, and so do the marks', async () => {
    const { home, controller, state, send } = setUp(lamps);
    send.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    controller.sendChannelData(1, { value: 1 });
    await settle();
    controller.sendChannelData(0, { value: 1 });
    await settle();
    home.beginLoad();
    home.load();
    expect(state().errors).toEqual({ 1: 'not_connected' });
    home.report({ index: 0, data: { value: 1 }, version: 8 });
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });

  it.each<[string, (test: ReturnType<typeof setUp>) => void]>([
    ['the right to use is lost', ({ home }) => home.load(3)],
    ['another device stands there', ({ home }) => home.load(1, replaced(home.listed))],
    ['it moves behind a bridge', ({ home }) => home.change({ bridged_by: 7 })],
    ['an update becomes necessary', ({ requireUpdate }) => requireUpdate(true)],
  ])('ends without a mark when %s', async (_, happen) => {
    const test = setUp(lamps);
    test.controller.sendChannelData(0, { value: 1 });
    await settle();
    happen(test);
    await settle();
    expect(test.state().commandStates).toEqual({});
    expect(test.send.mock.lastCall![1]!.signal!.aborted).toBe(true);
  });
});

describe('a retry', () => {
  it('repeats what was asked, with the time after which the plug turns off', async () => {
    const { controller, sent } = setUp(plug);
    controller.sendChannelData(0, { value: 1, duration: 60 });
    await settle();
    expect(controller.retryChannelData(0)).toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
    controller.retryChannelData(0);
    await settle();
    expect(sent('update_state').map(({ data }) => data)).toEqual([
      { value: 1, duration: 60 },
      { value: 1, duration: 60 },
    ]);
  });

  it('keeps the widget’s own test of the report', async () => {
    const { home, controller, state } = setUp(plug);
    const acknowledges = vi.fn(() => true);
    controller.sendChannelData(0, { value: 1 }, { acknowledges });
    await settle();
    await vi.advanceTimersByTimeAsync(5000);
    controller.retryChannelData(0);
    await settle();
    home.report({ index: 0, data: { value: 0 } });
    expect(acknowledges).toHaveBeenCalledWith(expect.anything(), { value: 1 });
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });
});

describe('a pulse', () => {
  it('is shown by a newer version in which it is over', async () => {
    const { home, controller, state } = setUp({ ...bathroom, version: 3 });
    controller.sendChannelData(1, { value: 1 });
    await settle();
    home.report({ index: 1, data: { value: 0 }, version: 3 });
    home.report({ index: 1, data: { value: 1 }, version: 4 });
    expect(state().commandStates[1]).toMatchObject({ status: 'requested' });
    home.report({ index: 1, data: { value: 0 }, version: 5 });
    expect(state().commandStates[1]).toMatchObject({ status: 'acknowledged' });
  });

  it('of a remote is shown by a newer version alone, since the same code may be sent twice', async () => {
    const code = { pairing: 0, channel: 3 };
    const { home, controller, state } = setUp({ ui_type: 11, states: [code], version: 3 });
    controller.sendChannelData(0, code);
    await settle();
    home.report({ index: 0, data: code, version: 3 });
    expect(state().commandStates[0]).toMatchObject({ status: 'requested' });
    home.report({ index: 0, data: code, version: 4 });
    expect(state().commandStates[0]).toMatchObject({ status: 'acknowledged' });
  });

  it.each([
    ['five seconds later', 3, 5000],
    ['at once when the channel has no version', undefined, 0],
  ])('stays unconfirmed, and is no failure, %s', async (_, version, ms) => {
    const { home, controller, state, sent } = setUp({ ...bathroom, version });
    controller.sendChannelData(1, { value: 1 });
    await settle();
    await vi.advanceTimersByTimeAsync(ms);
    expect(state().commandStates[1]).toMatchObject({ status: 'unconfirmed', dispatched: true });
    expect(state().errors).toEqual({});
    expect(sent('get_state')).toHaveLength(1);
    home.report({ index: 1, data: { value: 1 }, version: 4 });
    expect(state().commandStates).toEqual({});
  });

  it('over a dead connection is a failure like any other command', async () => {
    const { controller, state, isAnswering } = setUp({ ...bathroom, version: 3 });
    isAnswering.mockResolvedValueOnce(false);
    controller.sendChannelData(1, { value: 1 });
    await settle();
    await vi.advanceTimersByTimeAsync(5000);
    expect(state().errors).toEqual({ 1: 'line_dead' });
  });
});

it.each<[string, number, PlainRecord, PlainRecord, boolean]>([
  ['opens a curtain', 7, { value: 0, duration: 30 }, { value: 1 }, true],
  ['does not change its travel time', 7, { value: 0, duration: 30 }, { duration: 60 }, false],
  ['sends a code', 11, {}, { pairing: 0, channel: 3 }, true],
  ['does not teach the remote', 11, {}, { pairing: 1, channel: 3 }, false],
  ['does not set the sensitivity', 10, { value: 0, sensitivity: 1 }, { sensitivity: 9 }, false],
])('who may use but not edit %s', async (_, ui_type, data, patch, isAllowed) => {
  const { home, controller, send } = setUp({ ui_type, states: [data], version: 1 });
  home.load(2);
  expect(controller.sendChannelData(0, patch)).toBe(isAllowed);
  expect(send).toHaveBeenCalledTimes(isAllowed ? 1 : 0);
});

it('a demo device answers by itself', async () => {
  const { home, controller, state, sent } = setUp(lamps);
  home.load(1, { ...home.listed, __mock: true });
  controller.sendChannelData(1, { value: 1 });
  await settle();
  await vi.advanceTimersByTimeAsync(180);
  expect(Object.values(home.device().device.channels).map(({ data }) => data)).toEqual([
    { value: 0 },
    { value: 1 },
  ]);
  expect([state().pending, sent('update_state')]).toEqual([{}, []]);
});

it('asks for the state again after a reconnection, a return to the screen and a new start', () => {
  const { controller, sent, connect, screen, stop } = setUp(lamps);
  const reconnect = () => [false, true].forEach((isOpen) => connect(isOpen));
  const asked = () => sent('get_state').length;
  reconnect();
  expect(asked()).toBe(1);
  screen.show(false);
  reconnect();
  expect(asked()).toBe(1);
  screen.show(true);
  expect(asked()).toBe(2);
  stop();
  reconnect();
  expect(asked()).toBe(2);
  controller.start();
  expect(asked()).toBe(3);
});

it('keeps its promises whatever happens in whatever order', async () => {
  const { seed, roll } = createFakeChance();
  const { home, screen, controller, state, send, sent } = setUp(lamps);
  const answers: ((result: UserWebSocketSendResult) => void)[] = [];
  send.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  let version = 8;
  const channel = () => ({ index: roll(2), data: { value: roll(2) }, version: (version += 1) });
  const happenings: (() => void | Promise<unknown>)[] = [
    () => controller.sendChannelData(roll(2), { value: roll(2) }),
    () => controller.retryChannelData(roll(2)),
    () => home.report(channel()),
    () => home.reload(channel()),
    () => (roll(2) ? home.load() : home.beginLoad()),
    () => screen.show(roll(3) > 0),
    () => answers.splice(roll(answers.length + 1), 1)[0]?.({ type: 'WS', ok: true }),
    () => vi.advanceTimersByTimeAsync(roll(3000)),
  ];
  let wasConfirmed = true;
  let commandsBefore = 0;
  for (let step = 0; step < 2000; step += 1) {
    await happenings[roll(happenings.length)]!();
    await vi.advanceTimersByTimeAsync(0);
    const open = send.mock.calls.filter(([, options]) => options?.signal?.aborted === false);
    const busy = open.map(([message]) => String(message.index)).sort();
    const pending = Object.keys(state().pending);
    const isConfirmed = home.live.getSnapshot().isConfirmed;
    const commands = sent('update_state').length;
    // While the home is read, presses wait and nothing leaves.
    if (isConfirmed) expect(busy, `seed ${seed}, step ${step}`).toEqual(pending);
    else expect(pending, `seed ${seed}, step ${step}`).toEqual(expect.arrayContaining(busy));
    if (!isConfirmed && !wasConfirmed) expect(commands, `seed ${seed}`).toBe(commandsBefore);
    [wasConfirmed, commandsBefore] = [isConfirmed, commands];
    if (!screen.getSnapshot()) expect(busy, `seed ${seed}, step ${step}`).toEqual([]);
  }
  await vi.advanceTimersByTimeAsync(10_000);
  expect(state().pending, `seed ${seed}`).toEqual({});
});
