import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ApiReply } from '../core/api/apiBinding';
import type { ApiFailure, ApiResponse } from '../core/api/response';
import { createLiveHome } from '../core/family/liveHome';
import type { Family, FamilySummary, ResourceId } from '../core/model/types';
import { registerNoticePresenter } from '../core/notices';
import { createPanelRuntime } from '../core/panel/panelRuntime';
import { createSelectedFamily } from '../core/selection/createSelectedFamily';
import { shownFamilyID } from '../core/selection/selection';
import { createFakeChance } from '../core/shapes/fakeChance';
import { createHomes } from './createHomes';

/** Whatever order news come in must hold. `SEED=… npm test unit anyHomes` repeats a run. */
const { seed, roll } = createFakeChance();
const RUNS = 60;
const STEPS = 60;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const nameOf = (pk: ResourceId) => `Home ${pk}`;
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** An account that others let into homes and put out of them, behind a slow line that loses requests. */
function createWorld() {
  const account = { homes: new Set([1, 2]), isCalm: false, told: new Set<string>() };
  registerNoticePresenter(({ description = '' }) => {
    const [name] = /Home \d+/.exec(description) ?? [];
    account.told.add(name ?? '');
  });
  const failure: ApiFailure = { ok: false, status: null, problem: 'TIMEOUT_ERROR', data: null };

  async function answer<T>(serve: () => T): Promise<T | ApiFailure> {
    await pause();
    const reply = serve();
    await pause();
    return account.isCalm || roll(4) ? reply : failure;
  }
  const pause = () => new Promise((resume) => setTimeout(resume, account.isCalm ? 50 : roll(6000)));

  const loadDeep = (pk: ResourceId): Promise<ApiResponse<Family>> =>
    answer<ApiResponse<Family>>(() =>
      account.homes.has(Number(pk))
        ? { ok: true, status: 200, data: { pk, name: nameOf(pk), zones: [] } }
        : { ok: false, status: 404, problem: 'CLIENT_ERROR', data: null },
    );

  let lists = 0;
  /** Of several list loads only the newest delivers, as in the app. */
  async function requestFamilies(): Promise<ApiReply<FamilySummary[]>> {
    const mine = (lists += 1);
    const reply = await answer(() => [...account.homes].map((pk) => ({ pk, name: nameOf(pk) })));
    if (mine !== lists) return { ...failure, cancelled: true };
    if (Array.isArray(reply)) return { ok: true, data: reply };
    return { ...failure, cancelled: false, data: { error: 'Lost' } };
  }
  return { account, loadDeep, requestFamilies };
}

it(`ends with a home of the account, and changes none without a word (seed ${seed})`, async () => {
  for (let run = 0; run < RUNS; run += 1) {
    const { account, loadDeep, requestFamilies } = createWorld();
    const home = createLiveHome();
    let stored: unknown = roll(2) ? { pk: 1, name: nameOf(1) } : null;
    const selection = createSelectedFamily({
      loadDeep,
      home,
      panel: createPanelRuntime(home),
      storage: {
        get: async () => stored,
        store: async (family) => void (stored = family),
        remove: async () => void (stored = null),
      },
    });
    const homes = createHomes({
      selection: selection.operations,
      home,
      requestFamilies,
      openHomeCreation: () => undefined,
    });

    /** The home that somebody pressed and that has neither come nor failed to. */
    let asked: ResourceId | null = null;
    /** The home that was on the screen last, also in the run before. */
    let last: ResourceId | null = stored ? 1 : null;
    let shownID: string | null = null;
    const unsaid: string[] = [];
    selection.subscribe((selected) => {
      if (selected.initialized) homes.selectionRestored();
      const id = shownFamilyID(selected);
      if (id !== shownID) homes.homeShown((shownID = id));
      // The list that was pulled down to refresh the last home goes, and stops its refresh.
      if (selected.status === 'switching') selection.operations.cancelFamilyRequest();
      const pk = selected.selectedFamily?.pk ?? null;
      if (pk === null) return;
      const isAsked = pk === asked;
      // A press counts once.
      if (selected.status === 'ready') asked = null;
      if (pk === last) return;
      if (last !== null && !isAsked && !account.told.has(nameOf(last))) {
        unsaid.push(`${last} to ${pk}`);
      }
      account.told.delete(nameOf(pk));
      last = pk;
    });
    const stop = selection.start();
    void homes.getFamilyList();
    // Nobody presses before the choice of the last run is read.
    await pass(0);

    const steps = [
      () => account.homes.add(1 + roll(4)),
      () => account.homes.delete(1 + roll(4)),
      () => void homes.refresh(),
      () => void homes.listHomes(),
      () => homes.connectionChanged(roll(2) ? 'connected' : 'reconnecting'),
      () => {
        asked = 1 + roll(4);
        void homes.selectFamily({ pk: asked, name: nameOf(asked) });
      },
      () => home.doubt(),
    ];
    for (let step = 0; step < STEPS; step += 1) {
      steps[roll(steps.length)]?.();
      await pass(roll(8));
      expect(unsaid, `seed ${seed}, run ${run}, step ${step}`).toEqual([]);
    }

    account.isCalm = true;
    await pass(200);
    const where = `seed ${seed}, run ${run}`;
    const isThere = () => [home.getSnapshot().family !== null, home.getSnapshot().isConfirmed];
    // Nobody has pressed "Try again".
    if (account.homes.size > 0) expect(isThere(), where).toEqual([true, true]);
    // Who was put out in the last moment hears of it with the next reading.
    void homes.refresh();
    await pass(200);
    expect(isThere(), where).toEqual(Array(2).fill(account.homes.size > 0));
    const { family } = home.getSnapshot();
    if (family) expect([...account.homes], where).toContain(family.pk);
    homes.close();
    stop();
    await pass(200);
    expect(vi.getTimerCount(), where).toBe(0);
  }
});
