import { liveHome } from '../../core/family/liveHome';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { afterFrame } from '../../platform/idle';
import { firmwarePolicy } from '../firmware/firmwarePolicy';
import { createKeeper, keepDetails, type KeptController } from '../host/keptControllers';
import type { ScreenInFront } from '../interaction/screenInFront';
import { createDeviceLine, type DeviceLine } from './createDeviceLine';

/** Every kind of device is followed and commanded over such a line. */
export function openDeviceLine(pk: ResourceId, screen: ScreenInFront): DeviceLine {
  const socket = UserWebsocket.getInstance();
  return createDeviceLine(pk, screen, {
    home: liveHome,
    socket: {
      send: (message, options) => socket.send(message, options),
      isOpen: () => socket.getConnectionSnapshot().connected,
      subscribe: socket.subscribeConnection,
      isAnswering: (device, since) => socket.isAnswering(device, since),
    },
    firmware: firmwarePolicy,
    dialog: keepDetails({ pk }, screen).controller,
    whenShown: afterFrame,
    panelOwner: panelRuntime.capture(),
  });
}

/** Gives each device the controller that commands it over a line. */
export const keepCommander = <Controller extends KeptController>(
  create: (line: DeviceLine) => Controller,
) => createKeeper(({ pk }, screen) => create(openDeviceLine(pk, screen)));
