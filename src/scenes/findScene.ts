import type { ApiResponse } from '../core/api/response';
import { parseScenePage } from './list/scenePage';
import type { Scene } from './model/scene';

/** Looks through the scenes of a home, page by page: the service has no address for a single one. */
export async function findScene(
  readPage: (number: number) => Promise<ApiResponse>,
  isWanted: (scene: Scene) => boolean,
): Promise<ApiResponse<Scene | null>> {
  for (let number: number | null = 1; number !== null;) {
    const reply = await readPage(number);
    if (!reply.ok) return reply;
    const page = parseScenePage(reply.data, number);
    if (!page) return { ok: false, problem: 'INVALID_RESPONSE', data: null };
    const scene = page.items.find(isWanted);
    if (scene) return { ...reply, data: scene };
    number = page.nextPage;
  }
  return { ok: true, data: null };
}
