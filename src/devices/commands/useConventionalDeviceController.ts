import { liveHome } from '../../core/family/liveHome';
import { useDeviceAccess } from '../../core/family/useLiveHome';
import type { Channel, Registration } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { afterFrame } from '../../platform/idle';
import type { DeviceControlAccess } from '../deviceAccess';
import { firmwarePolicy } from '../firmware/firmwarePolicy';
import { useFirmware } from '../firmware/useFirmware';
import { createKeeper } from '../host/keptControllers';
import { useKeptController } from '../host/useKeptController';
import type { ChannelCommands } from './channelCommand';
import { channelsInOrder } from './channels';
import { createDeviceController, type DeviceController } from './createDeviceController';

export interface ConventionalDeviceController
  extends ChannelCommands, Pick<DeviceController, 'sendChannelData' | 'retryChannelData'> {
  /** Those with an index, the first one first. */
  channels: readonly Channel[];
  /** False also while the device needs an update. */
  canControl: boolean;
  /** What the room's level grants: it holds while the home is read again. */
  access: DeviceControlAccess;
  online: boolean;
  /** Reached through a bridge. */
  bridged: boolean;
}

const keepController = createKeeper((registration, owner) =>
  createDeviceController(registration, {
    home: liveHome,
    send: (message, options) => UserWebsocket.getInstance().send(message, options),
    firmware: firmwarePolicy,
    connection: {
      isOpen: () => UserWebsocket.getInstance().getConnectionSnapshot().connected,
      subscribe: (listener) => UserWebsocket.getInstance().subscribeConnection(listener),
      isAnswering: (asked, since) => UserWebsocket.getInstance().isAnswering(asked, since),
    },
    owner,
    whenShown: afterFrame,
    panelOwner: panelRuntime.capture(),
  }),
);

/** What the widget of a device reads and how it commands. */
export function useConventionalDeviceController({
  reg,
}: {
  reg: Registration;
}): ConventionalDeviceController {
  const controller = useKeptController(keepController, reg);
  const commands = useStore(controller);
  const firmwareBlocked = useFirmware(reg.pk, ({ required }) => required);
  const access = { ...useDeviceAccess(reg.pk), firmwareBlocked };
  return {
    ...commands,
    channels: channelsInOrder(reg),
    canControl: access.canUse && !firmwareBlocked,
    access,
    online: !!reg.device.is_online,
    bridged: reg.device.bridged_by != null,
    sendChannelData: controller.sendChannelData,
    retryChannelData: controller.retryChannelData,
  };
}
