import type { sceneApi } from '../../core/api/endpoints/sceneApi';
import type { ApiResponse } from '../../core/api/response';
import type { ResourceId } from '../../core/model/types';
import { parseScenePage } from '../list/scenePage';
import type { Scene } from '../model/scene';

/** Looks through the scenes of a home, page by page: the service has no address for a single one. */
export async function findScene(
  getSceneList: typeof sceneApi.getSceneList,
  familyPK: ResourceId,
  isWanted: (scene: Scene) => boolean,
): Promise<ApiResponse<Scene | null>> {
  for (let number: number | null = 1; number !== null;) {
    const reply = await getSceneList(familyPK, number);
    if (!reply.ok) return reply;
    const page = parseScenePage(reply.data, number);
    const scene = page?.items.find(isWanted);
    if (scene) return { ...reply, data: scene };
    // A page that makes no sense ends the list: it must not keep anybody from saving.
    number = page?.nextPage ?? null;
  }
  return { ok: true, data: null };
}
