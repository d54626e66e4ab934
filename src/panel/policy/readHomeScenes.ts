/*
 * Gathers the scenes of one home page by page, keyed by pk so that a scene found twice counts
 * once. After each reply it first asks whether the result is still wanted, then adds what it can
 * read, until a page names no next one. A failed page ends the whole reading, so half a list is
 * not passed off as a success.
 */
import type { sceneApi } from '../../core/api/endpoints/sceneApi';
import type { ApiFailure, ApiResponse, ApiSuccess } from '../../core/api/response';
import { isPlainRecord } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { policyDenied } from '../../core/panel/policy';
import { readScene, type Scene } from '../../scenes/model/scene';

/** A service that never stops announcing pages must not keep the panel busy for ever. */
const MOST_PAGES = 1000;

type ScenesProblem = ApiFailure['problem'] | 'INVALID_SCENES' | 'INVALID_SCENE_PAGINATION';

export type HomeScenes =
  ApiSuccess<readonly Scene[]> | (Omit<ApiFailure, 'problem'> & { problem: ScenesProblem });

const failed = (problem: ScenesProblem): HomeScenes => ({ ok: false, problem, data: null });

/** All scenes of a home, read anew: a panel keeps none. Never rejects. */
export async function readHomeScenes(
  { getSceneList }: Pick<typeof sceneApi, 'getSceneList'>,
  homeID: ResourceId,
  signal?: AbortSignal,
  stillCurrent: () => boolean = () => true,
): Promise<HomeScenes> {
  const isWanted = () => !signal?.aborted && stillCurrent();
  const scenes = new Map<string, Scene>();
  for (let page = 1; page <= MOST_PAGES && isWanted(); page += 1) {
    const reply: ApiResponse = await getSceneList(homeID, page, signal && { signal }).catch(
      () => ({ ok: false, problem: 'CLIENT_ERROR', data: null }) as const,
    );
    // The owner may have gone during the request; then even a refusal is dropped.
    if (!isWanted()) break;
    if (!reply.ok) return reply;
    // A bare list has no `next`, so it ends after one request.
    const { results, next } = isPlainRecord(reply.data) ? reply.data : { results: reply.data };
    if (!Array.isArray(results)) return failed('INVALID_SCENES');
    const known = scenes.size;
    for (const entry of results) {
      const scene = readScene(entry);
      if (scene && !scenes.has(String(scene.pk))) scenes.set(String(scene.pk), scene);
    }
    if (!next) return { ...reply, data: [...scenes.values()] };
    // A page that announces another but adds nothing new, say 1 scene before and 1 after, would
    // lead in circles.
    if (scenes.size === known) return failed('INVALID_SCENE_PAGINATION');
  }
  // Still wanted here means that the limit of pages ran out.
  return isWanted()
    ? failed('INVALID_SCENE_PAGINATION')
    : { ...policyDenied('stale-scene-owner'), cancelled: true };
}
