import { useEffect } from 'react';
import { liveHome } from '../../../../core/family/liveHome';
import type { Registration } from '../../../../core/model/types';
import { useFamilyOperations } from '../../../../core/selection/SelectedFamilyProvider';
import { useStore } from '../../../../core/shapes/useStore';
import { useUserWebSocketState } from '../../../../core/socket/useUserWebSocketState';
import type { PlainTextKey } from '../../../../i18n/i18n';
import { randomUUID } from '../../../../platform/randomId';
import { keepCommander } from '../../../commands/deviceLine';
import { useControlAccess } from '../../../host/useControlAccess';
import { useKeptController } from '../../../host/useKeptController';
import { createGatewayController, type GatewayController } from './createGatewayController';
import { type GatewayState, gatewayStateOf } from './gatewayState';
import { readGateway } from './readGateway';

const keepController = keepCommander((line) =>
  createGatewayController(line, {
    change: (pk, make) => liveHome.change(pk, make),
    requestDetail: readGateway,
    drawId: randomUUID,
  }),
);

export interface ModbusGatewayController {
  controller: GatewayController;
  state: GatewayState;
  isConnected: boolean;
  /** Why the person cannot command the gateway at all: the right is missing, or an update. */
  barrier: PlainTextKey | null;
}

/** What the widget of a gateway reads and how it commands. */
export function useModbusGatewayController(reg: Registration): ModbusGatewayController {
  const controller = useKeptController(keepController, reg);
  const check = useStore(controller.check);
  const { connected: isConnected } = useUserWebSocketState();
  const { canUse, firmwareBlocked } = useControlAccess(reg.pk);
  useLostAccess(check === 'permission');
  return {
    controller,
    state: gatewayStateOf(reg, check),
    isConnected,
    barrier: canUse ? (firmwareBlocked ? 'firmwarePolicy.required' : null) : 'access.view',
  };
}

/** After the gateway was refused the home is read again: the person may have lost that as well. */
function useLostAccess(isRefused: boolean): void {
  const { refreshSelectedFamily } = useFamilyOperations();
  useEffect(() => {
    if (isRefused) void refreshSelectedFamily();
  }, [isRefused, refreshSelectedFamily]);
}
