import { liveHome } from '../family/liveHome';
import { inTurn } from './client';
import { FORBIDDEN } from './http';
import { path } from './path';
import type { ApiRequestOptions, ApiResponse } from './response';

export type Read<T = unknown> = () => Promise<ApiResponse<T>>;

/**
 * A reply can get lost after the service did what was asked. Browsers then repeat the request by
 * themselves, and what is done already gets refused. So the service is read before a change counts as
 * failed. `answerIn` finds there what the change would have answered, or undefined when it was not made.
 */
export async function unlessDone<T>(
  reply: ApiResponse,
  read: Read<T>,
  answerIn: (now: ApiResponse<T>) => unknown,
): Promise<ApiResponse> {
  if (reply.ok || reply.cancelled || reply.stale) return reply;
  const now = await read();
  const answer = answerIn(now);
  return answer === undefined ? reply : { ...now, ok: true, problem: null, data: answer };
}

/** For `unlessDone` after a deletion. */
export const ifGone = ({ status }: ApiResponse) => (status === 404 ? {} : undefined);

/**
 * Deletes what can be read at the same address. Whoever was removed from the home finds nothing there
 * either, though it still exists: it is gone only from a home that can still be read.
 */
export const deleteAt = (address: string, options?: ApiRequestOptions) =>
  inTurn(address, async (calls) => {
    const read = async () => {
      const now = await calls.get(address, undefined, options);
      const { family } = liveHome.getSnapshot();
      if (now.status !== 404 || !family) return now;
      const home = await calls.get(path`zone/list/${family.pk}`, undefined, options);
      return home.ok ? now : FORBIDDEN;
    };
    return unlessDone(await calls.delete(address, undefined, options), read, ifGone);
  });

/** A change of a record that the service wants whole. */
export interface Overwrite<Now, Body> {
  /** What was touched, over what others made of the rest. Null when it is not allowed any more. */
  over: (now: Now) => Body | null | Promise<Body>;
  /** Whether the record already is as it was wanted. */
  isIn: (now: Now) => boolean;
}

/** Reads a record right before it is written, so that nobody's change is undone. */
export async function overwrite<Now, Body>(
  { read, write }: { read: Read<Now>; write: (body: Body) => Promise<ApiResponse> },
  { over, isIn }: Overwrite<Now, Body>,
): Promise<ApiResponse> {
  const now = await read();
  if (!now.ok) return now;
  const body = await over(now.data);
  if (body === null) return FORBIDDEN;
  return unlessDone(await write(body), read, (later) =>
    later.ok && isIn(later.data) ? later.data : undefined,
  );
}

/** Reads a record, and takes an unusable one for a failure of the service. */
export async function readAs<T>(
  reply: Promise<ApiResponse>,
  isValid: (data: unknown) => data is T,
): Promise<ApiResponse<T>> {
  const answer = await reply;
  if (!answer.ok) return answer;
  const { data } = answer;
  if (isValid(data)) return { ...answer, data };
  return { ok: false, problem: 'INVALID_RESPONSE', data: null };
}
