import { deviceKindOf } from '../../core/model/deviceKinds';
import type { Registration } from '../../core/model/types';
import { coolerSceneDesiredState } from '../../devices/types/cooler/coolerState';
import type { DeviceTrigger, SceneAction } from './sceneDraft';

/*
 * Older scenes knew a cooler by one power switch. Pump and fan have replaced it, and only "off" can be
 * told in them.
 */

const isCooler = (registration: Registration) => deviceKindOf(registration).name === 'cooler';

/** Whether a condition is of that time. It still works, and is shown in words of its own. */
export const isOldCoolerCondition = (
  { condition }: Pick<DeviceTrigger, 'condition'>,
  registration: Registration,
): boolean => isCooler(registration) && condition.key === 'value';

/** Whether an action is of that time. Its scene cannot be saved before someone has chosen pump and fan. */
export const isOldCoolerAction = (
  action: Pick<SceneAction, 'value' | 'data'>,
  registration: Registration,
): boolean => isCooler(registration) && !coolerSceneDesiredState(action);
