import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AccessLevel } from '../../../core/model/access';
import type { Registration } from '../../../core/model/types';
import { createFakeChance } from '../../../core/shapes/fakeChance';
import { createDeviceController } from '../../../devices/commands/createDeviceController';
import type { DeviceLine } from '../../../devices/commands/createDeviceLine';
import { createFakeHome } from '../../../devices/fakeHome';
import { createFakeLine } from '../../../devices/fakeLine';
import '../../../devices/host/mergeRules';
import { createSoravelController } from '../../../devices/special/soravel/createSoravelController';
import { createDoorbellController } from '../../../devices/special/doorbell/createDoorbellController';
import { createGatewayController } from '../../../devices/special/gateway/controller/createGatewayController';
import { datapoint, datapointID } from '../../../devices/special/gateway/fakeGateway';
import { createDeviceSettings } from './createDeviceSettings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const settle = () => vi.advanceTimersByTimeAsync(0);

/** A device that is shown, and a command that it would take. */
interface Shown {
  start: () => unknown;
  press: () => unknown;
  /** Whether the press is under way, and why it came to nothing. */
  told: () => [isPending: boolean, problem: string | undefined];
}
type Home = ReturnType<typeof createFakeHome>;

const doorbell = {
  free_brightness: 0,
  welcome_brightness: 50,
  trigger_brightness: 100,
  trigger_distance_mm: 100,
  welcome_distance_mm: 300,
};
const DATAPOINT = `0:${datapointID(0)}`;

const KINDS: Record<
  string,
  [device: Parameters<typeof createFakeHome>[0], show: (line: DeviceLine, home: Home) => Shown]
> = {
  'a lamp': [
    { states: [{ value: 0 }] },
    (line) => {
      const { start, sendChannelData, getSnapshot } = createDeviceController(line);
      return {
        start,
        press: () => sendChannelData(0, { value: 1 }),
        told() {
          const { pending, commandStates } = getSnapshot();
          return [0 in pending, commandStates[0]?.reason];
        },
      };
    },
  ],
  'a curtain group': [
    { ui_type: 28, states: [{ paired: Array<number>(32).fill(7) }] },
    (line) => {
      const { start, sendCommand, getSnapshot } = createSoravelController(line);
      return {
        start,
        press: () => sendCommand({ action: 'send', curtain: 1, command: 'up' }),
        told: () => [getSnapshot().operation !== null, getSnapshot().lastResult?.problem],
      };
    },
  ],
  'a doorbell': [
    { ui_type: 29, states: [doorbell] },
    (line) => {
      const { start, edit, save, getSnapshot } = createDoorbellController(line);
      return {
        start,
        press() {
          edit('free_brightness', 5);
          save();
        },
        told: () => [getSnapshot().pending !== null, getSnapshot().result?.status],
      };
    },
  ],
  'a gateway': [
    { ui_type: 30, states: [datapoint()] },
    (line, { live, device }) => {
      const { start, execute, writes } = createGatewayController(line, {
        change: live.change,
        requestDetail: async () => ({ ok: true, data: device() }),
        drawId: () => datapointID(50),
      });
      return {
        start,
        press: () => execute(DATAPOINT, 20, 1),
        told() {
          const { operations, results } = writes.getSnapshot();
          return [DATAPOINT in operations, results[DATAPOINT]?.status];
        },
      };
    },
  ],
  'the settings of a device': [
    {
      states: [{ value: 0 }],
      settings: {
        lock: 0,
        networkled: 1,
        backlight: 40,
        localapi: 0,
        pushbutton: 0,
        holdbutton: 0,
      },
    },
    (line, { device }) => {
      const { start, change, getSnapshot } = createDeviceSettings(line, async () => ({
        ok: true,
        status: 200,
        data: device(),
      }));
      return {
        start,
        press: () => void change('lock', 1),
        told: () => [getSnapshot().pending !== null, getSnapshot().result ?? undefined],
      };
    },
  ],
};

async function setUp(kind: string) {
  const [device, show] = KINDS[kind]!;
  const home = createFakeHome({ version: 7, ...device });
  const listed: Registration = { ...home.listed, permission: { update: true } };
  const load = (level: AccessLevel = 1, fields = {}) =>
    home.load(level, { ...listed, device: { ...listed.device, ...fields } });
  load();
  const fake = createFakeLine(home.live, listed.pk);
  const shown = show(fake.line, home);
  shown.start();
  fake.open(true);
  await settle();
  return { ...fake, ...shown, load, beginLoad: home.beginLoad, live: home.live };
}
type Test = Awaited<ReturnType<typeof setUp>>;

/** Waits longer than any device here may take to answer. */
const wait = () => vi.advanceTimersByTimeAsync(40_000);

/** Undefined where the screen shows by itself why nothing comes of it. */
const CASES: [string, problem: string | undefined, happen: (test: Test) => unknown][] = [
  ['the device stays silent', 'device_silent', wait],
  [
    'the line is dead',
    'line_dead',
    ({ isAnswering }) => {
      isAnswering.mockResolvedValue(false);
      return wait();
    },
  ],
  ['the right is taken away', undefined, ({ load }) => load(3)],
  ['an update is needed', undefined, ({ requireUpdate }) => requireUpdate(true)],
  ['the device is replaced', undefined, ({ load }) => load(1, { device_id: 'new' })],
];

describe.each(Object.keys(KINDS))('a command to %s', (kind) => {
  it.each(CASES)('ends when %s: %s', async (_, problem, happen) => {
    const test = await setUp(kind);
    test.press();
    await settle();
    expect(test.told()).toEqual([true, undefined]);
    await happen(test);
    await settle();
    expect(test.told()).toEqual([false, problem]);
  });

  it('has the home read after a silence, and blames no device for a right that is gone', async () => {
    const test = await setUp(kind);
    const stop = test.live.whenDoubted(() => setTimeout(() => test.load(3), 100));
    test.press();
    await wait();
    stop();
    expect(test.told()).toEqual([false, undefined]);
  });

  it('is over some day, whatever happens in whatever order', async () => {
    const { seed, roll } = createFakeChance();
    const test = await setUp(kind);
    test.isAnswering.mockImplementation(async () => roll(2) > 0);
    const happenings: (() => unknown)[] = [
      test.press,
      test.press,
      test.beginLoad,
      () => test.load(roll(4) ? 1 : 3, { device_id: `device ${roll(9) ? 0 : 1}` }),
      () => test.connect(roll(3) > 0),
      () => test.screen.show(roll(3) > 0),
      () => test.open(roll(3) > 0),
      () => test.requireUpdate(roll(5) === 0),
      () => vi.advanceTimersByTimeAsync(roll(20_000)),
    ];
    for (let step = 0; step < 500; step += 1) {
      await happenings[roll(happenings.length)]?.();
      await vi.advanceTimersByTimeAsync(roll(50));
    }
    test.requireUpdate(false);
    test.load();
    [test.connect, test.screen.show, test.open].forEach((restore) => restore(true));
    await vi.advanceTimersByTimeAsync(150_000);
    expect(test.told()[0], `seed ${seed}`).toBe(false);
    // Nothing that went wrong before is in the way of the next press.
    test.press();
    await settle();
    expect(test.told()[0], `seed ${seed}`).toBe(true);
  });

  it.each<[string, string | undefined, (test: Test) => unknown]>([
    ['goes out once the right is confirmed', undefined, ({ load }) => load()],
    ['is told that there is none', 'no_access', ({ load }) => load(3)],
    ['is given up', 'home_unread', () => vi.advanceTimersByTimeAsync(5000)],
  ])('waits while the home is read, and %s', async (_, problem, happen) => {
    const test = await setUp(kind);
    test.beginLoad();
    test.press();
    await settle();
    const commands = () => [...test.sent(), ...test.sent('settings_update')].length;
    expect([test.told(), commands()]).toEqual([[true, undefined], 0]);
    await happen(test);
    await settle();
    expect([test.told(), commands()]).toEqual([[!problem, problem], problem ? 0 : 1]);
  });
});
