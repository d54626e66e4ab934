import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { channelZero } from '../channelZero';
import { createFakeSpecial } from '../fakeSpecial';
import { createDoorbellController } from './createDoorbellController';
import { readDoorbellConfig, readDoorbellFeedback } from './doorbellModel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const config = {
  free_brightness: 0,
  welcome_brightness: 50,
  trigger_brightness: 100,
  trigger_distance_mm: 100,
  welcome_distance_mm: 300,
};

function setUp() {
  const fake = createFakeSpecial(29, { ...config, mode: 'free', ringing: false });
  const controller = createDoorbellController(fake.line);
  const stop = controller.start();
  return {
    ...fake,
    controller,
    stop,
    answer: fake.send,
    edit: controller.edit,
    save: controller.save,
    tell: (change: PlainRecord, version?: number) => fake.report({ ...config, ...change }, version),
    channel: () => channelZero(fake.live.device(12)),
    /** What is unsaved, whether it is being saved, and how the last save ended. */
    state() {
      const { changes, pending, result } = controller.getSnapshot();
      return [changes, pending !== null, result?.status];
    },
  };
}

it('asks for the state whenever it, or its dialog, comes into view', () => {
  const { open, sent, screen } = setUp();
  const asked = () => sent('get_state').length;
  expect(asked()).toBe(1);
  open(true);
  expect(asked()).toBe(2);
  screen.show(false);
  screen.show(true);
  expect(asked()).toBe(3);
  open(false);
  screen.show(false);
  screen.show(true);
  expect(asked()).toBe(4);
});

it('keeps the configuration when a report of it cannot be read, and takes what else it tells', () => {
  const { tell, channel } = setUp();
  tell({ free_brightness: '9', mode: 'welcome', ringing: true }, 101);
  expect(readDoorbellConfig(channel())).toEqual(config);
  expect(readDoorbellFeedback(channel())).toMatchObject({ mode: 'welcome', ringing: true });
  tell({ mode: 'trigger' }, 99);
  expect(readDoorbellFeedback(channel()).mode).toBe('welcome');
});

describe('editing', () => {
  it('keeps what was typed, until it is what the device has', () => {
    const { edit, tell, state } = setUp();
    edit('trigger_distance_mm', '۲۰');
    edit('free_brightness', 5);
    tell({ welcome_brightness: 60 }, 101);
    expect(state()[0]).toEqual({ trigger_distance_mm: '۲۰', free_brightness: 5 });
    edit('trigger_distance_mm', '۱۰۰');
    expect(state()[0]).toEqual({ free_brightness: 5 });
  });

  it('goes on while the home is read, and not without the right or under an update', () => {
    const { edit, beginLoad, list, requireUpdate, state } = setUp();
    beginLoad();
    edit('free_brightness', 5);
    list();
    requireUpdate(true);
    edit('free_brightness', 6);
    requireUpdate(false);
    list({}, 2);
    edit('free_brightness', 7);
    expect(state()[0]).toEqual({ free_brightness: 5 });
  });
});

describe('a save', () => {
  it.each([
    ['the wanted values', { free_brightness: 5 }, [{}, false, 'success']],
    ['these and others', { free_brightness: 5, welcome_brightness: 1 }, [{}, false, 'success']],
    ['another value', { free_brightness: 7 }, [{}, false, 'rejected']],
    ['other fields', { welcome_brightness: 1 }, [{ free_brightness: '5' }, true, undefined]],
    ['what was before', {}, [{ free_brightness: '5' }, true, undefined]],
    ['nonsense', { free_brightness: -5 }, [{ free_brightness: '5' }, true, undefined]],
  ])('is settled by a live report of %s', async (_, change, expected) => {
    const { edit, save, sent, tell, state } = setUp();
    edit('free_brightness', '5');
    expect(save()).toBe(true);
    expect(sent()).toEqual([
      { command: 'update_state', pk: 12, index: 0, data: { free_brightness: 5 } },
    ]);
    tell(change, 101);
    expect(state()).toEqual(expected);
  });

  it('is not settled by a reply, and refuses other edits meanwhile', async () => {
    const { edit, save, list, tell, state, controller } = setUp();
    edit('free_brightness', 5);
    save();
    edit('welcome_brightness', 1);
    controller.discard();
    expect(save()).toBe(false);
    list({ channels: [{ index: 0, version: 101, data: { ...config, free_brightness: 5 } }] });
    expect(state()).toEqual([{ free_brightness: 5 }, true, undefined]);
    tell({ free_brightness: 5 }, 101);
    expect(state()).toEqual([{}, false, 'success']);
  });

  it.each([
    ['device_silent', true],
    ['line_dead', false],
  ])('without an answer keeps the changes; a late success is one: %s', async (problem, answers) => {
    const { edit, save, tell, state, isAnswering } = setUp();
    isAnswering.mockResolvedValueOnce(answers);
    edit('free_brightness', 5);
    edit('welcome_brightness', 60);
    save();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(state()).toEqual([{ free_brightness: 5, welcome_brightness: 60 }, false, problem]);
    tell({ free_brightness: 5, welcome_brightness: 60 }, 101);
    expect(state()).toEqual([{}, false, 'success']);
  });

  it('that somebody else seemed to undo is a success once the device shows it', () => {
    const { edit, save, tell, state } = setUp();
    edit('free_brightness', 5);
    save();
    tell({ free_brightness: 7 }, 101);
    expect(state()).toEqual([{}, false, 'rejected']);
    tell({ free_brightness: 5 }, 102);
    expect(state()).toEqual([{}, false, 'success']);
  });

  it('ignores the late answer to the one before', async () => {
    const { edit, save, tell, state } = setUp();
    edit('free_brightness', 5);
    save();
    await vi.advanceTimersByTimeAsync(10_000);
    edit('free_brightness', 6);
    save();
    tell({ free_brightness: 5 }, 101);
    expect(state()).toEqual([{ free_brightness: 6 }, true, undefined]);
    tell({ free_brightness: 6 }, 102);
    expect(state()).toEqual([{}, false, 'success']);
  });

  it.each([
    [{ type: 'Unavailable', ok: false, reason: 'not-connected' } as const, 'not_connected'],
    [
      { type: 'FirmwareUpdateRequired', ok: false, reason: 'firmware-required' } as const,
      undefined,
    ],
  ])('that is refused with %j keeps the changes', async (refusal, status) => {
    const { edit, save, answer, state } = setUp();
    edit('free_brightness', 5);
    answer.mockResolvedValueOnce(refusal);
    save();
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual([{ free_brightness: 5 }, false, status]);
  });

  it('of invalid values, or of nothing, sends nothing', async () => {
    const { edit, save, sent, state } = setUp();
    save();
    expect(state()[2]).toBe('invalid');
    edit('welcome_distance_mm', 119);
    save();
    expect(state()[2]).toBe('invalid');
    expect(sent()).toEqual([]);
  });

  it('waits while the home is read, and ends with the right', async () => {
    const { edit, save, beginLoad, list, sent, state, tell } = setUp();
    edit('free_brightness', 5);
    beginLoad();
    save();
    // Somebody else changed the same value just before: that is no answer.
    tell({ free_brightness: 7 }, 101);
    await vi.advanceTimersByTimeAsync(1000);
    expect([sent(), state()[1]]).toEqual([[], true]);
    list();
    await vi.advanceTimersByTimeAsync(0);
    expect(sent()).toHaveLength(1);
    list({}, 2);
    await vi.advanceTimersByTimeAsync(0);
    expect(state()).toEqual([{ free_brightness: 5 }, false, undefined]);
  });

  it('goes on while nobody looks, and ends with the report or its time', async () => {
    const { edit, save, screen, tell, state } = setUp();
    edit('free_brightness', 5);
    save();
    screen.show(false);
    expect(state()).toEqual([{ free_brightness: 5 }, true, undefined]);
    tell({ free_brightness: 5 }, 101);
    expect(state()).toEqual([{}, false, 'success']);
    edit('free_brightness', 6);
    screen.show(true);
    save();
    screen.show(false);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(state()).toEqual([{ free_brightness: 6 }, false, 'device_silent']);
  });

  it('of a replaced device is forgotten, and its reports change nothing', async () => {
    const { edit, save, list, report, channel, state } = setUp();
    edit('free_brightness', 5);
    save();
    list({ device_id: 'new' });
    expect(state()).toEqual([{}, false, undefined]);
    report({ ...config, free_brightness: 5 }, 101, { device_id: 'sim-12' });
    expect(channel()?.data['free_brightness']).toBe(0);
  });
});
