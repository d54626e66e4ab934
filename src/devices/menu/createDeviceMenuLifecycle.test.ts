/*
 * Runs the menu lifecycle against mocked requests, then checks both what its promises resolve to
 * and what its store holds afterwards. `setUp` builds a new menu around an input object that the
 * menu reads again at every decision, so a test changes the surroundings by assigning a field,
 * without telling the menu. Replies are swapped through the mocks, and their call counts show when
 * requests are shared or repeated. The table at the end stands apart: it needs no menu and puts
 * the permission rules through combinations of level, connection and panel.
 */
import { describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import type { Registration } from '../../core/model/types';
import { createFakeHome } from '../fakeHome';
import { createDeviceMenuLifecycle } from './createDeviceMenuLifecycle';
import type { DeviceMenuInput } from './deviceMenuDetail';
import { type DeviceMenuAction, deviceMenuPermission } from './deviceMenuPermission';

const permission = { edit: true, edit_channels: true, edit_zone: true, update: true };
const home = createFakeHome({ states: [{ value: 0 }] });
const card: Registration = { ...home.reg(), permission };
/**
 * Passes `validDeviceMenuDetail` as it stands: the pk and family match the input, the product has
 * a text name, and settings and company are records, for which empty ones suffice. Tests break one
 * of these at a time.
 */
const detail = {
  pk: 12,
  name: 'Lamp',
  permission,
  family: { pk: 1 },
  device: {
    ...home.listed.device,
    product: { name: 'Switch' },
    settings: {},
    company: {},
  },
};

const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
/**
 * Only the status tells one refusal from another here, since the lifecycle picks its message by
 * comparing it with 403.
 */
const refused = (status: number): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: null,
});

function setUp() {
  const input: DeviceMenuInput = {
    registration: card,
    family: { pk: 1 },
    sessionGeneration: 1,
    familyGeneration: 1,
    selectedFamilyID: 1,
    familyStatus: 'ready',
    panelEnabled: false,
    policyGeneration: 0,
    active: true,
  };
  const requestDetail = vi.fn(async () => ok(detail));
  const deleteDetail = vi.fn(async () => ok({}));
  const menu = createDeviceMenuLifecycle({ getInput: () => input, requestDetail, deleteDetail });
  return { input, requestDetail, deleteDetail, menu, status: () => menu.getSnapshot().status };
}

describe('the detail', () => {
  it('is loaded once for all who ask meanwhile, and again when the menu opens', async () => {
    const { menu, requestDetail, status } = setUp();
    // `open` stores its flight before its first await, so the two later calls find it and join it,
    // even the one that forces a reading.
    await Promise.all([menu.open(), menu.load(), menu.authorize('edit', undefined, true)]);
    expect(status()).toBe('ready');
    // The store is ready with data for the same surroundings, so this is answered without a
    // request; `open` below forces the second one.
    await menu.load();
    expect(requestDetail).toHaveBeenCalledTimes(1);
    await menu.open();
    expect(requestDetail).toHaveBeenCalledTimes(2);
  });

  it('cannot give what the card denies', async () => {
    const { menu, input } = setUp();
    const device = { ...card.device, is_online: false };
    // Assigns a copy, because `card` is shared by the whole file. The denied edit flag must
    // outlast the granted one in the reply, while update, on which this card is silent, comes from
    // the reply.
    input.registration = { ...card, device, permission: { edit: false } };
    const loaded = await menu.open();
    expect(loaded).toMatchObject({
      ok: true,
      data: { permission: { edit: false, update: true }, device: { is_online: false } },
    });
    await expect(menu.authorize('delete')).resolves.toMatchObject({ reason: 'permission' });
    await expect(menu.authorize('settings')).resolves.toMatchObject({ reason: 'offline' });
  });

  // The last two replies succeed as requests but fail the check of their content: one is about pk
  // 13 instead of 12, the other has no company record.
  it.each([
    [refused(403), 'permission', 'requestState.permissionMessage'],
    [refused(500), 'error', 'requestState.errorMessage'],
    [ok({ ...detail, pk: 13 }), 'error', 'requestState.invalidMessage'],
    [
      ok({ ...detail, device: { ...detail.device, company: null } }),
      'error',
      'requestState.invalidMessage',
    ],
  ])('that comes as %o ends as "%s"', async (reply, status, messageKey) => {
    const { menu, requestDetail } = setUp();
    requestDetail.mockResolvedValue(reply);
    await expect(menu.open()).resolves.toEqual({ ok: false, messageKey });
    expect(menu.getSnapshot()).toMatchObject({ status, data: null, messageKey });
  });

  it.each<[string, (test: ReturnType<typeof setUp>) => void]>([
    ['the menu was closed', ({ menu }) => menu.close()],
    ['another home was chosen', ({ input }) => void (input.selectedFamilyID = 2)],
    ['the card went away', ({ menu }) => menu.dispose()],
    ['the app went to the background', ({ input }) => void (input.active = false)],
  ])('counts no more when %s meanwhile', async (_, happen) => {
    const test = setUp();
    const loading = test.menu.open();
    // Lets the launched step run, so that the request is already out when the change happens, but
    // its reply has not been handled yet.
    await Promise.resolve();
    happen(test);
    await expect(loading).resolves.toEqual({ ok: false, cancelled: true });
    expect(test.menu.getSnapshot().data).toBeNull();
  });
});

describe('deleting', () => {
  it('asks the service for the rights once more', async () => {
    const { menu, deleteDetail, requestDetail } = setUp();
    await menu.open();
    const owner = menu.capture();
    // The card denies nothing, so the merged rights follow this second reply, which `remove`
    // fetches although the store is ready.
    requestDetail.mockResolvedValue(ok({ ...detail, permission: { edit: false } }));
    await expect(menu.remove(owner)).resolves.toMatchObject({ reason: 'permission' });
    expect(deleteDetail).not.toHaveBeenCalled();
    requestDetail.mockResolvedValue(ok(detail));
    // Both calls come in the same step; the second finds the first deletion under way and gets its
    // result.
    await expect(Promise.all([menu.remove(owner), menu.remove(owner)])).resolves.toEqual([
      { ok: true },
      { ok: true },
    ]);
    expect(deleteDetail).toHaveBeenCalledTimes(1);
  });

  it('that fails leaves nothing to act on', async () => {
    const { menu, deleteDetail, status } = setUp();
    await menu.open();
    deleteDetail.mockResolvedValue(refused(500));
    await expect(menu.remove(menu.capture())).resolves.toMatchObject({ ok: false });
    expect(status()).toBe('error');
  });
});

// The four words of a row stand in the order of the `verdict` calls in `results`.
it.each<[DeviceMenuAction, string]>([
  ['about', 'ok permission ok ok'],
  ['update', 'ok permission offline permission'],
  ['edit', 'permission permission ok permission'],
  ['settings', 'permission permission offline permission'],
  ['delete', 'permission permission ok permission'],
])('%s for who may use, who may look, offline, and on a wall panel: %s', (action, expected) => {
  const verdict = (level: 1 | 2 | 3, is_online: boolean, isPanel = false) => {
    const registration = home.load('ready', level);
    // The flags are the same fully granted ones throughout, so the cases differ only by level,
    // connection and panel.
    const device = { ...registration.device, is_online };
    const result = deviceMenuPermission({ ...registration, permission, device }, action, isPanel);
    return result.ok ? 'ok' : result.reason;
  };
  const results = [verdict(2, true), verdict(3, true), verdict(1, false), verdict(1, true, true)];
  expect(results.join(' ')).toBe(expected);
});
