import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiReply } from '../core/api/apiBinding';
import { CANCELLED } from '../core/api/http';
import type { ApiResponse } from '../core/api/response';
import { createLiveHome } from '../core/family/liveHome';
import { leaveHome } from '../core/family/lostHome';
import type { Family, FamilySummary, ResourceId } from '../core/model/types';
import { registerNoticePresenter } from '../core/notices';
import { createPanelRuntime } from '../core/panel/panelRuntime';
import { createSelectedFamily, type SelectedFamily } from '../core/selection/createSelectedFamily';
import type { UserWebSocketState } from '../core/socket/protocol';
import { i18n } from '../i18n/i18n';
import { CREATE_HOME_PK, createHomes } from './createHomes';

const home = (pk: ResourceId): Family => ({ pk, name: `Home ${pk}`, zones: [] });
const [lake, workshop, studio] = [home(1), home(2), home(3)];
const listed = (...data: FamilySummary[]): ApiReply<FamilySummary[]> => ({ ok: true, data });
const found = async (pk: ResourceId): Promise<ApiResponse<Family>> => ({
  ok: true,
  data: home(pk),
});
const lost: ApiResponse<Family> = { ok: false, problem: 'TIMEOUT_ERROR', data: null };

let stored: unknown;
let selection: SelectedFamily;
let homes: ReturnType<typeof createHomes>;
const loadDeep = vi.fn(found);
const requestFamilies = vi.fn<() => Promise<ApiReply<FamilySummary[]>>>();
const openHomeCreation = vi.fn();

const settled = () => new Promise((resolve) => setTimeout(resolve, 0));
const loads = () => loadDeep.mock.calls.map(([pk]) => pk);
const shown = () => selection.getSnapshot().selectedFamily?.pk;

/** As the screen does it: the list is asked for while the home of the last run loads. */
async function start({ isBehind = false } = {}): Promise<void> {
  const live = createLiveHome();
  selection = createSelectedFamily({
    loadDeep,
    home: live,
    panel: createPanelRuntime(live),
    storage: {
      get: async () => stored,
      store: async (family) => void (stored = family),
      remove: async () => void (stored = null),
    },
  });
  homes = createHomes({
    selection: selection.operations,
    home: live,
    requestFamilies,
    openHomeCreation,
  });
  selection.subscribe(({ initialized }) => initialized && homes.selectionRestored());
  selection.start();
  const list = homes.getFamilyList();
  if (!isBehind) homes.homeShown(null);
  await list;
}

beforeEach(() => {
  vi.clearAllMocks();
  loadDeep.mockImplementation(found);
  requestFamilies.mockImplementation(async () => listed(lake, workshop));
  stored = null;
});

it('shows and remembers the first home of the list when none was chosen before', async () => {
  await start();
  expect([shown(), stored]).toEqual([1, { pk: 1, name: 'Home 1' }]);
  expect(requestFamilies).toHaveBeenCalledOnce();
  expect(homes.getSnapshot().hasLooked).toBe(true);
});

it('loads the home of the last run once', async () => {
  stored = { pk: 2, name: 'Home 2' };
  await start();
  expect([shown(), loads()]).toEqual([2, [2]]);
});

it('stays with the home of the last run when that cannot be loaded at first', async () => {
  stored = { pk: 2, name: 'Home 2' };
  loadDeep.mockResolvedValueOnce(lost);
  await start();
  expect([shown(), loads()]).toEqual([2, [2, 2]]);
});

it('turns to another home when the chosen one has gone from the list, and never back', async () => {
  await start();
  requestFamilies.mockResolvedValue(listed(workshop, studio));
  loadDeep.mockResolvedValueOnce(lost);
  await homes.getFamilyList();
  expect(shown()).toBeUndefined();
  await homes.getFamilyList();
  expect(shown()).toBe(2);
});

it('forgets the choice when the last home has gone', async () => {
  await start();
  requestFamilies.mockResolvedValueOnce(listed());
  await homes.getFamilyList();
  expect([shown(), stored]).toEqual([undefined, null]);
});

it('leaves a home alone that was chosen while the list was on its way', async () => {
  await start();
  const list = homes.getFamilyList();
  await homes.selectFamily(workshop);
  await list;
  expect([shown(), loads()]).toEqual([2, [1, 2]]);
});

it('stays with the home on the screen when another one was chosen in vain, and says so until it is answered', async () => {
  await start();
  const missed = () => selection.getSnapshot().missedFamily?.pk;
  loadDeep.mockResolvedValueOnce(lost);
  expect(await homes.selectFamily(workshop)).toBe(false);
  await homes.getFamilyList();
  expect([shown(), missed()]).toEqual([1, 2]);
  selection.operations.clearFamilySelectionError();
  expect(missed()).toBeUndefined();

  loadDeep.mockResolvedValueOnce(lost);
  await homes.selectFamily(workshop);
  await homes.selectFamily(workshop);
  expect([shown(), missed()]).toEqual([2, undefined]);
});

it('goes on to the chosen home when the connection breaks meanwhile', async () => {
  await start();
  loadDeep.mockReturnValueOnce(new Promise(() => {}));
  void homes.selectFamily(workshop);
  await homes.getFamilyList();
  expect(shown()).toBe(2);
});

it('waits for the newer of two list loads', async () => {
  requestFamilies.mockResolvedValueOnce(CANCELLED);
  await start();
  expect(homes.getSnapshot().hasLooked).toBe(false);
});

describe('while there is no home to rely on', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

  it('asks again with growing pauses, and what was said stands until there is an outcome', async () => {
    loadDeep.mockResolvedValue(lost);
    void start();
    await pass(0);
    expect(loads()).toEqual([1]);
    const says = vi.fn();
    selection.subscribe(({ error }) => says(error !== null));
    await pass(2 + 4);
    expect(loads()).toEqual([1, 1, 1]);
    expect(says).not.toHaveBeenCalledWith(false);
    loadDeep.mockImplementation(found);
    await pass(8);
    expect(shown()).toBe(1);
    await pass(300);
    expect(loads()).toHaveLength(4);
  });

  it('does not break off a reading that takes long', async () => {
    void start();
    await pass(0);
    let answer = (_: ApiResponse<Family>) => {};
    loadDeep.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const refresh = homes.refresh();
    await pass(15);
    answer(await found(1));
    await expect(refresh).resolves.toMatchObject({ ok: true });
    await pass(300);
    expect(loads()).toEqual([1, 1]);
    homes.close();
  });

  it('finds the first home that lets somebody in, also after the list was lost', async () => {
    requestFamilies.mockResolvedValueOnce({
      ok: false,
      problem: 'SERVER_ERROR',
      data: { error: 'Out of order' },
    });
    requestFamilies.mockResolvedValueOnce(listed());
    void start();
    await pass(0);
    expect(homes.getSnapshot()).toMatchObject({ isLooking: false, failure: { ok: false } });
    await pass(2);
    expect(homes.getSnapshot().failure).toBeNull();
    expect(shown()).toBeUndefined();
    await pass(4);
    expect(shown()).toBe(1);
  });

  it('leaves a home alone that was asked for in vain, and the one on the screen', async () => {
    void start();
    await pass(0);
    loadDeep.mockResolvedValueOnce(lost);
    await homes.selectFamily(workshop);
    await pass(300);
    expect([shown(), loads()]).toEqual([1, [1, 2]]);
  });
});

describe('the list of homes', () => {
  const present = vi.fn();
  beforeEach(() => registerNoticePresenter(present));

  it('says which home was lost while the app was closed, also when that cannot be read', async () => {
    stored = { pk: 3, name: 'Home 3' };
    loadDeep.mockResolvedValueOnce(lost);
    await start();
    expect(shown()).toBe(1);
    const description = i18n.t('home.accessEnded', { family: 'Home 3' });
    expect(present.mock.calls).toEqual([[expect.objectContaining({ description })]]);
  });

  it('is read anew without a change of the home on the screen', async () => {
    await start();
    requestFamilies.mockResolvedValue(listed(lake, workshop, studio));
    await homes.listHomes();
    expect(loads()).toEqual([1]);
    await homes.refresh();
    expect(loads()).toEqual([1, 1]);
    expect(present).not.toHaveBeenCalled();
  });

  it.each([
    ['the list', () => homes.listHomes()],
    ['the home', () => homes.refresh()],
  ])('says by its name which home was lost, once, when %s tells it', async (_, read) => {
    await start();
    requestFamilies.mockResolvedValue(listed(workshop));
    loadDeep.mockImplementation(async (pk) =>
      pk === 1 ? { ok: false, status: 404, problem: 'CLIENT_ERROR', data: null } : found(pk),
    );
    await read();
    const description = i18n.t('home.accessEnded', { family: 'Home 1' });
    expect(present).toHaveBeenCalledOnce();
    expect(present).toHaveBeenCalledWith(
      expect.objectContaining({ description, onRead: expect.any(Function) }),
    );
  });

  it('says nothing of a home that is being left on this phone, and again of one that was left before', async () => {
    await start();
    requestFamilies.mockResolvedValue(listed(workshop));
    await leaveHome(1, () => homes.listHomes());
    expect(shown()).toBe(2);
    expect(present).not.toHaveBeenCalled();
    // Invited again, and put out.
    await homes.selectFamily(lake);
    await homes.listHomes();
    expect(present).toHaveBeenCalledOnce();
  });
});

it('leaves the selection alone when a new home is to be made', async () => {
  await start();
  const before = selection.getSnapshot();
  expect(await homes.selectFamily({ pk: CREATE_HOME_PK, name: 'New' })).toBe(false);
  expect(openHomeCreation).toHaveBeenCalledOnce();
  expect(selection.getSnapshot()).toBe(before);
});

it('reloads the home at every return and change, but not when it has only just come', async () => {
  await start();
  homes.homeShown('1');
  await settled();
  expect(loads()).toEqual([1]);
  homes.homeShown('1');
  await settled();
  expect(loads()).toEqual([1, 1]);
});

it('reloads a home that came while another screen was in front', async () => {
  await start({ isBehind: true });
  homes.homeShown('1');
  await settled();
  expect(loads()).toEqual([1, 1]);
});

it('looks for a home when the last one was lost', async () => {
  await start();
  await selection.operations.clearSelectedFamily();
  homes.homeShown(null);
  await settled();
  expect(shown()).toBe(1);
});

it.each<[UserWebSocketState[], number, number]>([
  // What changed between the first reading and the first connection was reported to nobody.
  [['idle', 'connecting', 'connected'], 0, 1],
  [['connecting', 'reconnecting', 'connected'], 1, 1],
  [['connected', 'paused', 'reconnecting', 'connected'], 1, 1],
  [['connected', 'offline', 'reconnecting'], 0, 1],
])('reads the home again after a gap in the connection: %j', async (states, lists, homeLoads) => {
  await start();
  requestFamilies.mockClear();
  loadDeep.mockClear();
  states.forEach((state) => homes.connectionChanged(state));
  await settled();
  expect(requestFamilies).toHaveBeenCalledTimes(lists);
  expect(loadDeep).toHaveBeenCalledTimes(homeLoads);
});
