import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { createFakeSpecial } from '../fakeSpecial';
import { createSoravelController } from './createSoravelController';
import { ALL_CURTAINS, CURTAIN_COUNT, type SoravelRequest } from './soravelModel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const masks = (...first: number[]) => [
  ...first,
  ...Array<number>(CURTAIN_COUNT - first.length).fill(0),
];

function setUp(data: PlainRecord = {}, listed = {}) {
  const fake = createFakeSpecial(28, { paired: masks(7, 1), ...data }, listed);
  const controller = createSoravelController(fake.line);
  const stop = controller.start();
  return {
    ...fake,
    controller,
    stop,
    send: controller.sendCommand,
    answer: fake.send,
    tell: (event: PlainRecord, version?: number) =>
      fake.report({ paired: masks(7, 1), ...event }, version),
    /** What runs, and how the last operation ended. */
    state() {
      const { operation, lastResult } = controller.getSnapshot();
      return [operation?.status, lastResult?.status];
    },
  };
}

const up = { action: 'send', curtain: 1, command: 'up' } satisfies SoravelRequest;
const learn = { action: 'learn', curtain: 3, command: 'up' } satisfies SoravelRequest;

it('is ready once the device has spoken since the dialog was opened', async () => {
  const { controller, open, sent, tell, list, connect, screen } = setUp();
  const asked = () => sent('get_state').length;
  const ready = () => controller.getSnapshot().ready;
  expect([asked(), ready()]).toEqual([1, false]);
  open(true);
  expect([asked(), ready()]).toEqual([2, false]);
  tell({ action: 'state' }, 100);
  expect(ready()).toBe(true);
  list({ is_online: false });
  expect([asked(), ready()]).toEqual([2, false]);
  list();
  expect([asked(), ready()]).toEqual([3, false]);
  screen.show(false);
  screen.show(true);
  expect(asked()).toBe(4);
  tell({ action: 'state' }, 100);
  connect(false);
  connect(true);
  expect([asked(), ready()]).toEqual([5, true]);
});

it('is not made ready by a report without valid masks, which changes nothing', () => {
  const { controller, open, report, live } = setUp();
  open(true);
  report({ paired: [1, 2], action: 'send', status: 'success' }, 101);
  expect(controller.getSnapshot()).toMatchObject({ ready: false, lastResult: null });
  expect(Object.values(live.device(12)!.device.channels)[0]?.data['paired']).toHaveLength(32);
});

describe('a command', () => {
  it('shows at once and ends with the report of the device', async () => {
    const { send, sent, state, tell } = setUp();
    expect(send(up)).toBe(true);
    expect(sent()).toEqual([{ command: 'update_state', pk: 12, index: 0, data: up }]);
    expect(state()).toEqual(['pending', undefined]);
    tell({ ...up, status: 'success' }, 100);
    expect(state()).toEqual(['pending', undefined]);
    tell({ ...up, status: 'sending' }, 101);
    expect(state()).toEqual(['sending', undefined]);
    tell({ ...up, status: 'success' }, 102);
    expect(state()).toEqual([undefined, 'success']);
    await vi.advanceTimersByTimeAsync(200_000);
    expect(state()).toEqual([undefined, 'success']);
  });

  it('needs no version before the first report', async () => {
    const { send, state, report, list } = setUp();
    list({ device_id: 'new', channels: [] });
    report({ paired: masks(7) });
    send(up);
    report({ paired: masks(7), ...up, status: 'success' }, 1);
    expect(state()).toEqual([undefined, 'success']);
  });

  it.each([
    [up, 10_000],
    [learn, 70_000],
    [{ ...up, curtain: ALL_CURTAINS }, 130_000],
  ])('%j is given up after %d ms', async (request, patience) => {
    const { send, state } = setUp();
    send(request);
    await vi.advanceTimersByTimeAsync(patience - 1);
    expect(state()).toEqual(['pending', undefined]);
    await vi.advanceTimersByTimeAsync(1);
    expect(state()).toEqual([undefined, 'client_timeout']);
  });

  it('is answered by nothing that the device tells before it has left', async () => {
    const { send, state, tell, beginLoad, list, sent } = setUp();
    beginLoad();
    send(up);
    tell({ ...up, status: 'success' }, 101);
    expect(state()).toEqual(['pending', undefined]);
    list();
    await vi.advanceTimersByTimeAsync(0);
    expect(sent()).toHaveLength(1);
    tell({ ...up, status: 'success' }, 102);
    expect(state()).toEqual([undefined, 'success']);
  });

  it('to stop goes out again when the device was too busy to take it', async () => {
    const { send, state, tell, sent } = setUp();
    const stop = { ...up, command: 'stop' } as const;
    send(up);
    tell({ ...up, status: 'sending' }, 101);
    send(stop);
    tell({ ...stop, status: 'busy' }, 102);
    expect(state()).toEqual(['pending', undefined]);
    tell({ ...up, status: 'success' }, 103);
    expect(sent().map(({ data }) => data)).toEqual([up, stop, stop]);
    expect(state()).toEqual(['pending', undefined]);
    tell({ ...stop, status: 'success' }, 104);
    expect(state()).toEqual([undefined, 'success']);
  });

  it('to stop does not go out again after the phone has slept', () => {
    const { send, tell, sent } = setUp();
    const stop = { ...up, command: 'stop' } as const;
    tell({ ...up, status: 'sending' }, 101);
    send(stop);
    tell({ ...stop, status: 'busy' }, 102);
    // Its timers sleep with it.
    vi.setSystemTime(Date.now() + 600_000);
    tell({ action: 'state' }, 103);
    expect(sent()).toHaveLength(1);
  });

  it('to stop is done with the first answer, however often it was pressed', () => {
    const { send, state, tell, sent } = setUp();
    const stop = { ...up, command: 'stop' } as const;
    send(stop);
    tell({ ...stop, status: 'sending' }, 101);
    send(stop);
    tell({ ...stop, status: 'busy' }, 102);
    tell({ ...stop, status: 'success' }, 103);
    expect(state()).toEqual([undefined, 'success']);
    expect(sent()).toHaveLength(2);
  });

  it('replaces the one before, whose late answer and time limit change nothing', async () => {
    const { send, answer, state, controller } = setUp();
    let refuse = () => {};
    answer.mockImplementationOnce(
      () =>
        new Promise((resolve) => {
          refuse = () => resolve({ type: 'Unavailable', ok: false, reason: 'not-connected' });
        }),
    );
    send(up);
    await vi.advanceTimersByTimeAsync(9000);
    send({ ...up, command: 'stop' });
    refuse();
    await vi.advanceTimersByTimeAsync(5000);
    expect(state()).toEqual(['pending', undefined]);
    expect(controller.getSnapshot().operation?.command).toBe('stop');
  });

  it('that cannot leave fails at once, without blaming the device', async () => {
    const { send, answer, controller } = setUp();
    answer.mockResolvedValueOnce({ type: 'Unavailable', ok: false, reason: 'not-connected' });
    send(up);
    await vi.advanceTimersByTimeAsync(0);
    expect(controller.getSnapshot()).toMatchObject({
      operation: null,
      lastResult: { status: 'failed', problem: 'not_connected' },
    });
  });

  it('waits while the home is read, and is not sent when the right was lost', async () => {
    const { send, sent, beginLoad, list, state, controller } = setUp();
    beginLoad();
    send(up);
    await vi.advanceTimersByTimeAsync(1000);
    expect([sent(), state()]).toEqual([[], ['pending', undefined]]);
    list();
    await vi.advanceTimersByTimeAsync(0);
    expect(sent()).toHaveLength(1);

    beginLoad();
    send({ ...up, command: 'down' });
    list({}, 3);
    await vi.advanceTimersByTimeAsync(0);
    expect([sent().length, state()]).toEqual([1, [undefined, 'failed']]);
    expect(controller.getSnapshot().lastResult?.problem).toBe('no_access');
  });

  it('is refused to who may not, and while an update is required, but for a cancel', async () => {
    const { send, sent, list, requireUpdate, state } = setUp();
    requireUpdate(true);
    expect(send(up)).toBe(false);
    expect(send({ action: 'cancel' })).toBe(true);
    requireUpdate(false);
    list({}, 2);
    expect(send(learn)).toBe(false);
    expect(send(up)).toBe(true);
    list({ is_online: false }, 2);
    expect(send(up)).toBe(false);
    expect(sent().map(({ data }) => data?.['action'])).toEqual(['cancel', 'send']);
    expect(state()[0]).toBe('pending');
  });
});

describe('an operation', () => {
  it('survives a reload of the home, and a loss of rights that it does not need', async () => {
    const { send, list, beginLoad, state } = setUp();
    send(up);
    beginLoad();
    list({}, 2);
    expect(state()).toEqual(['pending', undefined]);
    list({}, 3);
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual([undefined, undefined]);
  });

  it('of teaching ends with the right to edit', async () => {
    const { send, list, state } = setUp();
    send(learn);
    list({}, 2);
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual([undefined, undefined]);
  });

  it('of a replaced device is forgotten, and its reports change nothing', async () => {
    const { send, list, tell, report, state } = setUp();
    send(up);
    list({ device_id: 'new', pk: 113 });
    expect(state()).toEqual([undefined, undefined]);
    report({ paired: masks(), ...up, status: 'success' }, 105, { pk: 112 });
    report({ paired: masks(), ...up, status: 'success' }, 105, { device_id: 'sim-12' });
    expect(state()).toEqual([undefined, undefined]);
    tell({ ...up, status: 'busy' }, 106);
    expect(state()).toEqual([undefined, 'busy']);
  });

  it('goes on while nobody looks; on return the device says whether it still runs', () => {
    const { tell, state, screen } = setUp();
    tell({ ...learn, status: 'learning' }, 101);
    screen.show(false);
    expect(state()).toEqual(['learning', undefined]);
    screen.show(true);
    tell({ ...learn, status: 'learning' }, 101);
    expect(state()).toEqual(['learning', undefined]);
    screen.show(false);
    screen.show(true);
    tell({ action: 'state' }, 103);
    expect(state()).toEqual([undefined, undefined]);
  });

  it('is over when the device, asked after a lost connection, tells of none', () => {
    const { tell, state, connect } = setUp();
    tell({ ...learn, status: 'learning' }, 101);
    tell({ action: 'state' }, 102);
    expect(state()).toEqual(['learning', undefined]);
    connect(false);
    connect(true);
    tell({ action: 'state' }, 103);
    expect(state()).toEqual([undefined, undefined]);
  });

  it('that never left is over when the device tells of none over a new connection', () => {
    const { send, tell, state, connect, controller } = setUp();
    send({ ...up, curtain: ALL_CURTAINS });
    controller.syncState();
    tell({ action: 'state' }, 100);
    expect(state()).toEqual(['pending', undefined]);
    connect(false);
    expect(state()).toEqual(['pending', undefined]);
    connect(true);
    tell({ action: 'state' }, 100);
    expect(state()).toEqual([undefined, 'failed']);
    expect(controller.getSnapshot().lastResult?.problem).toBe('line_dead');
  });

  it('that was over before the device was shown does not come back', () => {
    const event = { ...up, status: 'success' };
    const { tell, state } = setUp(event);
    tell(event, 100);
    expect(state()).toEqual([undefined, undefined]);
  });
});

it('learns and forgets in the demo home', async () => {
  const { send, sent, live, state } = setUp({}, { __mock: true });
  const learned = () => Object.values(live.device(12)!.device.channels)[0]?.data['paired'];
  send({ ...learn, curtain: 4, command: 'down' });
  await vi.advanceTimersByTimeAsync(180);
  expect([learned(), state()]).toEqual([masks(7, 1), ['learning', undefined]]);
  await vi.advanceTimersByTimeAsync(2500);
  expect([learned(), state()]).toEqual([masks(7, 1, 0, 4), [undefined, 'success']]);
  send({ action: 'forget', curtain: 4, command: 'down' });
  await vi.advanceTimersByTimeAsync(180);
  expect(learned()).toEqual(masks(7, 1));
  expect(sent()).toEqual([]);
});
