import { liveHome } from '../../core/family/liveHome';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { firmwarePolicy } from '../firmware/firmwarePolicy';
import { createKeeper, keepDetails, type KeptController } from '../host/keptControllers';
import type { SpecialDevicePorts } from './watchDevice';

/** Gives a special device its controller, with all that it works with. */
export const keepSpecial = <Controller extends KeptController>(
  create: (ports: SpecialDevicePorts) => Controller,
) =>
  createKeeper((registration, owner) =>
    create({
      pk: registration.pk,
      home: liveHome,
      send: (message, options) => UserWebsocket.getInstance().send(message, options),
      firmware: firmwarePolicy,
      connection: {
        isOpen: () => UserWebsocket.getInstance().getConnectionSnapshot().connected,
        subscribe: (listener) => UserWebsocket.getInstance().subscribeConnection(listener),
        isAnswering: (device, since) => UserWebsocket.getInstance().isAnswering(device, since),
      },
      owner,
      panelOwner: panelRuntime.capture(),
      dialog: keepDetails(registration, owner).controller,
    }),
  );
