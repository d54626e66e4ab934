import { allCommandFields, deviceKindOf, isManaged } from '../../core/model/deviceKinds';
import type { PlainRecord, Registration } from '../../core/model/types';

/** Commands that change how a device works from now on. They need the right to edit. */
export const isManagementCommand = (registration: Registration, patch: PlainRecord): boolean =>
  allCommandFields(deviceKindOf(registration)).some(
    ([key, field]) => key in patch && isManaged(field, patch[key]),
  );
