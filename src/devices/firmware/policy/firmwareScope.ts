import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import type { FirmwareOwnerToken } from '../../../core/firmwareGate';
import { accessForLevel, type DeviceAccess } from '../../../core/model/access';
import type { Registration, ResourceId } from '../../../core/model/types';
import type { OutgoingMessage } from '../../../core/socket/protocol';
import type { UserWebSocketSendResult } from '../../../core/socket/sending';
import type { FirmwareSnapshots } from './firmwareSnapshots';

/** A device as the selected home lists it, with what the user may do with it. */
export interface ListedDevice extends DeviceAccess {
  registration: Registration;
  online: boolean;
}

/** The home that the policy watches over, and the ways to ask about it. */
export interface FirmwareHome {
  enabled: true;
  /** Names the session and the home. Another owner starts with nothing known. */
  owner: string;
  /** False while the home loads: nothing is read or started then. */
  ready: boolean;
  /** The app is in the foreground. */
  active: boolean;
  registrations: readonly Registration[];
  lookup: (pk: unknown) => ListedDevice | null;
  /** The user may edit the home. Only then the service tells of releases. */
  admin: boolean;
  requestDetail: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;
  requestMetadata: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;
  send: (message: OutgoingMessage) => Promise<UserWebSocketSendResult>;
  refreshHome: () => void;
  /** A command was refused, and it is not clear for which device. */
  onAmbiguous: () => void;
}

/** Without a home, and on a wall panel, nothing is known and nothing blocked. */
export type FirmwarePolicyConfig = FirmwareHome | { enabled: false; owner: null };

export const FIRMWARE_POLICY_OFF: FirmwarePolicyConfig = { enabled: false, owner: null };

/** Whom the policy serves at present, and what that person may do. */
export function createFirmwareScope(snapshots: FirmwareSnapshots) {
  let config: FirmwarePolicyConfig = FIRMWARE_POLICY_OFF;
  let epoch = 0;

  const home = () => (config.enabled ? config : null);
  const device = (pk: unknown) => home()?.lookup(pk) ?? null;
  const isReadable = (pk: unknown) => !!home()?.ready && !!home()?.active && !!device(pk)?.canView;
  const canRequestUpdate = (pk: unknown) => isReadable(pk) && !!device(pk)?.canUse;

  /** Whether the room's level grants use: unlike the others it holds while the home loads anew. */
  function mayUse(pk: unknown): boolean {
    const listed = device(pk);
    return !!listed?.known && accessForLevel(listed.level).canUse;
  }

  return {
    home,
    device,
    isReadable,
    canRequestUpdate,
    canUpdate: (pk: unknown) =>
      canRequestUpdate(pk) && !!(snapshots.get(pk).online ?? device(pk)?.online),

    mayUse,

    /** Tells whether the state that is held belongs to somebody else. */
    configure(next: FirmwarePolicyConfig): boolean {
      const isStale = next.owner !== config.owner || next.enabled !== config.enabled;
      config = next;
      return isStale;
    },
    nextEpoch: () => void (epoch += 1),
    capture: (): FirmwareOwnerToken => ({ epoch, owner: config.owner }),
    owns: (token: FirmwareOwnerToken) =>
      config.enabled && token.epoch === epoch && token.owner === config.owner,
  };
}

export type FirmwareScope = ReturnType<typeof createFirmwareScope>;
