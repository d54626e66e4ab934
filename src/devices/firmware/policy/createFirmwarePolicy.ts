import type {
  FirmwareRefusal,
  FirmwareWriteAttempt,
  OutgoingDeviceMessage,
} from '../../../core/firmwareGate';
import { isAnotherDevice } from '../../../core/model/merge';
import { idText, isPlainRecord } from '../../../core/model/records';
import type { PlainRecord, Registration, ResourceId } from '../../../core/model/types';
import { createFirmwareReads } from './firmwareReads';
import { createFirmwareScope, type FirmwarePolicyConfig } from './firmwareScope';
import { createFirmwareSnapshots, INITIAL_FIRMWARE_SNAPSHOT } from './firmwareSnapshots';
import { createFirmwareUpdates } from './firmwareUpdates';
import { createWriteAttempts, isDeviceWrite } from './writeAttempts';

/** The service's word for a command that it refuses until the device is updated. */
export const FIRMWARE_REQUIRED = 'FIRMWARE_UPDATE_REQUIRED';

interface AcceptOptions {
  /** Refuses the record when news came since this revision. */
  revision?: number;
  /** A record that does not tell whether an update is needed makes the policy ask. */
  refreshInvalid?: boolean;
}

/**
 * Knows which devices of the selected home must be updated before they may be controlled, and runs
 * their updates.
 */
export function createFirmwarePolicy() {
  const snapshots = createFirmwareSnapshots();
  const scope = createFirmwareScope(snapshots);
  const attempts = createWriteAttempts();
  /** Devices that were already asked because a record did not tell. */
  const asked = new Set<string | null>();
  const updates = createFirmwareUpdates(
    scope,
    snapshots,
    (pk, force) => void reads.checkStatus(pk, force),
  );
  const reads = createFirmwareReads(scope, snapshots, { accept, onMetadata: updates.onMetadata });

  function reset(): void {
    scope.nextEpoch();
    reads.stop();
    updates.clear();
    attempts.clear();
    asked.clear();
    snapshots.clear();
  }

  function configure(config: FirmwarePolicyConfig): void {
    if (scope.configure(config)) reset();
    if (config.enabled) snapshots.keys().forEach(dropWithoutRights);
  }

  function dropWithoutRights(pk: string | null): void {
    const { metadata, metadataStatus } = snapshots.get(pk).update;
    if (!scope.home()?.admin) {
      reads.abortMetadata(pk);
      if (metadata || metadataStatus === 'loading') {
        snapshots.changeUpdate(pk, { metadata: null, metadataStatus: 'permission' });
      }
    }
    if (!scope.device(pk)?.canView) reads.abortDetail(pk);
    if (!scope.mayUse(pk)) {
      reads.abortMetadata(pk);
      updates.invalidate(pk);
    }
  }

  /** Takes what a registration record says of its device. False when it says nothing usable. */
  function accept(
    record: unknown,
    { revision, refreshInvalid = true }: AcceptOptions = {},
  ): boolean {
    const { pk, device }: PlainRecord = isPlainRecord(record) ? record : {};
    const listed = scope.device(pk);
    const reported: PlainRecord = isPlainRecord(device) ? device : {};
    if (!listed?.canView) return false;
    if (isAnotherDevice(listed.registration, { device: reported })) return false;
    const held = snapshots.get(pk);
    if (revision !== undefined && revision !== held.revision) return false;
    const { is_online: online, needs_firmware_update: isNeeded } = reported;
    if (typeof online === 'boolean' && online !== held.online) snapshots.change(pk, { online });
    if (typeof isNeeded !== 'boolean') {
      if (refreshInvalid) askOnce(listed.registration.pk);
      return false;
    }
    asked.delete(idText(pk));
    snapshots.change(pk, {
      known: isNeeded,
      denied: false,
      error: null,
      revision: held.revision + 1,
    });
    updates.onRequirement(pk, isNeeded);
    return true;
  }

  /** A list that was asked for now is older than what the devices report until it comes. */
  function beginListing() {
    const revisions = new Map(snapshots.keys().map((pk) => [pk, snapshots.get(pk).revision]));
    return (registrations: readonly unknown[]): void => {
      for (const record of registrations) {
        const key = isPlainRecord(record) ? idText(record['pk']) : null;
        const revision = revisions.get(key) ?? INITIAL_FIRMWARE_SNAPSHOT.revision;
        // What the list leaves out is asked for once the home is ready.
        accept(record, { revision, refreshInvalid: false });
      }
    };
  }

  function askOnce(pk: ResourceId): void {
    if (asked.has(idText(pk))) return;
    asked.add(idText(pk));
    void reads.refresh(pk);
  }

  function isBlocked(device: Pick<Registration, 'pk'> | ResourceId): boolean {
    return snapshots.get(typeof device === 'object' ? device.pk : device).required;
  }

  function check(message: OutgoingDeviceMessage): FirmwareRefusal | null {
    const { command, pk = '' } = message;
    if (scope.home() && command === 'firmware_update' && !scope.canUpdate(pk)) {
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
    const isWatched = pk !== undefined && isDeviceWrite(message) && scope.device(pk)?.canView;
    return isWatched ? attempts.track(pk, signal) : null;
  }

  /** Finds out which device a refused command was for. False for errors of another kind. */
  function handleError({ code }: { code?: unknown }): boolean {
    const home = scope.home();
    if (!home || code !== FIRMWARE_REQUIRED) return false;
    const suspects = attempts.devices().filter((pk) => scope.device(pk)?.canView);
    const [suspect] = suspects;
    if (suspect !== undefined && suspects.length === 1) {
      const { revision } = snapshots.get(suspect);
      snapshots.change(suspect, { denied: true, revision: revision + 1 });
    } else {
      home.onAmbiguous();
      if (suspect === undefined) home.refreshHome();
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
    accept,
    beginListing,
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
      const home = scope.home();
      if (home) scope.configure({ ...home, active });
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
