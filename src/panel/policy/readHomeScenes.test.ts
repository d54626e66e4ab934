/*
 * Checks how the scenes of a home are gathered page by page: what comes back, and how many
 * requests that takes. A mock serves the given replies by page number. The table covers readings
 * that the replies themselves bring to an end, and the two tests after it cover an owner who has
 * gone and a list without end.
 */
import { expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { readHomeScenes } from './readHomeScenes';

const scenes = (...pks: (number | null)[]) => pks.map((pk) => ({ pk, name: `Scene ${pk}` }));
const page = (results: unknown, next: string | null = null): ApiResponse => ({
  ok: true,
  status: 200,
  data: { results, next },
});
const refused: ApiResponse = { ok: false, status: 403, problem: 'CLIENT_ERROR', data: null };

function serve(pages: readonly ApiResponse[]) {
  // Pages count from 1, so page 1 is the first reply. Asking past the last one rejects, as a
  // failed request would.
  return vi.fn(async (_home: unknown, number?: unknown) => {
    const reply = pages[Number(number) - 1];
    if (!reply) throw new Error('No such page');
    return reply;
  });
}

// The pks stand in the order of first sight: pages of 3, 1 and then 1, 2 give 3, 1, 2.
it.each<[string, ApiResponse[], string | number[], number]>([
  ['a whole list at once', [{ ok: true, data: scenes(1, 2) }], [1, 2], 1],
  ['pages, each scene once', [page(scenes(3, 1), 'x'), page(scenes(1, 2))], [3, 1, 2], 2],
  ['a scene without an id', [page(scenes(1, null))], [1], 1],
  ['a refusal halfway', [page(scenes(1), 'x'), refused], 'CLIENT_ERROR', 2],
  ['a page that cannot be had', [page(scenes(1), 'x')], 'CLIENT_ERROR', 2],
  ['something else', [page('none')], 'INVALID_SCENES', 1],
  [
    'pages that repeat',
    [page(scenes(1), 'x'), page(scenes(1), 'x')],
    'INVALID_SCENE_PAGINATION',
    2,
  ],
])('reads %s', async (_name, pages, outcome, requests) => {
  const getSceneList = serve(pages);
  const result = await readHomeScenes({ getSceneList }, 7);
  expect(result.ok ? result.data.map(({ pk }) => pk) : result.problem).toEqual(outcome);
  expect(getSceneList).toHaveBeenCalledTimes(requests);
});

it('asks for nothing more once nobody waits for it', async () => {
  let isCurrent = true;
  const getSceneList = vi.fn(async () => {
    // The owner goes while the reply is under way, so the page is dropped although it arrived in
    // order.
    isCurrent = false;
    return page(scenes(1), 'x');
  });
  const result = await readHomeScenes({ getSceneList }, 7, undefined, () => isCurrent);
  expect(result).toMatchObject({ ok: false, cancelled: true, reason: 'stale-scene-owner' });
  expect(getSceneList).toHaveBeenCalledTimes(1);
});

it('gives up on a service that always announces one more page', async () => {
  // Each page brings a new pk, its own number, so the check for repeated pages stays quiet and
  // only the limit ends the reading.
  const getSceneList = vi.fn(async (_home: unknown, number?: unknown) =>
    page(scenes(Number(number)), 'x'),
  );
  const result = await readHomeScenes({ getSceneList }, 7);
  expect(result).toMatchObject({ ok: false, problem: 'INVALID_SCENE_PAGINATION' });
  expect(getSceneList).toHaveBeenCalledTimes(1000);
});
