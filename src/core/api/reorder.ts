import { isPlainRecord, isResourceID, sameID } from '../model/records';
import type { ResourceId } from '../model/types';
import { GONE } from './http';
import type { ApiResponse } from './response';

/** What people ask for: the places may be others by the time that the service hears of it. */
export interface Move {
  item: ResourceId;
  /** The entries that shall follow it. Some of them may have gone by then. */
  before: readonly ResourceId[];
}

/** What the service takes: moves the entry at `item` to `index`, both counted from 0 among what the user sees. */
export interface OrderBody {
  item: number;
  index: number;
}

interface ListPorts {
  /** Answers with the entries in their order. */
  read: () => Promise<ApiResponse>;
  send: (body: OrderBody) => Promise<ApiResponse>;
}

/** A connection that breaks again and again would have everything repeated, the repair as well. */
const MOST_REPAIRS = 3;

/** A copy with one element at its new position. Positions that do not exist change nothing. */
export function moveListItem<Item>(list: readonly Item[], from: number, to: number): Item[] {
  const moved = [...list];
  const exists = (position: number) => Number.isInteger(position) && position in list;
  if (exists(from) && exists(to)) moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}

/** Moves one entry in the list as the service has it now, and leaves the others to whoever moved them. */
export async function reorder(ports: ListPorts, move: Move): Promise<ApiResponse> {
  const listed = await readOrder(ports);
  if (!listed.ok) return listed;
  const body = placesOf(listed.data, move);
  if (!body) return GONE;
  if (body.item === body.index) return { ...listed, data: {} };
  return settle(ports, listed.data, body);
}

async function readOrder({ read }: ListPorts): Promise<ApiResponse<ResourceId[]>> {
  const reply = await read();
  if (!reply.ok) return reply;
  const { data } = reply;
  const pks = Array.isArray(data)
    ? data.map((entry: unknown) => isPlainRecord(entry) && entry.pk)
    : [];
  return { ...reply, data: pks.filter(isResourceID) };
}

function placesOf(list: readonly ResourceId[], { item, before }: Move): OrderBody | null {
  const from = list.findIndex((pk) => sameID(pk, item));
  if (from < 0) return null;
  const others = list.filter((_, at) => at !== from);
  const next = before.find((pk) => others.some((other) => sameID(other, pk)));
  const to = others.findIndex((pk) => sameID(pk, next));
  return { item: from, index: to < 0 ? others.length : to };
}

/**
 * Browsers repeat a request by themselves when its connection breaks. A move that was made again has
 * moved another entry as well, which is then put back.
 */
async function settle(
  ports: ListPorts,
  list: readonly ResourceId[],
  body: OrderBody,
): Promise<ApiResponse> {
  const back = { item: body.index, index: body.item };
  let next = body;
  for (let repairs = MOST_REPAIRS; ; repairs -= 1) {
    const reply = await ports.send(next);
    if (reply.cancelled || reply.stale) return reply;
    const first = await readOrder(ports);
    const now = first.ok ? first : await readOrder(ports);
    if (!now.ok) return reply;
    const times = timesMoved(list, body, now.data);
    if (times === 1) return { ...now, data: {} };
    // Moved as often as there are places, all stand as before: then only the reply tells of it.
    const isRepeated = times > 1 || (times === 0 && reply.ok);
    if (!isRepeated || repairs === 0) return reply;
    next = times === 0 ? body : back;
  }
}

/** How often the move makes the one list the other. Negative when something else was changed as well. */
function timesMoved(
  list: readonly ResourceId[],
  { item, index }: OrderBody,
  now: readonly ResourceId[],
): number {
  const places = Math.abs(index - item) + 1;
  let moved = [...list];
  for (let times = 0; times < places; times += 1) {
    if (isSame(now, moved)) return times;
    moved = moveListItem(moved, item, index);
  }
  return -1;
}

const isSame = (one: readonly ResourceId[], other: readonly ResourceId[]) =>
  one.length === other.length && one.every((pk, at) => sameID(pk, other[at]));
