import { localizeNumber } from '../../i18n/digits';

/** Stands where a device has not reported a reading. */
const MISSING = '—';

/** A reading in the digits of the language. A missing one is a dash, never 0. */
export function formatDeviceMetric(value: unknown, maximumFractionDigits = 1): string {
  const number = isMissing(value) ? NaN : Number(value);
  return Number.isFinite(number) ? localizeNumber(number, maximumFractionDigits) : MISSING;
}

function isMissing(value: unknown): boolean {
  return typeof value === 'string'
    ? value.trim() === ''
    : value == null || typeof value === 'object';
}
