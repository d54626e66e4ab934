import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { commandFieldsOf, DEVICE_KINDS } from '../../core/model/deviceKinds';
import type { PlainRecord } from '../../core/model/types';
import { createFakeChance } from '../../core/shapes/fakeChance';
import { DEMO_DEVICES } from '../demo/demoDevices';
import { createFakeHome } from '../fakeHome';
import { createFakeLine } from '../fakeLine';
import { createDeviceController } from './createDeviceController';
import { deviceChannelOf } from './deviceChannel';
import type { ConventionalDeviceController } from './useConventionalDeviceController';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const kind = (name: string) => DEVICE_KINDS.findIndex((row) => row.name === name);

/** A device that does what it is told after a while, unless it is told to fail. */
function setUp(uiType: number) {
  const { name, pulses = [] } = DEVICE_KINDS[uiType]!;
  const states = DEMO_DEVICES[name].channels.map((data) => ({ ...data }));
  const home = createFakeHome({ states, ui_type: uiType, version: 1 });
  const fake = createFakeLine(home.live, home.listed.pk);
  const conduct = { delay: 300, obeys: true, speaks: true };
  let version = 1;

  function tell(): void {
    version += 1;
    home.report(...states.map((data, index) => ({ index, data: { ...data }, version })));
  }

  fake.send.mockImplementation(async (message) => {
    const { obeys, speaks, delay } = conduct;
    setTimeout(() => {
      const { index, data } = message;
      const state = states[Number(index)];
      if (message.command === 'update_state' && obeys) Object.assign(state!, data);
      if (speaks) tell();
      if (!state || !pulses.includes(Number(index))) return;
      state['value'] = 0;
      tell();
    }, delay);
    return { type: 'WS', ok: true };
  });
  const controller = createDeviceController(fake.line);
  controller.start();

  /** What the controls of a channel show and do. */
  const channel = (index = 0) => {
    const { live } = home;
    const seen: ConventionalDeviceController = {
      ...controller,
      ...controller.getSnapshot(),
      channels: [],
      canControl: live.access(12).canUse,
      access: { ...live.access(12), firmwareBlocked: false },
      online: true,
      bridged: false,
    };
    return deviceChannelOf(seen, Object.values(home.device().device.channels)[index]);
  };
  return { ...fake, home, states, conduct, controller, channel, tell };
}

const levels = DEVICE_KINDS.flatMap(({ name, levels: keys = [] }, uiType) =>
  keys.map((key) => [name, key, uiType] as const),
);
/** Within the range of every level, wherever the demo device stands. */
const STEPS = [1, 1, -1, -1, 1, 1, -1, -1, 1, 1];

describe.each([
  [300, 5],
  [600, 3],
  [4000, 2],
])('with an answer after %d ms', (delay, commands) => {
  it.each(levels)('ten quick steps of a %s’s %s end where they lead', async (_, key, uiType) => {
    const { conduct, channel, sent, states } = setUp(uiType);
    conduct.delay = delay;
    let value = Number(channel().data[key]);
    const way = value > 90 ? -1 : 1;
    for (const step of STEPS.map((up) => up * way)) {
      channel().send({ [key]: Number(channel().wanted[key]) + step });
      value += step;
      expect(channel().wanted[key]).toBe(value);
      await vi.advanceTimersByTimeAsync(100);
    }
    await vi.advanceTimersByTimeAsync(9000);
    const { data, pending } = channel();
    expect([states[0]![key], data[key], pending]).toEqual([value, value, undefined]);
    expect(sent().length).toBeLessThanOrEqual(commands);
  });
});

it('a wish falls with the command before it, and a retry asks for it again', async () => {
  const { conduct, channel, sent } = setUp(kind('thermostat'));
  conduct.speaks = false;
  conduct.obeys = false;
  [20, 21, 22].forEach((dtemp) => channel().send({ dtemp }));
  const { data } = channel();
  await vi.advanceTimersByTimeAsync(5000);
  expect(channel()).toMatchObject({ error: 'timed_out', wanted: data, failed: { dtemp: 22 } });
  conduct.speaks = true;
  conduct.obeys = true;
  channel().retry();
  await vi.advanceTimersByTimeAsync(300);
  expect(channel().data).toMatchObject({ dtemp: 22 });
  expect(sent().map((message) => message.data)).toEqual([{ dtemp: 20 }, { dtemp: 22 }]);
});

it('goes out at once when the person leaves: the app may sleep when the answer comes', async () => {
  const { conduct, channel, sent, screen, home } = setUp(kind('thermostat'));
  conduct.delay = 3000;
  [20, 21, 22].forEach((dtemp) => channel().send({ dtemp }));
  screen.show(false);
  expect(sent().map(({ data }) => data)).toEqual([{ dtemp: 20 }, { dtemp: 22 }]);
  await vi.advanceTimersByTimeAsync(4000);
  screen.show(true);
  expect(channel()).toMatchObject({ data: { dtemp: 22 }, error: undefined });
  // What has not left yet stays behind.
  home.beginLoad();
  [23, 24].forEach((dtemp) => channel().send({ dtemp }));
  screen.show(false);
  home.load(1, home.device());
  await vi.advanceTimersByTimeAsync(4000);
  expect(sent()).toHaveLength(2);
});

const presses = DEVICE_KINDS.flatMap(({ name, commands, pulses = [], keys }, uiType) => {
  if (!commands) return [];
  const [index = 0] = pulses;
  const [key = ''] = Object.keys(commandFieldsOf({ commands }, index) ?? {});
  const patch = keys ? { pairing: 0, channel: 1 } : { [key]: 1 };
  return [[name, uiType, index, patch] as const];
});

it.each(presses)(
  'the first press on a %s leaves, whatever it reports while the home is read',
  async (_, uiType, index, patch) => {
    const { home, controller, channel, sent, tell, states } = setUp(uiType);
    home.beginLoad();
    channel(index).send(patch);
    const before = states[index];
    states[index] = { ...before, ...patch };
    tell();
    states[index] = { ...before };
    tell();
    await vi.advanceTimersByTimeAsync(2500);
    home.load(1, home.device());
    await vi.advanceTimersByTimeAsync(1000);
    expect(sent()).toMatchObject([{ index, data: patch }]);
    expect(controller.getSnapshot().commandStates[index]?.status).toBe('acknowledged');
  },
);

it('what has not left yet goes out as one command', async () => {
  const { home, channel, sent } = setUp(kind('rgbStrip'));
  home.beginLoad();
  channel().send({ red: 1 });
  channel().send({ red: 2, blue: 3 });
  await vi.advanceTimersByTimeAsync(2500);
  home.load(1, home.device());
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent().map(({ data }) => data)).toEqual([{ red: 2, blue: 3 }]);
});

const curtains = DEVICE_KINDS.flatMap(({ name, category, commands }, uiType) =>
  category === 'curtains' && commands ? [[name, uiType] as const] : [],
);

describe.each([100, 600, 4000])('a stop %d ms after a movement', (pause) => {
  it.each(curtains)('reaches a %s at once, whatever it answers', async (name, uiType) => {
    const { conduct, channel, sent } = setUp(uiType);
    const index = name === 'wcCurtain' ? 2 : 0;
    conduct.delay = 4500;
    const ways = [1, 2].map((value) => ({ value }));
    ways.forEach((way) => channel(index).send(way));
    await vi.advanceTimersByTimeAsync(pause);
    channel(index).send({ value: 0 });
    channel(index).send({ value: 0 });
    // Another way has to wait for the answer, a stop does not, not even for that to a stop.
    expect(sent().map(({ data }) => data)).toEqual([ways[0], { value: 0 }, { value: 0 }]);
    await vi.advanceTimersByTimeAsync(5000);
    expect(channel(index)).toMatchObject({ data: { value: 0 }, pending: undefined });
  });
});

it('a stop reaches the shutters of a remote at once, too', async () => {
  const { conduct, channel, sent } = setUp(kind('rfRemote'));
  conduct.delay = 3000;
  const [up, stop, down] = [1, 2, 3].map((key) => ({ pairing: 0, channel: key }));
  const learn = { pairing: 1, channel: 5 };
  [up!, down!, learn, stop!, down!].forEach((press) => channel().send(press));
  expect(sent().map(({ data }) => data)).toEqual([up, stop]);
  await vi.advanceTimersByTimeAsync(4000);
  expect(channel()).toMatchObject({ pending: undefined, error: undefined });
});

it('shows what the device says, whatever was pressed and however it behaved', async () => {
  const { seed, roll, pick } = createFakeChance();
  for (const { name } of DEVICE_KINDS.filter(({ levels: keys }) => keys)) {
    const test = setUp(kind(name));
    const { home, conduct, channel, states, tell, connect, screen } = test;
    const keys = DEVICE_KINDS[kind(name)]!.levels!;
    const happenings: (() => unknown)[] = [
      () => {
        const key = pick(keys)!;
        const { wanted, send } = channel(roll(states.length));
        send({ [key]: Number(wanted[key]) + (roll(2) ? 1 : -1) });
      },
      () => vi.advanceTimersByTimeAsync(roll(400)),
      () => vi.advanceTimersByTimeAsync(roll(6000)),
      () => (conduct.delay = roll(7000)),
      () => (conduct.obeys = roll(4) > 0),
      () => (conduct.speaks = roll(4) > 0),
      () => (roll(2) ? home.beginLoad() : home.load(1, home.device())),
      () => connect(roll(5) > 0),
      () => screen.show(roll(4) > 0),
      tell,
    ];
    for (let step = 0; step < 300; step += 1) await pick(happenings)!();
    Object.assign(conduct, { delay: 100, obeys: true, speaks: true });
    connect(true);
    screen.show(true);
    home.load(1, home.device());
    await vi.advanceTimersByTimeAsync(30_000);
    tell();
    states.forEach((state: PlainRecord, index) => {
      const { data, wanted, pending, error } = channel(index);
      const shown = [data, wanted, pending, error];
      expect(shown, `seed ${seed}, ${name}`).toEqual([state, state, undefined, undefined]);
    });
  }
});
