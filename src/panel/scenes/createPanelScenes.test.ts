/*
 * Exercises the store behind the scenes tab with a real runtime and a mocked reading. `openTab`
 * sets up a home whose rules allow scenes 6 and 8 while the service knows 5, 8 and 6, so that what
 * is allowed can be told from what exists. Each test reads, changes the runtime or the next reply,
 * and looks at the snapshots of both.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { createLiveHome } from '../../core/family/liveHome';
import { createPanelRuntime } from '../../core/panel/panelRuntime';
import { defaultPolicy } from '../../core/panel/policy';
import { readScene } from '../../scenes/model/scene';
import type { HomeScenes } from '../policy/readHomeScenes';
import { createSceneRecords } from '../../scenes/sceneRecords';
import { createPanelScenes } from './createPanelScenes';

/**
 * The scenes are built by `readScene`, and `flatMap` with an empty list drops what it cannot read.
 */
const found = (...pks: number[]): HomeScenes => ({
  ok: true,
  data: pks.flatMap((pk) => readScene({ pk, name: `Scene ${pk}` }) ?? []),
});
const refused = (status: number): HomeScenes => ({
  ok: false,
  problem: 'CLIENT_ERROR',
  data: null,
  status,
});

function openTab(features = defaultPolicy().features) {
  const runtime = createPanelRuntime(createLiveHome());
  const rules = {
    roomMode: 'all',
    roomIDs: [],
    sceneMode: 'selected',
    sceneIDs: ['6', '8'],
  } as const;
  const config = { ...defaultPolicy('1'), features, homeRules: { 1: rules } };
  // Scene 1 is in none of the replies, so a test can see whether the list in the runtime was
  // replaced.
  runtime.publish({ enabled: true, status: 'ready', config, availableSceneIDs: ['1'] });
  const readScenes = vi.fn(async () => found(5, 8, 6));
  const scenes = createPanelScenes({ runtime, readScenes, records: createSceneRecords() });
  return { runtime, readScenes, scenes };
}

describe('the scenes of a wall panel', () => {
  it('are those that its rules allow, while it knows of all', async () => {
    const { runtime, scenes } = openTab();
    await scenes.read(1);
    // Scene 5 exists but is not allowed, and the order is that of the reply, not that of the
    // rules.
    expect(scenes.getSnapshot()).toEqual({ state: 'ready', pks: [8, 6] });
    expect(runtime.getSnapshot().availableSceneIDs).toEqual(['5', '8', '6']);
  });

  it.each([
    [403, 'permission'],
    [500, 'error'],
  ])('are none after a reply with %s', async (status, state) => {
    const { runtime, readScenes, scenes } = openTab();
    readScenes.mockResolvedValueOnce(refused(status));
    await scenes.read(1);
    expect(scenes.getSnapshot()).toEqual({ state });
    // Scene 1, known before, has to go as well: a failed read leaves no old list behind.
    expect(runtime.getSnapshot()).toMatchObject({ availableSceneIDs: [], sceneError: true });
  });

  it('come back by themselves after a lost connection, while the tab is open', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { runtime, readScenes, scenes } = openTab();
    // Two failures come before the usual reply, so one retry is not enough: the second has to fall
    // within the twenty seconds too.
    readScenes.mockResolvedValueOnce(refused(500)).mockResolvedValueOnce(refused(500));
    await scenes.read(1);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(scenes.getSnapshot()).toEqual({ state: 'ready', pks: [8, 6] });
    expect(runtime.getSnapshot()).toMatchObject({ sceneError: false });

    readScenes.mockResolvedValueOnce(refused(500));
    await scenes.read(1);
    scenes.cancel();
    // Forgets the calls so far but keeps the reply, so that only a retry that outlived `cancel`
    // would be counted.
    readScenes.mockClear();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(readScenes).not.toHaveBeenCalled();
  });

  it('follow what the panel learns of its home while the tab is open', async () => {
    const { runtime, scenes } = openTab();
    await scenes.read(1);
    runtime.publish({ availableSceneIDs: ['5', '6'] });
    // Scene 5 is known but not allowed and 8 is allowed but no longer known, which leaves 6.
    expect(scenes.getSnapshot()).toEqual({ state: 'ready', pks: [6] });
    const held = scenes.getSnapshot();
    runtime.publish({ availableSceneIDs: ['5', '6'] });
    // An equal list has to keep the same object, or whoever compares snapshots by identity would
    // redraw for nothing.
    expect(scenes.getSnapshot()).toBe(held);
    scenes.cancel();
    runtime.publish({ availableSceneIDs: ['8'] });
    // Scene 8 is allowed and would show up if the store still followed the runtime after `cancel`.
    expect(scenes.getSnapshot()).toBe(held);
  });

  it('come and go with the right to them while the tab is open', async () => {
    const { runtime, readScenes, scenes } = openTab();
    await scenes.read(1);
    readScenes.mockResolvedValueOnce(refused(403));
    await scenes.read(1);
    // No read lies in between: what the runtime publishes is enough to bring the scenes back, and
    // to take them away again.
    runtime.publish({ availableSceneIDs: ['5', '6'], sceneError: false, scenePermission: false });
    expect(scenes.getSnapshot()).toEqual({ state: 'ready', pks: [6] });
    runtime.publish({ availableSceneIDs: [], sceneError: true, scenePermission: true });
    expect(scenes.getSnapshot()).toEqual({ state: 'permission' });
  });

  it('are not asked for where the rules leave them out', async () => {
    const { readScenes, scenes } = openTab({ ...defaultPolicy().features, scenes: false });
    await scenes.read(1);
    expect(readScenes).not.toHaveBeenCalled();
  });

  it('are not taken from a reply under rules that have changed since', async () => {
    const { runtime, readScenes, scenes } = openTab();
    // The rules move on while the reply is under way, so nothing of it may be kept: the store goes
    // on loading and the runtime still holds scene 1.
    readScenes.mockImplementationOnce(async () => {
      runtime.publish({ policyGeneration: 1 });
      return found(6);
    });
    await scenes.read(1);
    expect(scenes.getSnapshot()).toEqual({ state: 'loading' });
    expect(runtime.getSnapshot().availableSceneIDs).toEqual(['1']);
  });
});
