import { useEffect } from 'react';
import type { Registration } from '../../core/model/types';
import { canManageDeviceMechanisms, type DeviceControlAccess } from '../deviceAccess';
import type { DialogStore, Keeper } from './keptControllers';
import { useKeptController } from './useKeptController';

/** For a dialog that shows more to those who manage the device: losing that right closes it at once. */
export function useManagerDialog<State>(
  keeper: Keeper<DialogStore<State>>,
  reg: Registration,
  access: DeviceControlAccess,
) {
  const dialog = useKeptController(keeper, reg);
  const canManage = canManageDeviceMechanisms(access);
  useEffect(() => {
    if (!canManage) dialog.startAnew();
  }, [canManage, dialog]);
  return { dialog, canManage };
}
