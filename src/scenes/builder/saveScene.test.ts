import { describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { runSceneSaveLifecycle, scenePkFromResponse, type SceneSave } from './saveScene';

const ok = (data: unknown = {}): ApiResponse => ({ ok: true, data });
const refused: ApiResponse = { ok: false, problem: 'CLIENT_ERROR', data: null };

function start(changes: Partial<SceneSave> = {}) {
  const steps: unknown[] = [];
  const save: SceneSave = {
    recovery: null,
    existingScenePk: null,
    needsActivation: () => false,
    needsPresentation: false,
    saveCloud: async () => ok({ pk: 5 }),
    toggleScene: async (pk) => (steps.push(pk), ok()),
    persistPresentation: async (pk) => void steps.push(pk),
    isCurrent: () => true,
    onPhase: (phase) => steps.push(phase),
    ...changes,
  };
  return { save, steps, outcome: runSceneSaveLifecycle(save) };
}

describe('saving a scene', () => {
  it.each<[string, Partial<SceneSave>, unknown[]]>([
    ['new and on', {}, ['cloud']],
    ['new and off', { needsActivation: () => true }, ['cloud', 'activation', 5]],
    [
      'known, whatever pk the reply has',
      { existingScenePk: 12, needsPresentation: true },
      ['cloud', 'presentation', 12],
    ],
    [
      'in three steps',
      { needsActivation: () => true, needsPresentation: true },
      ['cloud', 'activation', 5, 'presentation', 5],
    ],
  ])('%s', async (_what, changes, expected) => {
    const { outcome, steps } = start(changes);
    expect(await outcome).toEqual({ status: 'success' });
    expect(steps).toEqual(expected);
  });

  it('repeats only what failed, and never makes a second scene', async () => {
    const needs = { needsActivation: () => true, needsPresentation: true };
    const first = await start({ ...needs, toggleScene: async () => refused }).outcome;
    expect(first).toMatchObject({ status: 'partial', phase: 'activation' });
    if (first.status !== 'partial') return;

    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const saveCloud = vi.fn();
    const full = () => Promise.reject(new Error('full'));
    const second = start({
      recovery: first.recovery,
      saveCloud,
      persistPresentation: full,
    });
    const left = { scenePk: 5, pendingPhases: ['presentation'] };
    expect(await second.outcome).toEqual({
      status: 'partial',
      phase: 'presentation',
      recovery: left,
    });
    expect(second.steps).toEqual(['activation', 5, 'presentation']);
    expect(saveCloud).not.toHaveBeenCalled();
  });

  it.each([
    ['was refused', { saveCloud: async () => refused }, { status: 'failed', response: refused }],
    [
      'has no name, with a step to go',
      { saveCloud: async () => ok('fine'), needsActivation: () => true },
      { status: 'partial', phase: 'identity', recovery: null },
    ],
    ['has no name, with none', { saveCloud: async () => ok('fine') }, { status: 'success' }],
    ['is not waited for', { isCurrent: () => false }, { status: 'cancelled' }],
  ])('the scene %s', async (_what, changes, expected) => {
    const { outcome, steps } = start(changes);
    expect(await outcome).toEqual(expected);
    expect(steps).toEqual(['cloud']);
  });
});

it.each([
  [{ pk: 4, id: 5 }, 4],
  [{ id: 5 }, 5],
  [{ scene: { pk: 6 } }, 6],
  [{ data: { pk: '7' } }, '7'],
  [null, null],
])('the reply %j names the scene %s', (data, pk) => expect(scenePkFromResponse(data)).toBe(pk));
