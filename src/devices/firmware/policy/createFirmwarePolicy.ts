/*
 * Brings together the scope, the snapshots, the reads, the updates and the open write attempts.
 * News of a device arrives through `follow`, which records it in the snapshots and passes it to
 * the updates; `check` consults the same snapshots to refuse writes. `configure` has to come
 * first: it sets the home being served, and a change that the scope reports as new drops all that
 * was gathered for the former one.
 */
import type {
  FirmwareRefusal,
  FirmwareWriteAttempt,
  OutgoingDeviceMessage,
} from '../../../core/firmwareGate';
import type { Registration, ResourceId } from '../../../core/model/types';
import { createFirmwareReads } from './firmwareReads';
import { createFirmwareScope, type FirmwarePolicyConfig } from './firmwareScope';
import { createFirmwareSnapshots } from './firmwareSnapshots';
import { createFirmwareUpdates } from './firmwareUpdates';
import { createStartedUpdates, type StartedUpdates } from './startedUpdates';
import { createWriteAttempts, isDeviceWrite } from './writeAttempts';

/** The service's word for a command that it refuses until the device is updated. */
export const FIRMWARE_REQUIRED = 'FIRMWARE_UPDATE_REQUIRED';

/**
 * Knows which devices of the selected home must be updated before they may be controlled, and runs
 * their updates.
 */
export function createFirmwarePolicy(started: StartedUpdates = createStartedUpdates()) {
  const snapshots = createFirmwareSnapshots();
  const scope = createFirmwareScope();
  const attempts = createWriteAttempts();
  // Updates and reads need each other. The arrow function looks `reads` up only when called, so it
  // must not be called before the next statement has run.
  const updates = createFirmwareUpdates(
    scope,
    snapshots,
    started,
    (pk, force) => void reads.checkStatus(pk, force),
  );
  const reads = createFirmwareReads(scope, snapshots, updates.onMetadata);

  function reset(): void {
    // The epoch moves on first, so what is still under way already belongs to the past. The
    // snapshots go last, which also wipes whatever the steps before them wrote.
    scope.nextEpoch();
    reads.stop();
    updates.clear();
    attempts.clear();
    snapshots.clear();
  }

  function configure(config: FirmwarePolicyConfig): void {
    if (scope.configure(config)) {
      reset();
      if (config.enabled) void updates.recall();
    }
    // Rights can change while the owner stays the same, so they are checked at each configuration
    // and not only after a reset.
    if (config.enabled) snapshots.keys().forEach(dropWithoutRights);
  }

  function dropWithoutRights(pk: string | null): void {
    const { metadata, metadataStatus } = snapshots.get(pk).update;
    if (!scope.isAdmin()) {
      reads.abortMetadata(pk);
      if (metadata || metadataStatus === 'loading') {
        snapshots.changeUpdate(pk, { metadata: null, metadataStatus: 'permission' });
      }
    }
    if (!scope.mayView(pk)) reads.abortDetail(pk);
    if (!scope.mayUse(pk)) {
      reads.abortMetadata(pk);
      updates.invalidate(pk);
    }
  }

  /** Called after all news of a device. */
  function follow(pk: ResourceId): void {
    const isNeeded = scope.device(pk)?.device.needs_firmware_update;
    // A record without the field says nothing about the firmware, so the earlier knowledge stays.
    if (typeof isNeeded !== 'boolean') return;
    const { known, error } = snapshots.get(pk);
    // Listeners hear only of a real change. The updates are told in any case, even when the need
    // is the same as before.
    if (known !== isNeeded || error) snapshots.change(pk, { known: isNeeded, error: null });
    updates.onRequirement(pk, isNeeded);
  }

  function isBlocked(device: Pick<Registration, 'pk'> | ResourceId): boolean {
    return snapshots.get(typeof device === 'object' ? device.pk : device).required;
  }

  function check(message: OutgoingDeviceMessage): FirmwareRefusal | null {
    const { command, pk = '' } = message;
    // Applies only while a home is served; otherwise the command passes this check.
    if (scope.served() && command === 'firmware_update' && !scope.canUpdate(pk)) {
      return { ok: false, type: 'PolicyDenied', reason: 'firmware-update-access-or-offline' };
    }
    return isBlocked(pk) && isDeviceWrite(message)
      ? {
          ok: false,
          type: 'FirmwareUpdateRequired',
          code: FIRMWARE_REQUIRED,
          reason: 'firmware-required',
        }
      : null;
  }

  function track(
    message: OutgoingDeviceMessage,
    signal?: AbortSignal,
  ): FirmwareWriteAttempt | null {
    const { pk } = message;
    const isWatched = pk !== undefined && isDeviceWrite(message) && scope.mayView(pk);
    return isWatched ? attempts.track(pk, signal) : null;
  }

  /** Finds out which device a refused command was for. False for errors of another kind. */
  function handleError({ code }: { code?: unknown }): boolean {
    const served = scope.served();
    if (!served || code !== FIRMWARE_REQUIRED) return false;
    const suspects = attempts.devices().filter(scope.mayView);
    const [suspect] = suspects;
    if (suspect !== undefined && suspects.length === 1) {
      // The report goes to the live home rather than straight into the snapshot, so it returns
      // through `follow` and later news of the device can replace it.
      served.home.takeReport({ pk: suspect, device: { needs_firmware_update: true } });
    } else {
      served.onAmbiguous();
      // Without a suspect there is no single device to ask, so the home as a whole is read again.
      if (suspect === undefined) served.refreshHome();
    }
    suspects.forEach((pk) => void reads.refresh(pk));
    return true;
  }

  /** Gives up what cannot be followed: the connection is lost or the app left. */
  function interrupt(): void {
    reads.stop();
    attempts.clear();
    updates.interrupt();
  }

  return {
    configure,
    capture: scope.capture,
    owns: scope.owns,
    follow,
    refresh: reads.refresh,
    refreshAll: reads.refreshAll,
    metadata: reads.metadata,
    checkStatus: reads.checkStatus,
    check,
    track,
    forgetAttempt: attempts.forget,
    handleError,
    startUpdate: updates.startUpdate,
    progress: updates.progress,
    interrupt,
    setActive(active: boolean): void {
      const served = scope.served();
      // Goes to the scope directly, past the reset in `configure`, since nothing but `active`
      // differs.
      if (served) scope.configure({ ...served, active });
      if (!active) interrupt();
    },
    canUpdate: scope.canUpdate,
    canRequestUpdate: scope.canRequestUpdate,
    mayUse: scope.mayUse,
    isBlocked,
    getSnapshot: snapshots.get,
    subscribe: snapshots.subscribe,
  };
}

export type FirmwarePolicy = ReturnType<typeof createFirmwarePolicy>;
