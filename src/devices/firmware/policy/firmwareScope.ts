import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import type { LiveHome } from '../../../core/family/liveHome';
import type { OutgoingMessage, ResourceId } from '../../../core/model/types';
import type { UserWebSocketSendResult } from '../../../core/socket/sending';

/** The home that the policy watches over, and the ways to ask about it. */
export interface FirmwareHome {
  enabled: true;
  /** Names the session and the home. Another owner starts with nothing known. */
  owner: string;
  /** The app is in the foreground. */
  active: boolean;
  home: Pick<LiveHome, 'getSnapshot' | 'pks' | 'device' | 'access' | 'takeReport'>;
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

/** Names the selection of the firmware policy at the moment of asking. */
export interface FirmwareOwnerToken {
  readonly epoch: number;
  readonly owner: string | null;
}

/** Whom the policy serves at present, and what that person may do. */
export function createFirmwareScope() {
  let config: FirmwarePolicyConfig = FIRMWARE_POLICY_OFF;
  let epoch = 0;

  const served = () => (config.enabled ? config : null);
  const device = (pk: unknown) => served()?.home.device(pk) ?? null;
  const mayView = (pk: unknown) => !!served()?.home.access(pk).canView;
  /** Rests on the room's access level alone, so it also holds while the home is read again. */
  const mayUse = (pk: unknown) => !!served()?.home.access(pk).canUse;
  const isReady = () => !!served()?.active && !!served()?.home.getSnapshot().isConfirmed;
  const canRequestUpdate = (pk: unknown) => isReady() && mayUse(pk);

  return {
    served,
    device,
    mayView,
    mayUse,
    /** The user may edit the home. Only then the service tells of releases. */
    isAdmin: () => served()?.home.getSnapshot().family?.permission?.edit === true,
    isReadable: (pk: unknown) => isReady() && mayView(pk),
    canRequestUpdate,
    canUpdate: (pk: unknown) => canRequestUpdate(pk) && !!device(pk)?.device.is_online,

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
