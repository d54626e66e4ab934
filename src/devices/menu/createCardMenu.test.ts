import { describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { createFamilySelectionState } from '../../core/family/selection';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import { routes } from '../../core/routes';
import type { SessionSnapshot } from '../../core/session/createSessionController';
import { createStore } from '../../core/shapes/store';
import { createFakeHome, createFakeScreen } from '../fakeHome';
import { cardMenuEntries } from './cardMenuEntries';
import { createCardMenu } from './createCardMenu';

function setUp({ granted = true } = {}) {
  const home = createFakeHome({ states: [{ value: 0 }] });
  const permission = { edit: granted, update: granted };
  const { device } = home.listed;
  const detail = {
    ...home.listed,
    permission,
    device: { ...device, product: { name: 'Switch' }, settings: {}, company: {} },
  };
  const answer = { ok: true, status: 200, data: detail } as const;
  const session = createStore<SessionSnapshot>({
    generation: 1,
    status: 'authenticated',
    token: 'x',
    notice: null,
  });
  const screen = createFakeScreen();
  const withdraw = vi.fn();
  const ports = {
    requestDetail: vi.fn(async (): Promise<ApiResponse> => answer),
    deleteDetail: vi.fn(async (): Promise<ApiResponse> => answer),
    open: vi.fn(),
    leave: vi.fn(),
    withdraw,
    confirmDeletion: vi.fn((_onAccept: () => void, _onCancel: () => void) => withdraw),
    warn: vi.fn(),
  };
  const card = () => ({ registration: { ...home.reg(), permission }, family: home.family() });
  const menu = createCardMenu(card(), {
    ...ports,
    selection: () => ({
      ...createFamilySelectionState(),
      selectedFamily: home.family(),
      status: home.status(),
    }),
    session,
    panel: createPanelRuntime(),
    owner: screen,
  });
  const stop = menu.start();
  return {
    ...ports,
    menu,
    stop,
    screen,
    isOpen: () => menu.getSnapshot().isOpen,
    status: () => menu.lifecycle.getSnapshot().status,
    /** The home is loaded anew, and the card drawn again. */
    load(status: Parameters<typeof home.load>[0], level?: Parameters<typeof home.load>[1]) {
      home.load(status, level);
      menu.update(card());
    },
  };
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

describe('the menu of a card', () => {
  it('opens a screen once, with the newest detail', async () => {
    const { menu, open, requestDetail, isOpen } = setUp();
    menu.show();
    await settled();
    expect(isOpen()).toBe(true);
    menu.choose('update');
    menu.choose('edit');
    await settled();
    expect(isOpen()).toBe(false);
    expect(open.mock.calls.map(([screen]) => screen)).toEqual([routes.REGISTRATION_UPDATE]);
    expect(requestDetail).toHaveBeenCalledTimes(2);
  });

  it('waits while the home loads anew, and closes with its screen or its right', async () => {
    const { menu, load, screen, isOpen, status } = setUp();
    menu.show();
    await settled();
    load('refreshing');
    expect([isOpen(), status()]).toEqual([true, 'idle']);
    load('ready');
    await settled();
    expect([isOpen(), status()]).toEqual([true, 'ready']);
    screen.show(false);
    expect([isOpen(), status()]).toEqual([false, 'idle']);
    screen.show(true);
    menu.show();
    load('ready', 3);
    expect(isOpen()).toBe(false);
  });

  it('deletes only what was confirmed, also when the home was loaded during the question', async () => {
    const { menu, load, confirmDeletion, deleteDetail, leave } = setUp();
    menu.choose('delete');
    await settled();
    const [accept, cancel] = confirmDeletion.mock.lastCall ?? [];
    cancel?.();
    expect(deleteDetail).not.toHaveBeenCalled();
    menu.choose('delete');
    await settled();
    load('refreshing');
    load('ready');
    accept?.();
    await settled();
    expect(deleteDetail).toHaveBeenCalledTimes(1);
    expect(leave).toHaveBeenCalledTimes(1);
  });

  it('withdraws its question when the card goes', async () => {
    const { menu, stop, withdraw } = setUp();
    menu.choose('delete');
    await settled();
    expect(withdraw).not.toHaveBeenCalled();
    stop();
    expect(withdraw).toHaveBeenCalledOnce();
  });

  it('shows itself again when a request failed, and says why when a right is missing', async () => {
    const { menu, requestDetail, isOpen, status } = setUp();
    requestDetail.mockResolvedValueOnce({
      ok: false,
      problem: 'SERVER_ERROR',
      status: 500,
      data: null,
    });
    menu.choose('update');
    await settled();
    expect([isOpen(), status()]).toEqual([true, 'error']);

    const other = setUp({ granted: false });
    other.menu.choose('settings');
    await settled();
    expect(other.warn).toHaveBeenCalledWith('requestState.permissionMessage');
    expect([other.isOpen(), other.open.mock.calls.length]).toEqual([false, 0]);
  });
});

it('lists what the device allows', () => {
  const home = createFakeHome({ states: [{ value: 0 }] });
  const listed = (permission: object, isPanel = false, device = {}) =>
    cardMenuEntries({ ...home.change(device), permission }, isPanel).map(
      ({ action, reasonKey }) => `${action}${reasonKey ? ' (not now)' : ''}`,
    );
  expect(listed({ edit: true, update: true })).toEqual([
    'about',
    'edit',
    'update',
    'settings',
    'delete',
  ]);
  expect(listed({ edit_zone: true })).toEqual(['about', 'edit', 'update']);
  expect(listed({ update: true }, false, { is_online: false })).toEqual([
    'about',
    'update (not now)',
    'settings (not now)',
  ]);
  expect(listed({ edit: true, update: true }, true)).toEqual(['about']);
});
