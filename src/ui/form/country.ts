import { isPlainRecord, isResourceID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';

export interface Country {
  pk: ResourceId;
  name: string;
  /** Dial code, as text: "+98". */
  code: string;
  country_pic?: string | null;
}

/** For what the service lists, and for form values, which come without a type. */
export function isCountry(value: unknown): value is Country {
  return (
    isPlainRecord(value) &&
    isResourceID(value.pk) &&
    typeof value.name === 'string' &&
    typeof value.code === 'string' &&
    (value.country_pic == null || typeof value.country_pic === 'string')
  );
}
