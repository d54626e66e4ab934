/*
 * Reads from the service whether devices need an update and which releases exist, and notes
 * progress and failures in the snapshots. `refresh` and `metadata` each handle one device, with a
 * separate set of bounded reads. `refreshAll` puts the open devices into the shared list
 * `waiting`, which a few workers empty through these two. Valid releases are passed on to
 * `onMetadata`, so that a running update can be judged by them.
 */
import { isAccessRefused } from '../../../core/api/http';
import type { ApiResponse } from '../../../core/api/response';
import type { ResourceId } from '../../../core/model/types';
import { CANCELLED, type Cancelled, createBoundedReads } from './boundedReads';
import type { FirmwareScope } from './firmwareScope';
import type { FirmwareSnapshots, UpdateStatus } from './firmwareSnapshots';
import { readFirmwareMetadata, validFirmwareResponse } from './release';

const SIMULTANEOUS_READS = 4;

/** Updates that may have gone on unseen: what is installed shows how they ended. */
const UNSETTLED: readonly UpdateStatus[] = ['waiting', 'progress', 'uncertain', 'cleared'];

export type RefreshResult = { ok: boolean } | Cancelled;
export type MetadataResult = { ok: boolean; status?: number | null } | Cancelled;

/** Asks the service which devices need an update, and which releases there are. */
export function createFirmwareReads(
  scope: FirmwareScope,
  snapshots: FirmwareSnapshots,
  onMetadata: (pk: ResourceId) => void,
) {
  const details = createBoundedReads<RefreshResult>(scope);
  const releases = createBoundedReads<MetadataResult>(scope);
  let waiting: readonly ResourceId[] = [];
  const workers = new Set<Promise<void>>();

  async function refresh(pk: ResourceId): Promise<RefreshResult> {
    const served = scope.served();
    if (!served || !scope.isReadable(pk)) return CANCELLED;
    const running = details.current(pk);
    // Callers who ask during a reading share its promise, so no second request goes out.
    if (running) return running;
    snapshots.change(pk, { checking: true });
    return details.start(pk, {
      // What it answers reaches the live home, and from there this policy.
      request: (options) => served.requestDetail(pk, options),
      take(reply) {
        // A reply may succeed and still leave the need unknown; that counts as a failure. The live
        // home must therefore have taken the reply before this runs.
        const isTaken = reply.ok && snapshots.get(pk).known !== null;
        if (!isTaken) snapshots.change(pk, { error: errorOf(reply) });
        return { ok: isTaken };
      },
      finish(timedOut) {
        snapshots.change(pk, { checking: false, ...(timedOut && { error: 'unavailable' }) });
      },
    });
  }

  async function metadata(pk: ResourceId, force = false): Promise<MetadataResult> {
    const served = scope.served();
    if (!served || !scope.canRequestUpdate(pk)) return CANCELLED;
    if (!scope.isAdmin()) {
      snapshots.changeUpdate(pk, { metadataStatus: 'permission', metadata: null });
      // Answered here as the service would refuse it, without a request.
      return { ok: false, status: 403 };
    }
    const running = force ? null : releases.current(pk);
    if (running) return running;
    // Kept so that a reading that ends without an answer can put the earlier status back.
    const { metadataStatus: before, metadata: held } = snapshots.get(pk).update;
    snapshots.changeUpdate(pk, { metadataStatus: 'loading' });
    return releases.start(pk, {
      request: (options) => served.requestMetadata(pk, options),
      take(reply) {
        const isValid = reply.ok && validFirmwareResponse(reply.data);
        snapshots.changeUpdate(pk, releasesOf(reply));
        // Comes after the snapshot has changed, so the receiver finds the new releases there.
        if (isValid) onMetadata(pk);
        return { ok: isValid, status: reply.status };
      },
      finish(timedOut) {
        // An answer or a loss of rights has already set another status, which must stay.
        if (snapshots.get(pk).update.metadataStatus !== 'loading') return;
        const isReplacement = before === 'loading';
        // A forced reading that replaces one under way found `loading`. Putting that back would
        // show a reading that no longer runs, so the releases held decide: `ready` with them,
        // `idle` without.
        const unchanged = isReplacement ? (held ? 'ready' : 'idle') : before;
        snapshots.changeUpdate(pk, { metadataStatus: timedOut ? 'error' : unchanged });
      },
    });
  }

  const checkStatus = (pk: ResourceId, force = false) =>
    Promise.all([refresh(pk), metadata(pk, force)]);

  async function workOff(): Promise<void> {
    while (waiting.length > 0) {
      // Nothing is awaited between taking the first device and shortening the list, so two workers
      // cannot take the same entry.
      const [pk, ...rest] = waiting;
      waiting = rest;
      if (pk === undefined) return;
      const { invalidated, status } = snapshots.get(pk).update;
      // Only an update with an open end needs the releases as well; for one that was invalidated,
      // the device alone is asked.
      const isUnsettled = !invalidated && UNSETTLED.includes(status);
      await (isUnsettled ? checkStatus(pk) : refresh(pk));
    }
  }

  /** Whether the device has to be asked about by itself: of all others the home's list has told. */
  function isOpen(pk: ResourceId): boolean {
    const { known, error, update } = snapshots.get(pk);
    return known === null || error !== null || UNSETTLED.includes(update.status);
  }

  /** A call during another one starts the list over; there are never more requests at a time. */
  async function refreshAll(): Promise<void> {
    waiting = (scope.served()?.home.pks() ?? []).filter(isOpen);
    // Each worker takes its first device before the loop tests again: with ten open devices, four
    // workers start and six devices wait. Workers of an earlier call count too and go on with the
    // new list.
    while (waiting.length > 0 && workers.size < SIMULTANEOUS_READS) {
      const worker = workOff().finally(() => workers.delete(worker));
      workers.add(worker);
    }
    await Promise.all(workers);
  }

  return {
    refresh,
    refreshAll,
    metadata,
    checkStatus,
    abortDetail: details.abort,
    abortMetadata: releases.abort,

    stop(): void {
      // Emptied before the reads are aborted, so that workers set free by this find nothing more
      // to ask.
      waiting = [];
      details.abortAll();
      releases.abortAll();
    },
  };
}

const errorOf = (reply: ApiResponse) => (isAccessRefused(reply) ? 'permission' : 'unavailable');

/** The last valid releases stay on show after a failure, unless they are not for this person. */
function releasesOf(reply: ApiResponse) {
  if (reply.ok && validFirmwareResponse(reply.data)) {
    return { metadataStatus: 'ready', metadata: readFirmwareMetadata(reply.data) } as const;
  }
  return isAccessRefused(reply)
    ? ({ metadataStatus: 'permission', metadata: null } as const)
    : ({ metadataStatus: 'error' } as const);
}
