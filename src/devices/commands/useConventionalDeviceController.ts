import type { Channel, Registration } from '../../core/model/types';
import { useStore } from '../../core/shapes/useStore';
import type { DeviceControlAccess } from '../deviceAccess';
import { useControlAccess } from '../host/useControlAccess';
import { useKeptController } from '../host/useKeptController';
import type { ChannelCommands } from './channelCommand';
import { channelsInOrder } from './channels';
import { createDeviceController, type DeviceController } from './createDeviceController';
import { keepCommander } from './deviceLine';

export interface ConventionalDeviceController
  extends ChannelCommands, Pick<DeviceController, 'sendChannelData' | 'retryChannelData'> {
  /** The channels that have an index, in its order. */
  channels: readonly Channel[];
  /** False also while the device needs an update. */
  canControl: boolean;
  /** What the room's level grants: it holds while the home is read again. */
  access: DeviceControlAccess;
  online: boolean;
  /** Reached through a bridge. */
  bridged: boolean;
}

const keepController = keepCommander(createDeviceController);

/** What the widget of a device reads and how it commands. */
export function useConventionalDeviceController({
  reg,
}: {
  reg: Registration;
}): ConventionalDeviceController {
  const controller = useKeptController(keepController, reg);
  const commands = useStore(controller);
  const access = useControlAccess(reg.pk);
  return {
    ...commands,
    channels: channelsInOrder(reg),
    canControl: access.canUse && !access.firmwareBlocked,
    access,
    online: !!reg.device.is_online,
    bridged: reg.device.bridged_by != null,
    sendChannelData: controller.sendChannelData,
    retryChannelData: controller.retryChannelData,
  };
}
