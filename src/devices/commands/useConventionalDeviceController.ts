import { useLayoutEffect, useState } from 'react';
import type { Channel, Registration } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { i18n } from '../../i18n/i18n';
import { showAppMessage } from '../../ui/dialogs/flash';
import { type DeviceControlAccess, levelAccess } from '../deviceAccess';
import { firmwarePolicy } from '../firmware/firmwarePolicy';
import { useFirmware } from '../firmware/useFirmware';
import { useKeptDevice } from '../host/KeptDeviceContext';
import { useInteractionOwner } from '../interaction/useInteractionOwner';
import type { ChannelCommands } from './channelCommand';
import { channelsInOrder } from './channels';
import { createDeviceController, type DeviceController } from './createDeviceController';

export interface ConventionalDeviceController
  extends ChannelCommands, Pick<DeviceController, 'sendChannelData' | 'retryChannelData'> {
  /** Those with an index, the first one first. */
  channels: readonly Channel[];
  /** False also while the device needs an update. */
  canControl: boolean;
  /** Holds while the home loads anew: a press then gets an answer in place of a faded control. */
  access: DeviceControlAccess;
  online: boolean;
  /** Reached through a bridge. */
  bridged: boolean;
}

/** What the widget of a device reads and how it commands. `reg` is the live copy that it is handed. */
export function useConventionalDeviceController({
  reg,
}: {
  reg: Registration;
}): ConventionalDeviceController {
  const owner = useInteractionOwner();
  const device = useKeptDevice();
  const [controller] = useState(() =>
    device.controllerOf(() =>
      createDeviceController(reg, {
        send: (message, options) => UserWebsocket.getInstance().send(message, options),
        firmware: firmwarePolicy,
        connection: {
          isOpen: () => UserWebsocket.getInstance().getConnectionSnapshot().connected,
          subscribe: (listener) => UserWebsocket.getInstance().subscribeConnection(listener),
          isAnswering: (pk, since) => UserWebsocket.getInstance().isAnswering(pk, since),
        },
        owner,
        panelOwner: panelRuntime.capture(),
        onTooEarly: () =>
          showAppMessage({ message: i18n.t('requestState.loadingMessage'), type: 'info' }),
      }),
    ),
  );
  // Before anything is painted, so that a report and the end of its command show together.
  useLayoutEffect(() => controller.follow(reg), [controller, reg]);
  useLayoutEffect(() => device.show(), [device]);

  const { demoChannels, ...commands } = useStore(controller);
  const firmwareBlocked = useFirmware(reg.pk, ({ required }) => required);
  const access = { ...levelAccess(reg), firmwareBlocked };
  return {
    ...commands,
    channels: demoChannels ?? channelsInOrder(reg),
    canControl: access.canUse && !firmwareBlocked,
    access,
    online: !!reg.device.is_online,
    bridged: reg.device.bridged_by != null,
    sendChannelData: controller.sendChannelData,
    retryChannelData: controller.retryChannelData,
  };
}
