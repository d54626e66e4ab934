import { useEffect } from 'react';
import { useFamilyOperations } from '../../../../core/family/SelectedFamilyProvider';
import { liveHome } from '../../../../core/family/liveHome';
import { useDeviceAccess } from '../../../../core/family/useLiveHome';
import type { Registration } from '../../../../core/model/types';
import { panelRuntime } from '../../../../core/panel/panelRuntime';
import { useStore } from '../../../../core/shapes/useStore';
import { useUserWebSocketState } from '../../../../core/socket/useUserWebSocketState';
import { UserWebsocket } from '../../../../core/socket/userWebsocket';
import { randomUUID } from '../../../../platform/randomId';
import { firmwarePolicy } from '../../../firmware/firmwarePolicy';
import { useFirmware } from '../../../firmware/useFirmware';
import { createKeeper } from '../../../host/keptControllers';
import { useKeptController } from '../../../host/useKeptController';
import { createGatewayController, type GatewayController } from './createGatewayController';
import { type GatewayState, gatewayStateOf } from './gatewayState';
import { readGateway } from './readGateway';

const keepController = createKeeper((registration, owner) =>
  createGatewayController(registration, {
    home: liveHome,
    requestDetail: readGateway,
    send: (message, options) => UserWebsocket.getInstance().send(message, options),
    firmware: firmwarePolicy,
    connection: {
      isOpen: () => UserWebsocket.getInstance().getConnectionSnapshot().connected,
      subscribe: (listener) => UserWebsocket.getInstance().subscribeConnection(listener),
    },
    owner,
    capturePanelOwner: panelRuntime.capture,
    drawId: randomUUID,
  }),
);

export interface ModbusGatewayController {
  controller: GatewayController;
  state: GatewayState;
  isConnected: boolean;
  /** The person may use the gateway, and no update stands in the way. */
  canControl: boolean;
}

/** What the widget of a gateway reads and how it commands. `isOpen` tells whether its dialog is. */
export function useModbusGatewayController(
  reg: Registration,
  isOpen: boolean,
): ModbusGatewayController {
  const controller = useKeptController(keepController, reg);
  const check = useStore(controller.check);
  const { connected: isConnected } = useUserWebSocketState();
  const isBlocked = useFirmware(reg.pk, ({ required }) => required);
  const { canUse } = useDeviceAccess(reg.pk);
  useEffect(() => controller.setOpen(isOpen), [controller, isOpen]);
  useLostAccess(check === 'permission');
  return {
    controller,
    state: gatewayStateOf(reg, check),
    isConnected,
    canControl: canUse && !isBlocked,
  };
}

/** Whether the home is lost with the gateway is for the home to find out. */
function useLostAccess(isRefused: boolean): void {
  const { refreshSelectedFamily } = useFamilyOperations();
  useEffect(() => {
    if (isRefused) void refreshSelectedFamily();
  }, [isRefused, refreshSelectedFamily]);
}
