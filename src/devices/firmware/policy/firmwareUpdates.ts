import { idText } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import type { IncomingPayloads } from '../../../core/socket/protocol';
import type { UserWebSocketSendResult } from '../../../core/socket/sending';
import { CANCELLED, type Cancelled } from './boundedReads';
import type { FirmwareScope } from './firmwareScope';
import type { FirmwareSnapshots, UpdateStatus } from './firmwareSnapshots';
import { firmwareInstallConfirmed } from './release';
import type { StartedUpdates } from './startedUpdates';

/** Milliseconds that a device has to say that it started. */
export const INITIAL_UPDATE_TIMEOUT = 15_000;
/** Milliseconds from the first report to the last one. */
export const UPDATE_PROGRESS_TIMEOUT = 180_000;

const LONGEST_REPORT = 120;
const FINISHED = 'FINISH';

const RUNNING: readonly UpdateStatus[] = ['waiting', 'progress'];
const isUnsettled = (status: UpdateStatus) => RUNNING.includes(status) || status === 'uncertain';
/** Not to be started again: the device may still be at it, or has just been. */
const NOT_STARTABLE: readonly UpdateStatus[] = [...RUNNING, 'uncertain', 'cleared'];

/** Runs the updates of devices and follows what they report. */
export function createFirmwareUpdates(
  scope: FirmwareScope,
  snapshots: FirmwareSnapshots,
  started: StartedUpdates,
  checkStatus: (pk: ResourceId, force?: boolean) => void,
) {
  const timers = new Map<string | null, ReturnType<typeof setTimeout>>();
  let lastOperation = 0;

  function disarm(pk: unknown): void {
    clearTimeout(timers.get(idText(pk)));
    timers.delete(idText(pk));
  }

  /** Waits for a report. A device that keeps silent may still be updating, or not: that is asked then. */
  function arm(pk: ResourceId, ms: number): void {
    disarm(pk);
    const onSilence = () => {
      timers.delete(idText(pk));
      snapshots.changeUpdate(pk, { status: 'uncertain' });
      checkStatus(pk);
    };
    timers.set(idText(pk), setTimeout(onSilence, ms));
  }

  const settle = (pk: unknown, status: UpdateStatus) => {
    disarm(pk);
    if (status !== 'uncertain') void started.forget(pk);
    snapshots.changeUpdate(pk, { status });
  };

  const isInstalled = (pk: unknown) => {
    const { target, metadata, status } = snapshots.get(pk).update;
    // An update that another member started leads to the latest release as well.
    const wanted = target ?? (isUnsettled(status) ? metadata?.latest : null);
    return firmwareInstallConfirmed(metadata?.current, wanted);
  };

  /** So that the next run of the app can tell how the update ended. */
  function note(pk: ResourceId): void {
    const { target, requiredAtStart } = snapshots.get(pk).update;
    void started.note(pk, { target, wasRequired: requiredAtStart === true });
  }

  function finish(pk: ResourceId): void {
    const { known, required, update } = snapshots.get(pk);
    if (update.report === FINISHED) return;
    const isCleared = known === false && !required;
    const ended = update.status === 'confirmed' ? 'confirmed' : 'cleared';
    disarm(pk);
    void started.forget(pk);
    snapshots.changeUpdate(pk, { report: FINISHED, status: isCleared ? ended : 'uncertain' });
    checkStatus(pk, true);
  }

  async function startUpdate(pk: ResourceId): Promise<UserWebSocketSendResult | Cancelled> {
    const served = scope.served();
    const { required, update } = snapshots.get(pk);
    const { metadata } = update;
    const isOutdated = !!metadata && !firmwareInstallConfirmed(metadata.current, metadata.latest);
    const isStartable = scope.canUpdate(pk) && !NOT_STARTABLE.includes(update.status);
    if (!served || !isStartable || !(required || isOutdated)) return CANCELLED;

    const owner = scope.capture();
    const operation = (lastOperation += 1);
    snapshots.changeUpdate(pk, {
      status: 'waiting',
      report: null,
      operation,
      invalidated: false,
      requiredAtStart: required,
      target: metadata?.latest ?? null,
    });
    arm(pk, INITIAL_UPDATE_TIMEOUT);
    note(pk);
    const result = await served
      .send({ command: 'firmware_update', pk })
      .catch(
        () => ({ type: 'Unavailable', ok: false, reason: 'send-failed', uncertain: true }) as const,
      );
    const now = snapshots.get(pk).update;
    if (!scope.owns(owner) || now.operation !== operation) return CANCELLED;
    if (!result.ok && now.status === 'waiting') {
      settle(pk, 'uncertain' in result ? 'uncertain' : 'failed');
    }
    return result;
  }

  /** Takes a report, also of an update that another member started, or this app before it was closed. */
  function progress({
    pk,
    state,
  }: Pick<IncomingPayloads['firmware_update'], 'pk' | 'state'>): void {
    const { update, required } = snapshots.get(pk);
    if (!scope.served()?.active || !scope.mayUse(pk) || update.invalidated) return;
    if (typeof state !== 'string' || state.trim() === '') return;
    const report = state.slice(0, LONGEST_REPORT);
    if (report === FINISHED) {
      finish(pk);
      return;
    }
    const isOver =
      update.report === FINISHED || update.status === 'cleared' || update.status === 'confirmed';
    const isRepeated = update.status === 'uncertain' && update.report === report;
    if (isOver || isRepeated) return;
    const isNew = update.status === 'idle';
    snapshots.changeUpdate(pk, {
      status: 'progress',
      report,
      ...(isNew && { requiredAtStart: required }),
    });
    if (update.status === 'progress') return;
    arm(pk, UPDATE_PROGRESS_TIMEOUT);
    note(pk);
  }

  /** Takes up the updates that were started before the app was closed. */
  async function recall(): Promise<void> {
    const owner = scope.capture();
    const updates = await started.read();
    if (!scope.owns(owner)) return;
    for (const [pk, { began, target, wasRequired }] of updates) {
      // Of the end of other updates only administrators are told, who are shown the releases.
      const willEnd = wasRequired || scope.isAdmin();
      const isIdle = snapshots.get(pk).update.status === 'idle';
      if (!scope.mayUse(pk) || !willEnd || !isIdle) continue;
      snapshots.changeUpdate(pk, { status: 'progress', target, requiredAtStart: wasRequired });
      arm(pk, UPDATE_PROGRESS_TIMEOUT - (Date.now() - began));
      // It may have ended while the app was closed.
      if (snapshots.get(pk).known === false) onRequirement(pk, false);
      checkStatus(pk);
    }
  }

  /** The service said whether the device needs an update. */
  function onRequirement(pk: unknown, isNeeded: boolean): void {
    const { status, requiredAtStart, report } = snapshots.get(pk).update;
    if (isNeeded && (status === 'cleared' || status === 'confirmed')) {
      snapshots.changeUpdate(pk, { status: 'idle', report: null, target: null });
    }
    const isEvidence = requiredAtStart === true || report === FINISHED;
    if (!isNeeded && isEvidence && isUnsettled(status)) {
      settle(pk, isInstalled(pk) ? 'confirmed' : 'cleared');
    }
  }

  /** The service said what is installed. */
  function onMetadata(pk: unknown): void {
    const { known, required } = snapshots.get(pk);
    if (known === false && !required && isInstalled(pk)) settle(pk, 'confirmed');
  }

  return {
    startUpdate,
    recall,
    progress,
    onRequirement,
    onMetadata,

    /** The user may no longer use the device. */
    invalidate(pk: unknown): void {
      if (!RUNNING.includes(snapshots.get(pk).update.status)) return;
      disarm(pk);
      snapshots.changeUpdate(pk, { status: 'uncertain', operation: null, invalidated: true });
    },

    /** Nothing can be heard of the devices for a while. */
    interrupt(): void {
      snapshots
        .keys()
        .filter((pk) => RUNNING.includes(snapshots.get(pk).update.status))
        .forEach((pk) => settle(pk, 'uncertain'));
    },

    clear(): void {
      timers.forEach(clearTimeout);
      timers.clear();
    },
  };
}
