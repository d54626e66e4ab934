import { liveHome } from '../family/liveHome';
import { isPlainRecord, isResourceID } from '../model/records';
import type { PlainRecord, ResourceId } from '../model/types';
import { sessionStore } from '../session/sessionStore';
import { isRecent } from '../shapes/isRecent';
import { inTurn } from './client';
import { FORBIDDEN } from './http';
import { path } from './path';
import type { ApiRequestOptions, ApiResponse } from './response';

type Read<T = unknown> = () => Promise<ApiResponse<T>>;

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

interface Addition {
  list: Read<readonly unknown[]>;
  send: () => Promise<ApiResponse>;
}
type Known = ReadonlySet<string | null>;

/** Makes an entry of a list. After a lost reply it is the one that was not there before. */
export async function addTo(
  addition: Addition,
  isWanted: (entry: PlainRecord) => boolean,
): Promise<ApiResponse> {
  const before = await addition.list();
  return before.ok ? sendNew(addition, knownFrom(before.data), isWanted) : before;
}

async function sendNew(
  { list, send }: Addition,
  known: Known,
  isWanted: (entry: PlainRecord) => boolean,
): Promise<ApiResponse> {
  return unlessDone(await send(), list, (now) =>
    now.ok ? newIn(now.data, known).find(isWanted) : undefined,
  );
}

/** What somebody tries to make, until the service has said that it is there. */
interface Attempt {
  readonly place: string;
  /** What was there before anything was sent. */
  known?: Known;
  /** All names that were wanted for it. */
  readonly names: Set<unknown>;
  /** When somebody pressed for it last, by the clock. */
  at: number;
}
const attempts = new Set<Attempt>();
/** Milliseconds. What turns up later under one of the names was made by somebody else. */
const ATTEMPT_LASTS = 10 * 60_000;

/**
 * Makes a named entry of a list, once, however often somebody has to press for it. What an earlier try
 * made without an answer gets the name that is wanted now. `firstName` is that of the first try.
 */
export async function addNamed(
  { path, name, firstName }: { path: string; name: string; firstName: string },
  addition: Addition & { change: (pk: ResourceId) => Promise<ApiResponse> },
): Promise<ApiResponse> {
  // Whoever signs in next has other lists.
  const place = `${sessionStore.getSnapshot().generation} ${path}`;
  attempts.forEach((old) => isRecent(old.at, ATTEMPT_LASTS) || attempts.delete(old));
  const attempt: Attempt = [...attempts].find(
    (earlier) => earlier.place === place && earlier.names.has(firstName),
  ) ?? { place, names: new Set([firstName]), at: 0 };
  attempts.add(attempt);
  attempt.at = Date.now();
  attempt.names.add(name);
  const now = await addition.list();
  if (!now.ok) return now;
  const known = (attempt.known ??= knownFrom(now.data));
  const isWanted = (entry: PlainRecord) => entry.name === name;
  const found = newIn(now.data, known);
  const made = found.find(isWanted) ?? found.find((entry) => attempt.names.has(entry.name));
  const reply = await (isResourceID(made?.pk)
    ? addition.change(made.pk)
    : sendNew(addition, known, isWanted));
  if (reply.ok) attempts.delete(attempt);
  return reply;
}

const pkOf = (entry: unknown) =>
  isPlainRecord(entry) && isResourceID(entry.pk) ? String(entry.pk) : null;

const knownFrom = (entries: readonly unknown[]): Known => new Set(entries.map(pkOf));

const newIn = (entries: readonly unknown[], known: Known): PlainRecord[] =>
  entries.filter(isPlainRecord).filter((entry) => !known.has(pkOf(entry)));
