import type { ResourceId } from '../../core/model/types';

export interface Country {
  pk: ResourceId;
  name: string;
  /** Dial code, as text: "+98". */
  code: string;
  country_pic?: string | null;
}

/** Form values come without a type. */
export function isCountry(value: unknown): value is Country {
  return typeof value === 'object' && value !== null && 'pk' in value && 'code' in value;
}
