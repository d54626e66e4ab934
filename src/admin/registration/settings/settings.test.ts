import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../../core/api/response';
import { createFakeHome } from '../../../devices/fakeHome';
import { createFakeLine } from '../../../devices/fakeLine';
import { createDeviceSettings, SETTINGS_TIMEOUT } from './createDeviceSettings';
import { buildSettingsChange } from './settingsChange';

const permission = { update: true };
const WHOLE = { lock: 0, networkled: 1, backlight: 40 };
const LINKED = { lock: 0, networkled: 1, backlight: 40, localapi: 0, autoon: 1 };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const settle = () => vi.advanceTimersByTimeAsync(0);

const registration = (ui_type: number, settings: object) => ({
  ...createFakeHome({ states: [{}], ui_type, settings: { ...settings } }).listed,
  permission,
});

it.each([
  ['a setting goes alone', 1, { ...WHOLE, localapi: 0 }, 'lock', true, undefined, { lock: 1 }],
  ['or with its whole group', 25, WHOLE, 'networkled', 0, undefined, { ...WHOLE, networkled: 0 }],
  ['never with a gap', 25, { lock: 0, networkled: 1 }, 'lock', 1, undefined, 'incomplete'],
  ['a link is added', 12, LINKED, 'autoon', true, 4, { autoon: 5 }],
  ['a link is taken away', 12, LINKED, 'autoon', false, 1, { autoon: 0 }],
  ['too bright', 1, WHOLE, 'backlight', 101, undefined, 'invalid'],
  ['dark is allowed', 1, WHOLE, 'backlight', 0, undefined, { backlight: 0 }],
  ['not told yet', 1, { lock: 0 }, 'backlight', 10, undefined, 'invalid'],
  ['not of this device', 6, { ...WHOLE, presshold: 0 }, 'presshold', 1, undefined, 'invalid'],
] as const)('%s', (_, uiType, held, field, value, bit, expected) => {
  const change = buildSettingsChange(registration(uiType, held), field, value, bit);
  expect(change.ok ? change.settings : change.reason).toEqual(expected);
});

describe('a change', () => {
  async function setUp(ui_type = 1) {
    const settings = { lock: 0, networkled: 1, backlight: 40, localapi: 0, pushbutton: 0 };
    const held = { ...settings, holdbutton: 0 };
    const home = createFakeHome({ states: [{ value: 0 }], ui_type, settings: held });
    const listed = { ...home.listed, permission };
    home.load(1, listed);
    const requestDetail = vi.fn(async (): Promise<ApiResponse> => ({
      ok: true,
      status: 200,
      data: listed,
    }));
    const { line, send, connect, screen } = createFakeLine(home.live, listed.pk);
    const controller = createDeviceSettings(line, requestDetail);
    controller.start();
    await settle();
    send.mockClear();
    const report = (news: object) => home.live.takeSettings(12, { ...held, ...news });
    return { controller, home, listed, connect, screen, requestDetail, send, report };
  }
  it('holds when the device has reported it, whatever else it reports before', async () => {
    const { controller, send, report, home } = await setUp();
    const done = controller.change('lock', 1);
    await settle();
    expect(send.mock.calls.map(([message]: unknown[]) => message)).toEqual([
      { command: 'settings_update', pk: 12, settings: { lock: 1 } },
    ]);
    report({ backlight: 70 });
    home.live.takeSettings(12, { lock: 1 });
    await settle();
    expect(controller.getSnapshot().pending).toEqual({ field: 'lock', phase: 'waiting' });
    report({ lock: 1 });
    expect(await done).toBe(true);
    expect(controller.getSnapshot()).toEqual({
      status: 'ready',
      pending: null,
      result: 'confirmed',
    });
  });

  it('is not sent again after silence, and needs another reading', async () => {
    const { controller, send, report } = await setUp();
    const done = controller.change('lock', 1);
    await vi.advanceTimersByTimeAsync(SETTINGS_TIMEOUT);
    expect([await done, controller.getSnapshot()]).toEqual([
      false,
      { status: 'error', pending: null, result: 'device_silent' },
    ]);
    expect(await controller.change('backlight', 10)).toBe(false);
    report({ lock: 1 });
    await controller.refresh();
    expect(await controller.change('lock', 1)).toBe(true);
    expect([controller.getSnapshot().result, send.mock.calls.length]).toEqual(['unchanged', 1]);
  });

  it('builds on what someone else changed while it was prepared', async () => {
    const { controller, requestDetail, send, report, listed } = await setUp();
    requestDetail.mockImplementationOnce(async () => {
      report({ lock: 1 });
      return { ok: true, status: 200, data: listed };
    });
    expect(await controller.change('lock', 1)).toBe(true);
    expect([controller.getSnapshot().result, send.mock.calls.length]).toEqual(['unchanged', 0]);
  });

  it.each<[string, (test: Awaited<ReturnType<typeof setUp>>) => void, string, string | null]>([
    ['the connection breaks', ({ connect }) => connect(false), 'error', 'line_dead'],
    ['the device goes offline', ({ home }) => home.change({ is_online: false }), 'ready', 'failed'],
    ['the right to the room is lost', ({ home, listed }) => home.load(2, listed), 'ready', null],
  ])('ends when %s', async (_, happen, status, result) => {
    const test = await setUp();
    const done = test.controller.change('lock', 1);
    await settle();
    happen(test);
    expect([await done, test.controller.getSnapshot()]).toEqual([
      false,
      { status, pending: null, result },
    ]);
  });

  it('is not sent once nobody looks', async () => {
    const { controller, send, screen } = await setUp();
    const done = controller.change('lock', 1);
    screen.show(false);
    await settle();
    expect([await done, send.mock.calls.length]).toEqual([false, 0]);
    expect(controller.getSnapshot().status).toBe('loading');
  });

  it.each([
    [403, 'permission'],
    [500, 'error'],
  ])('is refused with a reading that ends with %i', async (status, expected) => {
    const { controller, requestDetail, send } = await setUp();
    requestDetail.mockResolvedValueOnce({ ok: false, status, problem: 'CLIENT_ERROR', data: null });
    await controller.change('lock', 1);
    expect([controller.getSnapshot().status, send.mock.calls.length]).toEqual([expected, 0]);
  });
});
