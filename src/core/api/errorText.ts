import { isPlainRecord } from '../model/records';
import type { ApiResponse } from './response';

/** What the service itself says of a failure. Anything but a text could not be drawn. */
export function errorText({ data }: Pick<ApiResponse, 'data'>): string | null {
  const error = isPlainRecord(data) ? data['error'] : null;
  return typeof error === 'string' && error.trim() ? error : null;
}
