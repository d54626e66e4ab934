import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../api/response';
import { createLiveHome } from '../family/liveHome';
import type { Family, ResourceId } from '../model/types';
import { createPanelRuntime } from '../panel/panelRuntime';
import { defaultPolicy } from '../panel/policy';
import { createSelectedFamily, type SelectedFamily } from './createSelectedFamily';
import { type FamilyReference, shownFamilyID } from './selection';

const home = (pk: ResourceId, name = `Home ${pk}`): Family => ({ pk, name, zones: [] });
const [A, B, C] = [home(1), home(2), home(3)];
const lost: ApiResponse<Family> = { ok: false, problem: 'TIMEOUT_ERROR', data: null };
const found = (family: Family): ApiResponse<Family> => ({ ok: true, status: 200, data: family });
const refused = (status: number, more = {}): ApiResponse<Family> => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: { error: 'No such home.' },
  accessUnavailable: true,
  ...more,
});

interface Load {
  pk: ResourceId;
  signal?: AbortSignal;
  answer: (response: ApiResponse<Family>) => void;
}

let live = createLiveHome();
let panel = createPanelRuntime(live);
let stored: FamilyReference | null;
let loads: Load[];
let selection: SelectedFamily;
let stop: () => void;
/** What the storage does before it answers. */
let readStored: () => Promise<unknown>;

function start(): void {
  loads = [];
  selection = createSelectedFamily({
    home: live,
    panel,
    loadDeep: (pk, { signal }) => new Promise((answer) => loads.push({ pk, signal, answer })),
    storage: {
      get: () => readStored(),
      store: async (value) => void (stored = value),
      remove: async () => void (stored = null),
    },
  });
  stop = selection.start();
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
const shown = () => {
  const { status, selectedFamily, error } = selection.getSnapshot();
  return [status, selectedFamily?.pk ?? null, error];
};

async function answer(response: ApiResponse<Family>, load = loads.at(-1)): Promise<void> {
  load?.answer(response);
  await settle();
}

/** Starts with home A on the screen. */
async function startWithHome(): Promise<void> {
  start();
  await settle();
  void selection.operations.loadFamily(A);
  await answer(found(A));
}

beforeEach(() => {
  live = createLiveHome();
  panel = createPanelRuntime(live);
  stored = null;
  readStored = async () => stored;
});

describe('the home of an earlier run', () => {
  const reference = { pk: 1, name: 'Home 1' };
  it.each<[string, ApiResponse<Family>, unknown[], FamilyReference | null]>([
    ['is shown when it loads', found(A), ['ready', 1, null], reference],
    [
      'is forgotten when the service refuses it',
      refused(404),
      ['error', null, 'No such home.'],
      null,
    ],
    ['stays the preferred one when the network is lost', lost, ['error', null, true], reference],
  ])('%s', async (_, response, expected, remembered) => {
    stored = reference;
    start();
    await settle();
    expect(shown()).toEqual(['restoring', null, null]);
    await answer(response);
    expect(shown()).toEqual(expected);
    expect(stored).toEqual(remembered);
    expect(selection.getSnapshot().preferredFamily?.pk).toBe(remembered?.pk);
  });

  it.each<[string, ApiResponse<Family>, unknown[], isConfirmed: boolean, kept: boolean]>([
    ['is confirmed when it loads', found(A), ['ready', 1, null], true, true],
    [
      'leaves when the service refuses it',
      refused(404),
      ['error', null, 'No such home.'],
      false,
      false,
    ],
    ['stays unconfirmed without a network', lost, ['ready', 1, true], false, true],
  ])('is on the screen at once if it was kept, and %s', async (_, response, after, holds, kept) => {
    stored = reference;
    live.takeEarlier(A, 1234);
    start();
    expect(shown()).toEqual(['restoring', 1, null]);
    await settle();
    await answer(response);
    expect(shown()).toEqual(after);
    expect(live.getSnapshot().isConfirmed).toBe(holds);
    expect([live.getSnapshot().family !== null, stored !== null]).toEqual([kept, kept]);
  });

  it('stays on the screen when Android makes that anew without a network', async () => {
    await startWithHome();
    const old = stop;
    start();
    old();
    expect(shown()).toEqual(['restoring', 1, null]);
    await settle();
    await answer(lost);
    expect(shown()).toEqual(['ready', 1, true]);
    expect(live.getSnapshot().family?.pk).toBe(1);
  });

  it('gives way to a choice made meanwhile, and to the end of the session', async () => {
    stored = reference;
    start();
    await settle();
    const [restore] = loads;
    void selection.operations.loadFamily(B);
    expect(restore?.signal?.aborted).toBe(true);
    await answer(found(A), restore);
    expect(shown()).toEqual(['switching', null, null]);
    stop();
    await answer(found(B));
    expect(shown()).toEqual(['switching', null, null]);
  });

  it('gives way also while it is still being read', async () => {
    stored = reference;
    start();
    void selection.operations.loadFamily(B);
    await settle();
    expect(loads.map(({ pk }) => pk)).toEqual([2]);
    expect(shown()).toEqual(['switching', null, null]);
  });

  it('leaves a way on when it cannot be read', async () => {
    readStored = async () => {
      throw new Error('Storage is locked');
    };
    start();
    await settle();
    expect(shown()).toEqual(['error', null, 'Storage is locked']);
    expect(selection.getSnapshot().initialized).toBe(true);
  });

  it('may be none', async () => {
    start();
    await settle();
    expect(shown()).toEqual(['empty', null, null]);
    expect(selection.getSnapshot()).toMatchObject({ initialized: true, generation: 0 });
  });
});

describe('switching homes', () => {
  beforeEach(startWithHome);

  it('stores the new home once it is there', async () => {
    const result = selection.operations.loadFamily(B);
    expect(shown()).toEqual(['switching', null, null]);
    await answer(found(B));
    expect(await result).toMatchObject({ ok: true, confirmed: true });
    expect(shown()).toEqual(['ready', 2, null]);
    expect(stored).toEqual({ pk: 2, name: 'Home 2' });
  });

  it('returns to the home shown before when it fails, which is no change of home', async () => {
    const homes = new Set<string | null>();
    selection.subscribe((state) => homes.add(shownFamilyID(state)));
    void selection.operations.loadFamily(B);
    void selection.operations.loadFamily(C);
    await answer(lost);
    expect(shown()).toEqual(['ready', 1, null]);
    expect(selection.getSnapshot()).toMatchObject({ requestedFamily: null, missedFamily: C });
    expect([...homes]).toEqual(['1']);
    expect(stored?.pk).toBe(1);
  });

  it('lets only the last of two answers in', async () => {
    const first = selection.operations.loadFamily(B);
    const second = selection.operations.loadFamily(C);
    await answer(found(C), loads.at(-1));
    await answer(found(B), loads.at(-2));
    expect(await first).toMatchObject({ ok: false, cancelled: true, stale: true });
    expect(await second).toMatchObject({ ok: true });
    expect(shown()).toEqual(['ready', 3, null]);
  });

  it('goes on when the list of the last home goes, and stops its refresh', async () => {
    void selection.operations.refreshSelectedFamily();
    void selection.operations.loadFamily(B);
    selection.operations.cancelFamilyRequest();
    await answer(found(B));
    expect(shown()).toEqual(['ready', 2, null]);
  });

  it('refuses what is no home', async () => {
    const before = selection.getSnapshot();
    const nameless = JSON.parse('{"name":"x"}');
    expect(await selection.operations.loadFamily(nameless)).toMatchObject({
      problem: 'INVALID_FAMILY',
    });
    expect(selection.getSnapshot()).toBe(before);
  });
});

describe('reloading the shown home', () => {
  beforeEach(startWithHome);

  it.each<[string, ApiResponse<Family>, unknown[], boolean]>([
    ['keeps it when the network is lost', lost, ['ready', 1, 'TIMEOUT_ERROR'], true],
    [
      'keeps it when the service fails',
      { ok: false, status: 502, problem: 'SERVER_ERROR', data: { error: { html: 1 } } },
      ['ready', 1, 'SERVER_ERROR'],
      true,
    ],
    ['drops it when the service refuses it', refused(404), ['empty', null, null], false],
    [
      'drops but remembers it when only its rights are refused',
      refused(403, { permissionReadFailed: true }),
      ['error', null, 'No such home.'],
      true,
    ],
    [
      'keeps it when the reply is no home, as from a hotel’s Wi-Fi',
      { ok: false, problem: 'INVALID_RESPONSE', data: null, accessUnavailable: false },
      ['ready', 1, 'INVALID_RESPONSE'],
      true,
    ],
    ['keeps it when the reply is another home', found(B), ['ready', 1, 'INVALID_RESPONSE'], true],
  ])('%s', async (_, response, expected, remembered) => {
    void selection.operations.refreshSelectedFamily();
    expect(shown()).toEqual(['refreshing', 1, null]);
    await answer(response);
    expect(shown()).toEqual(expected);
    expect(stored !== null).toBe(remembered);
  });

  it('can be stopped', async () => {
    void selection.operations.refreshSelectedFamily();
    selection.operations.cancelFamilyRequest();
    await answer(found(home(1, 'Late')));
    expect(shown()).toEqual(['ready', 1, null]);
    expect(live.getSnapshot().family?.name).toBe('Home 1');
  });

  it('shows it all the while, and its rights hold only when it is read', async () => {
    const heard: unknown[] = [];
    live.subscribe(({ family, isConfirmed }) => heard.push([family?.name, isConfirmed]));
    void selection.operations.refreshSelectedFamily();
    await answer(found(home('1', 'Renamed')));
    expect(heard.at(0)).toEqual(['Home 1', false]);
    expect(heard.at(-1)).toEqual(['Renamed', true]);
  });

  it('is tried again by itself after a failure, of which nothing is said any more then', async () => {
    vi.useFakeTimers();
    const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
    void selection.operations.refreshSelectedFamily();
    loads.at(-1)?.answer(lost);
    await pass(1999);
    expect(shown()).toEqual(['ready', 1, 'TIMEOUT_ERROR']);
    const { length } = loads;
    await pass(1);
    expect([loads.length, shown()]).toEqual([length + 1, ['refreshing', 1, 'TIMEOUT_ERROR']]);
    loads.at(-1)?.answer(found(A));
    await pass(600_000);
    expect([loads.length, shown()]).toEqual([length + 1, ['ready', 1, null]]);
    vi.useRealTimers();
  });

  it('happens once in 30 s for want of an answer from its devices, and closes a home that was lost', async () => {
    vi.useFakeTimers({ toFake: ['performance'] });
    const before = loads.length;
    live.doubt();
    await answer(found(A));
    live.doubt();
    expect(loads).toHaveLength(before + 1);
    vi.advanceTimersByTime(30_000);
    live.doubt();
    await answer(refused(404));
    expect(shown()).toEqual(['empty', null, null]);
    vi.useRealTimers();
  });

  it('tells when a newer choice followed while this one was written down', async () => {
    const result = selection.operations.refreshSelectedFamily();
    const unsubscribe = selection.subscribe(({ status }) => {
      if (status !== 'ready') return;
      unsubscribe();
      void selection.operations.loadFamily(B);
    });
    await answer(found(A));
    expect(await result).toMatchObject({ ok: true, confirmed: false });
  });
});

it('a screen that learns of lost access closes the home it knows, and no newer one', async () => {
  await startWithHome();
  const { generation } = selection.getSnapshot();
  expect(selection.operations.invalidateFamilyAccess(1, generation - 1)).toBe(false);
  expect(selection.operations.invalidateFamilyAccess('1', generation)).toBe(true);
  expect(shown()).toEqual(['error', null, true]);
  expect(selection.getSnapshot().requestedFamily).toEqual({ pk: 1, name: 'Home 1' });
  expect(await selection.operations.refreshSelectedFamily()).toMatchObject({
    problem: 'NO_FAMILY',
  });
});

describe('on a wall panel', () => {
  /** The panel's own load of its home. */
  const validate = (family: Family) => {
    live.takeHome(family, live.moment());
    live.show({ isShown: true, isConfirmed: true });
  };
  beforeEach(() => {
    stored = { pk: 9, name: 'Never read' };
    panel.publish({ enabled: true, status: 'ready', config: defaultPolicy('1') });
    validate(A);
    start();
  });

  it('follows the validated home and asks for no other', async () => {
    expect(shown()).toEqual(['ready', 1, null]);
    const before = selection.getSnapshot();
    validate(home(1, 'Renamed'));
    expect(selection.getSnapshot()).toBe(before);
    expect(await selection.operations.loadFamily(B)).toMatchObject({ problem: 'INVALID_FAMILY' });
    panel.publish({ status: 'error' });
    live.clear();
    expect(shown()).toEqual(['error', null, null]);
    expect(stored?.pk).toBe(9);
  });

  it('takes the panel’s home when a newer load of it overtook this one', async () => {
    const result = selection.operations.refreshSelectedFamily();
    const newer = home(1, 'Newer');
    validate(newer);
    await answer({
      ok: false,
      problem: 'PANEL_POLICY_DENIED',
      data: null,
      stale: true,
      cancelled: true,
    });
    expect(await result).toMatchObject({ ok: true, data: newer, superseded: true });
    expect(shown()).toEqual(['ready', 1, null]);
    expect(stored?.pk).toBe(9);
  });

  it('waits for the panel when it has no home to show', async () => {
    const result = selection.operations.refreshSelectedFamily();
    panel.publish({ status: 'loading' });
    const overtaken = { ok: false, problem: 'CANCEL_ERROR', data: null, cancelled: true } as const;
    await answer(overtaken);
    expect(await result).toEqual(overtaken);
    expect(shown()).toEqual(['refreshing', 1, null]);
  });

  it('starts anew under a new policy, whatever still loads', async () => {
    const result = selection.operations.refreshSelectedFamily();
    const { generation } = selection.getSnapshot();
    panel.publish({ policyGeneration: 1 });
    expect(loads.at(-1)?.signal?.aborted).toBe(true);
    await answer(found(home(1, 'Of the old policy')));
    expect(await result).toMatchObject({ ok: false, cancelled: true });
    expect(selection.getSnapshot().generation).toBe(generation + 1);
    expect(shown()).toEqual(['ready', 1, null]);
  });

  it('locks and closes when access is lost', () => {
    panel.publish({ adminUnlocked: true });
    selection.operations.invalidateFamilyAccess(1, selection.getSnapshot().generation);
    expect(panel.getSnapshot()).toMatchObject({
      status: 'error',
      family: null,
      adminUnlocked: false,
      policyGeneration: 1,
    });
  });
});
