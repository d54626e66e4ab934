import type { ApiResponse } from './response';

/**
 * A reply can get lost after the service did what was asked. Browsers then repeat the request by
 * themselves, and what is done already gets refused. So before a change counts as failed the service
 * is read: when it has what was asked for, the change was made.
 */
export async function unlessDone(
  reply: ApiResponse,
  read: () => Promise<ApiResponse>,
  isDone: (now: ApiResponse) => boolean,
): Promise<ApiResponse> {
  if (reply.ok || reply.cancelled || reply.stale) return reply;
  const now = await read();
  return isDone(now) ? { ...now, ok: true, problem: null } : reply;
}
