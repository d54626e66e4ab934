import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { liveHome } from '../family/liveHome';
import type { Family } from '../model/types';
import { panelRuntime } from '../panel/panelRuntime';
import { defaultPolicy } from '../panel/policy';
import type { Send } from './http';
import { installPanelBoundary } from './panelBoundary';
import type { ApiResponse } from './response';

const HOME = 'family/deep/7';

const family = (pk: number, name = 'Home'): Family => ({ pk, name, zones: [] });

/** What the join with the rooms' rights makes of a reply. */
const complete = async (reply: ApiResponse): Promise<ApiResponse<Family>> =>
  reply.ok ? { ...reply, data: family(7, 'With rights') } : reply;

function createBoundary() {
  const answers: ((reply: ApiResponse) => void)[] = [];
  const transport = vi.fn<Send>(() => new Promise((resolve) => answers.push(resolve)));
  return { transport, answers, ...installPanelBoundary(transport) };
}

const initial = panelRuntime.getSnapshot();

function openPanel() {
  panelRuntime.publish({
    enabled: true,
    status: 'ready',
    config: defaultPolicy('7'),
    accessibleHomes: [family(7), family(8)],
    adminUnlocked: true,
  });
  liveHome.takeHome(family(7, 'Held'), liveHome.moment());
  liveHome.show({ isShown: true, isConfirmed: true });
}

beforeEach(openPanel);
afterEach(() => {
  liveHome.clear();
  panelRuntime.publish(initial);
});

const home = () => {
  const { status, adminUnlocked, family: held } = panelRuntime.getSnapshot();
  return [status, adminUnlocked, held?.name];
};

describe('the configured home', () => {
  it('is answered with its rights, and left to whoever asked', async () => {
    const { loadHome, answers } = createBoundary();
    const load = loadHome(HOME, {}, complete);
    answers[0]?.({ ok: true, data: family(7, 'Raw') });
    expect(await load).toMatchObject({ ok: true, data: { name: 'With rights' } });
    expect(home()).toEqual(['ready', true, 'Held']);
  });

  it.each([404, 403])('closes the panel when it is answered %s', async (status) => {
    const { loadHome, answers } = createBoundary();
    const load = loadHome(HOME, {}, complete);
    answers[0]?.({ ok: false, status, problem: 'CLIENT_ERROR', data: null });
    await load;
    expect(home()).toEqual(['unavailable', false, undefined]);
  });

  it('closes the panel when only the rights in its rooms are refused', async () => {
    const { loadHome, answers } = createBoundary();
    const refused = { ok: false, status: 403, problem: 'CLIENT_ERROR', data: null } as const;
    const load = loadHome(HOME, {}, async () => refused);
    answers[0]?.({ ok: true, data: family(7) });
    await load;
    expect(home()).toEqual(['unavailable', false, undefined]);
  });

  it.each([500, null])(
    'stays when its load ends with %s: that is no lost access',
    async (status) => {
      const { loadHome, answers } = createBoundary();
      const load = loadHome(HOME, {}, complete);
      answers[0]?.({ ok: false, status, problem: 'SERVER_ERROR', data: null });
      expect(await load).toMatchObject({ ok: false, status });
      expect(home()).toEqual(['ready', true, 'Held']);
    },
  );

  it('is lost to a read on the side only when the service refuses it', async () => {
    const { loadHome, answers } = createBoundary();
    const load = loadHome(HOME, {}, complete);
    for (const status of [500, null, 403]) {
      expect(home()).toEqual(['ready', true, 'Held']);
      const read = loadHome(HOME, { aside: true }, complete);
      answers.at(-1)?.({ ok: false, status, problem: 'CLIENT_ERROR', data: null });
      expect(await read).toMatchObject({ ok: false, status });
    }
    expect(home()).toEqual(['unavailable', false, undefined]);
    answers[0]?.({ ok: true, data: family(7) });
    expect(await load).toMatchObject({ ok: true });
  });

  it('closes the panel when another home arrives, and stays when the load is cancelled', async () => {
    const { loadHome, answers } = createBoundary();
    const cancelled = loadHome(HOME, {}, complete);
    answers[0]?.({ ok: false, cancelled: true, problem: 'CANCEL_ERROR', data: null });
    await cancelled;
    expect(home()).toEqual(['ready', true, 'Held']);
    const wrong = loadHome(HOME, {}, async () => ({ ok: true, data: family(8) }));
    answers[1]?.({ ok: true, data: family(8) });
    await wrong;
    expect(home()).toEqual(['error', false, undefined]);
  });
});

it('leaves the panel alone when another home fails', async () => {
  const { send, answers } = createBoundary();
  const other = send('get', 'family/deep/8');
  answers[0]?.({ ok: false, status: 404, problem: 'CLIENT_ERROR', data: null });
  await other;
  expect(home()).toEqual(['ready', true, 'Held']);
});

it('delivers only the newest of several loads, in whatever order they end', async () => {
  const { loadHome, answers } = createBoundary();
  const loads = [loadHome(`${HOME}?old=1`, {}, complete), loadHome(HOME, {}, complete)];
  answers[1]?.({ ok: true, data: family(7) });
  answers[0]?.({ ok: false, status: 500, problem: 'SERVER_ERROR', data: null });
  const [older, newer] = await Promise.all(loads);
  expect(older).toMatchObject({ reason: 'stale-request', stale: true, cancelled: true });
  expect(newer).toMatchObject({ ok: true });
});

it('answers every reader of anything else', async () => {
  const { send, answers } = createBoundary();
  const replies = [send('get', 'family/list'), send('get', 'family/list')];
  answers.forEach((answer) => answer({ ok: true, data: [] }));
  for (const reply of await Promise.all(replies)) expect(reply).toMatchObject({ ok: true });
});

it('withholds what an owner no longer asks for', async () => {
  const { transport, send, answers } = createBoundary();
  const moved = send('get', 'family/list');
  panelRuntime.publish({ policyGeneration: 1 });
  answers[0]?.({ ok: true, data: [] });
  expect(await moved).toMatchObject({ ok: false, reason: 'stale-owner', data: null });

  let isOwned = true;
  const options = { panelOwnerCurrent: () => isOwned };
  const late = send('get', 'family/list', undefined, options);
  isOwned = false;
  answers[1]?.({ ok: true, data: [] });
  expect(await late).toMatchObject({ reason: 'stale-request', cancelled: true });
  expect(transport.mock.lastCall?.[3]).toEqual({});

  const refused = await send('get', 'family/list', undefined, options);
  expect(refused).toMatchObject({ ok: false, reason: 'stale-request' });
  expect(await send('delete', 'family/7')).toMatchObject({ reason: 'request' });
  expect(transport).toHaveBeenCalledTimes(2);
});

it('lets a phone through, but for callers who left before sending', async () => {
  liveHome.clear();
  panelRuntime.publish({ ...initial });
  const { transport, loadHome, answers } = createBoundary();
  const loads = [loadHome(HOME, {}, complete), loadHome(HOME, {}, complete)];
  answers.forEach((answer) => answer({ ok: true, data: family(7) }));
  for (const load of await Promise.all(loads)) expect(load).toMatchObject({ ok: true });
  expect(liveHome.getSnapshot().family).toBeNull();
  const gone = { panelOwnerCurrent: () => false };
  expect(await loadHome(HOME, gone, complete)).toMatchObject({ reason: 'stale-request' });
  expect(transport).toHaveBeenCalledTimes(2);
});
