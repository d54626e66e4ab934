import type { PlainRecord, Registration } from '../../core/model/types';
import { deviceType, isRemote } from './deviceCommandBuilder';

const CURTAINS = new Set([7, 16, 17, 18, 20, 21, 24]);

/** Commands that change how a device works from now on. They need the right to edit. */
export function isManagementCommand(registration: Registration, patch: PlainRecord): boolean {
  if ('sensitivity' in patch) return true;
  if ('duration' in patch && CURTAINS.has(deviceType(registration))) return true;
  return isRemote(registration) && (patch['pairing'] === 1 || patch['pairing'] === true);
}
