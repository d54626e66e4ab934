import { isPlainRecord, isResourceID } from '../model/records';
import type { PlainRecord, ResourceId } from '../model/types';
import { sessionStore } from '../session/sessionStore';
import { isRecent } from '../shapes/isRecent';
import { type Read, unlessDone } from './lostReply';
import type { ApiResponse } from './response';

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
