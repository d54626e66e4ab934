import { describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { accessForLevel } from '../../core/model/access';
import type { Registration } from '../../core/model/types';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import { routes } from '../../core/routes';
import type { SessionSnapshot } from '../../core/session/createSessionController';
import { createStore } from '../../core/shapes/store';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import { createDeviceMenu } from './createDeviceMenu';
import {
  type DeviceMenuAction,
  deviceMenuEntries,
  deviceMenuPermission,
} from './deviceMenuPermission';

const permission = { edit: true, edit_channels: true, edit_zone: true, update: true };
const refused = (status: number): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: null,
});

function setUp({ granted = true } = {}) {
  const home = createFakeHome({ states: [{ value: 0 }] });
  const { device } = home.listed;
  const detail: Registration = {
    ...home.listed,
    permission: granted ? permission : { edit: false, update: false },
    device: { ...device, product: { name: 'Switch' }, settings: {}, company: {} },
  };
  /** As the API does it: the answer reaches the live home first. */
  const answer = (data: unknown): ApiResponse => {
    home.live.takeReply(data, home.live.moment());
    return { ok: true, status: 200, data };
  };
  const session = createStore<SessionSnapshot>({
    generation: 1,
    status: 'authenticated',
    token: 'x',
    notice: null,
  });
  const screen = createFakeScreen();
  const withdraw = vi.fn();
  const ports = {
    requestDetail: vi.fn(async () => answer(detail)),
    deleteDetail: vi.fn(async (): Promise<ApiResponse> => ({ ok: true, status: 200, data: {} })),
    open: vi.fn(),
    onDeleted: vi.fn(),
    tellNotDeleted: vi.fn(),
    withdraw,
    confirmDeletion: vi.fn((_onAccept: () => void, _onCancel: () => void) => withdraw),
    warn: vi.fn(),
  };
  const menu = createDeviceMenu({
    ...ports,
    home: home.live,
    session,
    panel: createPanelRuntime(home.live),
    screen,
  });
  const stop = menu.start();
  return { ...ports, home, detail, answer, menu, stop, screen, session, state: menu.getSnapshot };
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

async function open(test: ReturnType<typeof setUp>): Promise<void> {
  test.menu.show(12);
  await settled();
}

describe('the menu of a screen', () => {
  it('opens one screen for one choice, after a fresh reading of the device', async () => {
    const test = setUp();
    await open(test);
    expect(test.state()).toMatchObject({ pk: 12, isOpen: true, status: 'ready' });
    test.menu.choose('update');
    await settled();
    expect(test.open.mock.calls).toEqual([[routes.REGISTRATION_UPDATE, 12]]);
    expect([test.state().isOpen, test.requestDetail.mock.calls.length]).toEqual([false, 2]);
  });

  it('closes with the word that the device is gone, which others may have deleted', async () => {
    const test = setUp();
    test.requestDetail.mockResolvedValue(refused(404));
    await open(test);
    expect([test.state().isOpen, test.warn.mock.calls]).toEqual([false, [['error.gone']]]);
  });

  it('waits while the home is read, and closes with its screen, its right or its device', async () => {
    const test = setUp();
    test.home.beginLoad();
    await open(test);
    expect([test.state().status, test.requestDetail.mock.calls.length]).toEqual(['loading', 0]);
    test.home.load();
    await settled();
    expect(test.state()).toMatchObject({ isOpen: true, status: 'ready' });
    for (const end of [
      () => test.screen.show(false),
      () => test.home.load(3),
      () => test.home.live.remove(12),
    ]) {
      test.screen.show(true);
      test.home.load();
      await open(test);
      expect(test.state().isOpen).toBe(true);
      end();
      expect(test.state().isOpen).toBe(false);
    }
  });

  it('opens while the service has still to confirm the session, and closes when that ends', async () => {
    const test = setUp();
    const signedIn = test.session.getSnapshot();
    test.session.publish({ ...signedIn, status: 'validating' });
    await open(test);
    test.session.publish(signedIn);
    expect(test.state()).toMatchObject({ isOpen: true, status: 'ready' });
    test.session.publish({ ...signedIn, status: 'unauthenticated', token: null });
    expect(test.state().isOpen).toBe(false);
  });

  it.each([
    [refused(403), 'permission', 'requestState.permissionMessage'],
    [refused(500), 'error', 'requestState.errorMessage'],
    [{ ok: true, status: 200, data: { pk: 12 } } as const, 'error', 'requestState.invalidMessage'],
  ])('says what failed and offers another try: %o', async (reply, status, messageKey) => {
    const test = setUp();
    await open(test);
    test.requestDetail.mockResolvedValueOnce(reply);
    test.menu.choose('edit');
    await settled();
    expect(test.state()).toMatchObject({ isOpen: true, status, messageKey });
    expect(test.open).not.toHaveBeenCalled();
    await open(test);
    expect(test.state().status).toBe('ready');
  });

  it('says why when a right is missing', async () => {
    const test = setUp({ granted: false });
    await open(test);
    test.menu.choose('settings');
    await settled();
    expect(test.warn).toHaveBeenCalledWith('requestState.permissionMessage');
    expect([test.state().isOpen, test.open.mock.calls.length]).toEqual([false, 0]);
  });
});

describe('deleting', () => {
  async function ask(test: ReturnType<typeof setUp>) {
    await open(test);
    test.menu.choose('delete');
    await settled();
    const [accept, cancel] = test.confirmDeletion.mock.lastCall ?? [];
    return { accept: () => accept?.(), cancel: () => cancel?.() };
  }

  it('needs a yes, and outlives a reload during the question', async () => {
    const test = setUp();
    (await ask(test)).cancel();
    await settled();
    expect(test.deleteDetail).not.toHaveBeenCalled();
    const { accept } = await ask(test);
    test.home.beginLoad();
    test.home.load();
    accept();
    await settled();
    expect(test.deleteDetail).toHaveBeenCalledTimes(1);
    expect(test.onDeleted).toHaveBeenCalledTimes(1);
  });

  it('asks the service for the rights once more', async () => {
    const test = setUp();
    const { accept } = await ask(test);
    test.requestDetail.mockImplementation(async () =>
      test.answer({ ...test.detail, permission: { edit: false } }),
    );
    accept();
    await settled();
    expect(test.deleteDetail).not.toHaveBeenCalled();
    expect(test.warn).toHaveBeenCalledWith('requestState.permissionMessage');
  });

  it('withdraws its question when the screen goes', async () => {
    const test = setUp();
    await ask(test);
    expect(test.withdraw).not.toHaveBeenCalled();
    test.stop();
    expect(test.withdraw).toHaveBeenCalledOnce();
  });
});

it('lists what the device allows', () => {
  const { listed } = createFakeHome({ states: [{ value: 0 }] });
  const shown = (flags: object, isPanel = false, is_online = true) =>
    deviceMenuEntries(
      { ...listed, permission: flags, device: { ...listed.device, is_online } },
      isPanel,
    ).map(({ action, reasonKey }) => `${action}${reasonKey ? ' (not now)' : ''}`);
  expect(shown({ edit: true, update: true })).toEqual([
    'about',
    'edit',
    'update',
    'settings',
    'delete',
  ]);
  expect(shown({ edit_zone: true })).toEqual(['about', 'edit', 'update']);
  expect(shown({ update: true }, false, false)).toEqual([
    'about',
    'update (not now)',
    'settings (not now)',
  ]);
  expect(shown({ edit: true, update: true }, true)).toEqual(['about']);
});

it.each<[DeviceMenuAction, string]>([
  ['about', 'ok permission ok ok'],
  ['update', 'ok permission offline permission'],
  ['edit', 'permission permission ok permission'],
  ['settings', 'permission permission offline permission'],
  ['delete', 'permission permission ok permission'],
])('%s for who may use, who may look, offline, and on a wall panel: %s', (action, expected) => {
  const { listed } = createFakeHome({ states: [{ value: 0 }] });
  const verdict = (level: 1 | 2 | 3, is_online: boolean, isPanel = false) => {
    const registration = { ...listed, permission, device: { ...listed.device, is_online } };
    const result = deviceMenuPermission(registration, accessForLevel(level), action, isPanel);
    return result.ok ? 'ok' : result.reason;
  };
  const results = [verdict(2, true), verdict(3, true), verdict(1, false), verdict(1, true, true)];
  expect(results.join(' ')).toBe(expected);
});
