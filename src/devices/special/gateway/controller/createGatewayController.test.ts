import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createLiveHome } from '../../../../core/family/liveHome';
import type { AccessLevel } from '../../../../core/model/access';
import { registerMergeRule } from '../../../../core/model/mergeRules';
import type { Channel, Device, PlainRecord } from '../../../../core/model/types';
import { createFakeLine } from '../../../fakeLine';
import { datapoint, datapointID, gatewayRegistration } from '../fakeGateway';
import { mergeGatewayInventoryRegistration } from '../model/inventory';
import { createGatewayController } from './createGatewayController';
import { gatewayStateOf } from './gatewayState';

registerMergeRule('modbus', mergeGatewayInventoryRegistration);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const KEY = `0:${datapointID(0)}`;
/** Milliseconds of one read of the home. */
const READ = 100;

/** A plant with two datapoints, its service, and the card that shows it. */
async function setUp(device: Partial<Device> = {}) {
  const home = createLiveHome();
  let served = gatewayRegistration(device);
  function load(level: AccessLevel = 1): void {
    const room = { pk: 5, name: 'Plant', permission: { level }, registrations: [served] };
    home.takeHome({ pk: 1, name: 'Home', zones: [room] }, home.moment());
    home.show({ isShown: true, isConfirmed: true });
  }
  load();

  const { line, screen, connect, open, send, sent } = createFakeLine(home, served.pk);
  let status = 200;
  let ids = 50;
  const controller = createGatewayController(line, {
    change: home.change,
    async requestDetail() {
      const answer = served;
      await new Promise((resolve) => setTimeout(resolve, READ));
      return status === 200 ? { ok: true, data: answer } : { ok: false, status };
    },
    drawId: () => datapointID((ids += 1)),
  });
  const stop = controller.start();
  open(true);
  await vi.advanceTimersByTimeAsync(3 * READ);

  let version = 10;
  const channel = (index: number, fields: PlainRecord): Channel => ({
    pk: 1000 + index,
    index,
    version: (version += 1),
    data: datapoint({ datapoint_id: datapointID(index), sort_index: index, ...fields }),
  });
  return {
    home,
    screen,
    controller,
    load,
    stop,
    open,
    connect,
    commands: () => sent(),
    questions: () => send.mock.calls.length - sent().length,
    state: () => gatewayStateOf(home.device(30) ?? served, controller.check.getSnapshot()),
    operation: () => controller.writes.getSnapshot().operations[KEY]?.status,
    result: () => controller.writes.getSnapshot().results[KEY],
    write: (value: unknown = 20) => controller.execute(KEY, value, 1),
    report: (index: number, fields: PlainRecord) =>
      home.takeReport({ pk: 30, device: { channels: [channel(index, fields)] } }),
    /** The gateway speaks of the last command. */
    answer(answered: string, fields: PlainRecord = {}) {
      const write = { request_id: datapointID(ids), status: answered };
      home.takeReport({ pk: 30, device: { channels: [channel(0, { write, ...fields })] } });
    },
    serve(next: Partial<Device>, answer = 200) {
      served = gatewayRegistration(next);
      status = answer;
    },
  };
}

it('checks the datapoints once when the dialog opens, and then commands them', async () => {
  const { questions, state, write, commands, operation, answer, result } = await setUp();
  expect([questions(), state().inventory.phase, state().synchronized]).toEqual([
    1,
    'complete',
    true,
  ]);
  expect(write()).toBe(true);
  const data = { action: 'write', datapoint_id: datapointID(0), value: 20 };
  expect(commands()).toMatchObject([{ command: 'update_state', pk: 30, index: 0, data }]);
  expect(operation()).toBe('sending');
  expect(write()).toBe(false);
  answer('accepted');
  expect(operation()).toBe('accepted');
  answer('pending');
  expect(operation()).toBe('pending');
  answer('verified', { value: 20 });
  expect([operation(), result()]).toEqual([undefined, { status: 'verified', error: '' }]);
  expect(commands()).toHaveLength(1);
});

it('refuses what may not be commanded, and keeps no word of it', async () => {
  const plant = await setUp();
  const { controller, open, write, commands, result, screen, home, load } = plant;
  expect(controller.execute(KEY, 20, 2)).toBe(false);
  open(false);
  expect(write()).toBe(false);
  open(true);
  expect(write()).toBe(false);
  await vi.advanceTimersByTimeAsync(3 * READ);
  screen.show(false);
  expect(write()).toBe(false);
  screen.show(true);
  await vi.advanceTimersByTimeAsync(3 * READ);
  load(3);
  expect(write()).toBe(false);
  load(2);
  home.takeSettings(30, { lock: 1, networkled: 0, localapi: 0, backlight: 0 });
  expect(write()).toBe(false);
  expect([commands(), result()]).toEqual([[], undefined]);
});

it('says when a value does not fit, and when nobody can hear it', async () => {
  const { write, result, connect, commands } = await setUp();
  write('20');
  expect(result()?.status).toBe('invalid');
  connect(false);
  expect(write()).toBe(false);
  expect(result()?.status).toBe('not_connected');
  expect(commands()).toEqual([]);
});

it.each([
  [30_000, {}],
  [75_000, { widget: 'pulse', value: null }],
])('waits %d ms for the last word, sends nothing again and checks', async (time, fields) => {
  const { report, write, result, answer, commands, questions } = await setUp();
  report(0, fields);
  write();
  answer('accepted', fields);
  // What the gateway says of another command does not end this one.
  report(0, { ...fields, write: { request_id: datapointID(99), status: 'verified' } });
  await vi.advanceTimersByTimeAsync(time - 1);
  expect(result()).toBeUndefined();
  const asked = questions();
  await vi.advanceTimersByTimeAsync(1);
  expect([result()?.status, questions() - asked]).toEqual(['device_silent', 1]);
  await vi.advanceTimersByTimeAsync(3 * READ);
  answer('verified', fields);
  expect([result()?.status, commands().length]).toEqual(['verified', 1]);
});

it('lets a later word replace "unknown"', async () => {
  const { write, answer, result } = await setUp();
  write();
  answer('unknown');
  expect(result()?.status).toBe('unknown');
  answer('verified', { value: 20 });
  expect(result()?.status).toBe('verified');
  answer('failed');
  expect(result()?.status).toBe('verified');
});

it('keeps a running command while the home is read, and drops it with the rights', async () => {
  const { write, operation, load, home, screen, answer, result, commands } = await setUp();
  home.show({ isShown: true, isConfirmed: false });
  write();
  await vi.advanceTimersByTimeAsync(1000);
  expect([operation(), commands().length]).toEqual(['sending', 0]);
  load();
  await vi.advanceTimersByTimeAsync(0);
  expect(commands()).toHaveLength(1);
  screen.show(false);
  home.show({ isShown: true, isConfirmed: false });
  load();
  expect(operation()).toBe('sending');
  load(3);
  await vi.advanceTimersByTimeAsync(0);
  expect(operation()).toBeUndefined();
  answer('verified');
  expect(result()).toBeUndefined();
});

it('gives a command up that waits 5 s for the home', async () => {
  const { write, home, result, commands } = await setUp();
  home.show({ isShown: true, isConfirmed: false });
  write();
  await vi.advanceTimersByTimeAsync(5000);
  expect([result()?.status, commands()]).toEqual(['home_unread', []]);
});

it('loses sight of a command with the connection, and hears of it afterwards', async () => {
  const { write, connect, result, state, answer } = await setUp();
  write();
  connect(false);
  expect([result()?.status, state().inventory.phase]).toEqual(['cancelled', 'incomplete']);
  connect(true);
  expect(state().inventory.phase).toBe('checking');
  await vi.advanceTimersByTimeAsync(3 * READ);
  expect(state().synchronized).toBe(true);
  answer('verified', { value: 20 });
  expect(result()?.status).toBe('verified');
});

it('forgets a command whose datapoint was configured anew', async () => {
  const { write, report, operation, result } = await setUp();
  write();
  report(0, { revision: 2 });
  expect([operation(), result()]).toEqual([undefined, undefined]);
});

it('commands nothing while one channel is malformed, and asks the service about it', async () => {
  const { report, state, write, questions } = await setUp();
  const asked = questions();
  report(1, { decimals: 13 });
  report(0, { value: 11 });
  expect([state().malformed, write(), questions() - asked]).toEqual([true, false, 1]);
  await vi.advanceTimersByTimeAsync(4 * READ);
  expect([state().malformed, write()]).toEqual([false, true]);
});

it('says in its dialog that the gateway is offline, and checks again when it is back', async () => {
  const { home, open, serve, state } = await setUp({ is_online: false });
  expect(state()).toMatchObject({ inventory: { error: 'offline' }, synchronized: false });
  open(false);
  serve({});
  home.takeReport({ pk: 30, device: { is_online: true } });
  open(true);
  await vi.advanceTimersByTimeAsync(3 * READ);
  expect(state().synchronized).toBe(true);
  serve({ is_online: false });
  home.takeReport({ pk: 30, device: { is_online: false } });
  await vi.advanceTimersByTimeAsync(READ);
  expect(state().inventory.error).toBe('offline');
  serve({});
  home.takeReport({ pk: 30, device: { is_online: true } });
  await vi.advanceTimersByTimeAsync(3 * READ);
  expect(state().synchronized).toBe(true);
});

it('checks again when a report speaks of other datapoints, but not twice for the same', async () => {
  const { home, report, state, questions, serve } = await setUp();
  const asked = questions();
  report(2, {});
  expect([state().inventory.phase, state().points.length]).toEqual(['checking', 2]);
  const channels = Object.values(home.device(30)?.device.channels ?? {});
  const added = {
    pk: 1002,
    index: 2,
    version: 5,
    data: datapoint({ datapoint_id: datapointID(2) }),
  };
  serve({ channels: [...channels, added] });
  await vi.advanceTimersByTimeAsync(4 * READ);
  expect([state().inventory, state().points.length]).toMatchObject([{ epoch: 2 }, 3]);
  expect(questions() - asked).toBe(1);
});

it('reads the home once for a datapoint that the service never lists', async () => {
  const { report, questions } = await setUp();
  const asked = questions();
  for (let value = 0; value < 5; value += 1) {
    report(2, { value });
    await vi.advanceTimersByTimeAsync(4 * READ);
  }
  expect(questions() - asked).toBe(1);
  report(3, {});
  await vi.advanceTimersByTimeAsync(4 * READ);
  expect(questions() - asked).toBe(2);
});

it.each([
  [500, 'unavailable'],
  [0, 'unavailable'],
  [403, 'permission'],
])('keeps everything after a check that ended with status %d', async (status, problem) => {
  const { controller, serve, state, home } = await setUp();
  serve({}, status);
  void controller.syncState();
  await vi.advanceTimersByTimeAsync(READ);
  expect(state()).toMatchObject({
    inventory: { phase: 'error', error: problem },
    synchronized: false,
  });
  expect([state().points.length, home.getSnapshot().family?.name]).toEqual([2, 'Home']);
});

it('begins anew with the gateway that takes the place of another', async () => {
  const { home, write, operation, state, serve } = await setUp();
  write();
  serve({ bridged_by: 7 });
  home.takeReport({ pk: 30, device: { bridged_by: 7, channels: [] } });
  await vi.advanceTimersByTimeAsync(0);
  expect([operation(), state().inventory.phase]).toEqual([undefined, 'checking']);
  await vi.advanceTimersByTimeAsync(3 * READ);
  expect(state()).toMatchObject({ inventory: { epoch: 1 }, synchronized: true });
});

it('keeps a draft until the gateway has verified it', async () => {
  const { controller, state, write, answer } = await setUp();
  const [point] = state().points;
  const draft = () => controller.drafts.getSnapshot()[KEY]?.text;
  controller.drafts.edit(point!, '20');
  write();
  answer('failed');
  expect(draft()).toBe('20');
  write();
  controller.drafts.edit(point!, '30');
  answer('verified', { value: 20 });
  expect(draft()).toBe('30');
  write(30);
  answer('verified', { value: 30 });
  expect(draft()).toBeUndefined();
});
