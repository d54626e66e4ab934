import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import { idText } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import type { FirmwareScope } from './firmwareScope';

/** Milliseconds. */
const READ_TIMEOUT = 10_000;

export interface Cancelled {
  ok: false;
  cancelled: true;
}
export const CANCELLED: Cancelled = { ok: false, cancelled: true };

interface Flight<Result> {
  controller: AbortController;
  timedOut: boolean;
  result: Promise<Result | Cancelled>;
}

interface Read<Result> {
  request: (options: ApiRequestOptions) => Promise<ApiResponse>;
  /** Applies the reply. Not called when it came too late. */
  take: (reply: ApiResponse) => Result;
  /** Called last, unless another read took over or the home changed. */
  finish: (timedOut: boolean) => void;
}

/** One read a device at a time. Each ends within ten seconds, also when the service keeps silent. */
export function createBoundedReads<Result>(scope: Pick<FirmwareScope, 'capture' | 'owns'>) {
  const flights = new Map<string | null, Flight<Result>>();

  return {
    /** The read under way that a caller may join. */
    current(pk: ResourceId): Promise<Result | Cancelled> | null {
      const flight = flights.get(idText(pk));
      return flight && !flight.controller.signal.aborted ? flight.result : null;
    },
    abort: (pk: unknown) => flights.get(idText(pk))?.controller.abort(),
    abortAll: () => flights.forEach(({ controller }) => controller.abort()),

    /** Takes the place of a read under way. */
    start(pk: ResourceId, { request, take, finish }: Read<Result>): Promise<Result | Cancelled> {
      const key = idText(pk);
      const owner = scope.capture();
      const controller = new AbortController();
      flights.get(key)?.controller.abort();

      const run = async () => {
        const reply = await settleWithin(request, controller, () => (flight.timedOut = true));
        const isOwned = () => flights.get(key) === flight && scope.owns(owner);
        const result = reply && isOwned() ? take(reply) : CANCELLED;
        if (isOwned()) finish(flight.timedOut);
        if (flights.get(key) === flight) flights.delete(key);
        return result;
      };
      const flight: Flight<Result> = {
        controller,
        timedOut: false,
        result: Promise.resolve().then(run),
      };
      flights.set(key, flight);
      return flight.result;
    },
  };
}

/** Null when the read was given up or its reply must not be applied. */
async function settleWithin(
  request: Read<unknown>['request'],
  controller: AbortController,
  onTimeout: () => void,
): Promise<ApiResponse | null> {
  const { signal } = controller;
  if (signal.aborted) return null;
  const givenUp = new Promise<null>((resolve) => {
    signal.addEventListener('abort', () => resolve(null), { once: true });
  });
  const timer = setTimeout(() => {
    onTimeout();
    controller.abort();
  }, READ_TIMEOUT);
  try {
    const reply = await Promise.race([request({ signal }), givenUp]);
    return reply?.cancelled || reply?.stale ? null : reply;
  } catch {
    return { ok: false, problem: 'CLIENT_ERROR', data: null };
  } finally {
    clearTimeout(timer);
  }
}
