import type { ApiResponse } from '../../../core/api/response';
import { isPlainRecord, sameID } from '../../../core/model/records';
import type { Registration, ResourceId } from '../../../core/model/types';
import { CANCELLED, type Cancelled, createBoundedReads } from './boundedReads';
import type { FirmwareScope } from './firmwareScope';
import type { FirmwareSnapshots, UpdateStatus } from './firmwareSnapshots';
import { readFirmwareMetadata, validFirmwareResponse } from './release';

const SIMULTANEOUS_READS = 4;

/** Updates that may have gone on unseen: what is installed shows how they ended. */
const UNSETTLED: readonly UpdateStatus[] = ['waiting', 'progress', 'uncertain', 'cleared'];

export type RefreshResult =
  | { ok: boolean }
  /** News came while it was read, and they count more. */
  | { ok: true; superseded: true }
  | Cancelled;
export type MetadataResult = { ok: boolean; status?: number | null } | Cancelled;

interface Consequences {
  accept: (
    registration: unknown,
    options: { revision: number; refreshInvalid: boolean },
  ) => boolean;
  onMetadata: (pk: ResourceId) => void;
}

/** Asks the service which devices need an update, and which releases there are. */
export function createFirmwareReads(
  scope: FirmwareScope,
  snapshots: FirmwareSnapshots,
  { accept, onMetadata }: Consequences,
) {
  const details = createBoundedReads<RefreshResult>(scope);
  const releases = createBoundedReads<MetadataResult>(scope);
  let waiting: Registration[] = [];
  const workers = new Set<Promise<void>>();

  async function refresh(pk: ResourceId): Promise<RefreshResult> {
    const home = scope.home();
    if (!home || !scope.isReadable(pk)) return CANCELLED;
    const running = details.current(pk);
    if (running) return running;
    const { revision } = snapshots.get(pk);
    const isUnchanged = () => snapshots.get(pk).revision === revision;
    snapshots.change(pk, { checking: true });
    return details.start(pk, {
      request: (options) => home.requestDetail(pk, options),
      take(reply) {
        // The call itself hands a good reply to the policy, which then counts as news.
        if (!isUnchanged()) return { ok: true, superseded: true };
        const isTaken =
          isAbout(pk, reply) && accept(reply.data, { revision, refreshInvalid: false });
        if (!isTaken) snapshots.change(pk, { error: errorOf(reply) });
        return { ok: isTaken };
      },
      finish(timedOut) {
        const isFailed = timedOut && isUnchanged();
        snapshots.change(pk, { checking: false, ...(isFailed && { error: 'unavailable' }) });
      },
    });
  }

  async function metadata(pk: ResourceId, force = false): Promise<MetadataResult> {
    const home = scope.home();
    if (!home || !scope.canRequestUpdate(pk)) return CANCELLED;
    if (!home.admin) {
      snapshots.changeUpdate(pk, { metadataStatus: 'permission', metadata: null });
      return { ok: false, status: 403 };
    }
    const running = force ? null : releases.current(pk);
    if (running) return running;
    const { metadataStatus: before, metadata: held } = snapshots.get(pk).update;
    snapshots.changeUpdate(pk, { metadataStatus: 'loading' });
    return releases.start(pk, {
      request: (options) => home.requestMetadata(pk, options),
      take(reply) {
        const isValid = reply.ok && validFirmwareResponse(reply.data);
        snapshots.changeUpdate(pk, releasesOf(reply));
        if (isValid) onMetadata(pk);
        return { ok: isValid, status: reply.status };
      },
      finish(timedOut) {
        if (snapshots.get(pk).update.metadataStatus !== 'loading') return;
        const isReplacement = before === 'loading';
        const unchanged = isReplacement ? (held ? 'ready' : 'idle') : before;
        snapshots.changeUpdate(pk, { metadataStatus: timedOut ? 'error' : unchanged });
      },
    });
  }

  const checkStatus = (pk: ResourceId, force = false) =>
    Promise.all([refresh(pk), metadata(pk, force)]);

  async function workOff(): Promise<void> {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const { invalidated, status } = snapshots.get(next.pk).update;
      const isUnsettled = !invalidated && UNSETTLED.includes(status);
      await (isUnsettled ? checkStatus(next.pk) : refresh(next.pk));
    }
  }

  /** The home's own list told of all other devices. */
  function isOpen({ pk }: Registration): boolean {
    const { known, denied, error, update } = snapshots.get(pk);
    return known === null || denied || error !== null || UNSETTLED.includes(update.status);
  }

  /** A call while another one works starts over, with the same few readers. */
  async function refreshAll(): Promise<void> {
    waiting = (scope.home()?.registrations ?? []).filter(isOpen);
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
      waiting = [];
      details.abortAll();
      releases.abortAll();
    },
  };
}

function isAbout(pk: ResourceId, reply: ApiResponse): boolean {
  return reply.ok && isPlainRecord(reply.data) && sameID(reply.data['pk'], pk);
}

const errorOf = ({ status }: ApiResponse) => (status === 403 ? 'permission' : 'unavailable');

/** The last valid releases stay on show after a failure, unless they are not for this person. */
function releasesOf(reply: ApiResponse) {
  if (reply.ok && validFirmwareResponse(reply.data)) {
    return { metadataStatus: 'ready', metadata: readFirmwareMetadata(reply.data) } as const;
  }
  return reply.status === 403
    ? ({ metadataStatus: 'permission', metadata: null } as const)
    : ({ metadataStatus: 'error' } as const);
}
