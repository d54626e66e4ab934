import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createLiveHome } from '../../../../core/family/liveHome';
import { registerMergeRule } from '../../../../core/model/mergeRules';
import type { Channel, PlainRecord, Registration } from '../../../../core/model/types';
import { createFakeChance } from '../../../../core/shapes/fakeChance';
import { createFakeLine } from '../../../fakeLine';
import { datapoint, datapointID, gatewayRegistration, gatewayStatus } from '../fakeGateway';
import { mergeGatewayInventoryRegistration } from '../model/inventory';
import { modbusGatewayIdentityKey } from '../model/points';
import { createGatewayController } from './createGatewayController';
import { gatewayStateOf } from './gatewayState';

registerMergeRule('modbus', mergeGatewayInventoryRegistration);

/** Whatever order things happen in must hold. `SEED=… npm test unit gateway/controller` repeats a run. */
const { seed, roll, pick } = createFakeChance();
const STEPS = 1500;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it(`holds whatever the order of events (seed ${seed})`, async () => {
  const home = createLiveHome();
  const { line, screen, send, open, connect: setConnected } = createFakeLine(home, 30);
  let isConnected = true;
  let ids = 0;

  // The plant and the service that speaks for it.
  let channels: Channel[] = [];
  /** Versions at the last change of description. */
  const described: PlainRecord = {};
  /** Reports on their way: they keep their order, and a cut line loses them. */
  let frames: Channel[] = [];
  const points = () => channels.filter(({ data }) => data['enabled'] === true);
  const sent = new Set<unknown>();

  function change(index: number, fields: PlainRecord, isDescription = false): void {
    const held = channels[index];
    const version = Number(held?.version ?? 0) + 1;
    const data = { ...(held?.data ?? datapoint({ datapoint_id: datapointID(index) })), ...fields };
    const next: Channel = { pk: 1000 + index, index, version, data };
    channels = channels.toSpliced(index, 1, next);
    if (isDescription) described[index] = version;
    if (isConnected) frames.push(next);
  }
  function serve(): Registration {
    const gateway_status = gatewayStatus({ ...described }, points().length);
    return gatewayRegistration({ channels: [...channels], gateway_status });
  }
  function load(askedAt = home.moment()): void {
    const room = { pk: 5, name: 'Plant', permission: { level: 1 }, registrations: [serve()] };
    home.takeHome({ pk: 1, name: 'Home', zones: [room] }, askedAt);
    home.show({ isShown: true, isConfirmed: true });
  }
  const deliver = () => {
    const next = frames.shift();
    if (next) home.takeReport({ pk: 30, device: { channels: [next] } });
  };

  [0, 1, 2].forEach((index) => change(index, { sort_index: index }, true));
  load();
  send.mockImplementation(async ({ command, index = 0, data = {} }) => {
    if (!isConnected) return { type: 'Unavailable', ok: false, reason: 'not-connected' };
    if (command === 'update_state') {
      expect(sent.has(data['request_id'])).toBe(false);
      sent.add(data['request_id']);
      const status = pick(['accepted', 'verified', 'verified', 'failed', 'unknown']);
      const value = status === 'verified' ? { value: data['value'] } : {};
      const write = { request_id: data['request_id'], status };
      setTimeout(() => change(index, { ...value, write }), roll(40_000));
    }
    return { type: 'WS', ok: true };
  });
  const controller = createGatewayController(line, {
    change: home.change,
    async requestDetail() {
      const askedAt = home.moment();
      await new Promise((resolve) => setTimeout(resolve, roll(3000)));
      if (roll(10) === 0) return { ok: false, status: pick([500, 502, 0]) };
      const data = serve();
      load(askedAt);
      return { ok: true, data };
    },
    drawId: () => `3f2b8c1e-5d4a-4e6f-9a7b-${String((ids += 1)).padStart(12, '0')}`,
  });
  controller.start();
  open(true);

  const state = () => gatewayStateOf(home.device(30)!, controller.check.getSnapshot());
  function connect(next: boolean): void {
    if (!next) frames = [];
    isConnected = next;
    setConnected(next);
  }
  const steps: [weight: number, step: () => unknown][] = [
    [8, () => change(pick(points())?.index ?? 0, { value: roll(100) })],
    [
      1,
      () =>
        change(pick(points())?.index ?? 0, { revision: 2 + roll(1e6), title: `T${roll(9)}` }, true),
    ],
    [1, () => channels.length < 20 && change(channels.length, {}, true)],
    [
      1,
      () =>
        points().length > 1 &&
        change(pick(points())?.index ?? 0, { enabled: false, configured: false }, true),
    ],
    [12, deliver],
    [1, () => connect(!isConnected || roll(3) > 0)],
    [1, () => screen.show(roll(3) > 0)],
    [1, () => load()],
    [1, () => void controller.syncState()],
    [
      6,
      () => {
        const point = pick(state().points);
        if (point)
          void controller.execute(modbusGatewayIdentityKey(point), roll(100), point.revision);
      },
    ],
    [6, () => vi.advanceTimersByTimeAsync(roll(4000))],
  ];
  const bag = steps.flatMap(([weight, step]) => Array<() => unknown>(weight).fill(step));

  for (let count = 0; count < STEPS; count += 1) {
    await pick(bag)?.();
    const { operations, results } = controller.writes.getSnapshot();
    expect(Object.keys(operations).filter((key) => key in results)).toEqual([]);
  }
  expect(sent.size).toBeGreaterThan(0);

  // Everything calms down, and the person asks once more.
  screen.show(true);
  connect(true);
  await vi.advanceTimersByTimeAsync(80_000);
  for (let tries = 0; tries < 20 && (frames.length > 0 || !state().synchronized); tries += 1) {
    while (frames.length > 0) deliver();
    await Promise.all([controller.syncState(), vi.advanceTimersByTimeAsync(15_000)]);
  }
  expect(state()).toMatchObject({ synchronized: true, malformed: false });
  const shown = new Map(state().points.map(({ index, value, title }) => [index, [value, title]]));
  const real = points().map(
    ({ index = 0, data }) => [index, [data['value'], data['title']]] as const,
  );
  expect(shown).toEqual(new Map(real));
  expect(controller.isBusy()).toBe(false);
});
