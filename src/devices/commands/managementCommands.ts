import { deviceKindOf } from '../../core/model/deviceKinds';
import type { PlainRecord, Registration } from '../../core/model/types';

/** Commands that change how a device works from now on. They need the right to edit. */
export function isManagementCommand(registration: Registration, patch: PlainRecord): boolean {
  const { category, keys } = deviceKindOf(registration);
  if ('sensitivity' in patch) return true;
  if ('duration' in patch && category === 'curtains') return true;
  return keys !== undefined && (patch['pairing'] === 1 || patch['pairing'] === true);
}
