import type { Registration } from '../../../core/model/types';
import { useStore } from '../../../core/shapes/useStore';
import { keepCommander } from '../../commands/deviceLine';
import type { DeviceControlAccess } from '../../deviceAccess';
import { useKeptController } from '../../host/useKeptController';
import { channelZero } from '../channelZero';
import { useControlAccess } from '../../host/useControlAccess';
import { createSoravelController, type SoravelActivity } from './createSoravelController';
import { hasValidPaired, type PairedMasks } from './soravelModel';

type Operations = Omit<
  ReturnType<typeof createSoravelController>,
  'getSnapshot' | 'subscribe' | 'start' | 'isBusy'
>;

export interface SoravelController extends SoravelActivity, Operations {
  access: DeviceControlAccess;
  /** Null while the device has not said what it has learned. */
  paired: PairedMasks | null;
  canControl: boolean;
  /** Holds also while the device needs an update. */
  canCancel: boolean;
  isOnline: boolean;
}

const keepController = keepCommander(createSoravelController);

export function useSoravelController({ reg }: { reg: Registration }): SoravelController {
  const controller = useKeptController(keepController, reg);
  const activity = useStore(controller);
  const access = useControlAccess(reg.pk);
  const paired = channelZero(reg)?.data['paired'];
  return {
    ...controller,
    ...activity,
    access,
    paired: hasValidPaired(paired) ? paired : null,
    canControl: access.canUse && !access.firmwareBlocked,
    canCancel: access.canUse,
    isOnline: Boolean(reg.device.is_online),
  };
}
