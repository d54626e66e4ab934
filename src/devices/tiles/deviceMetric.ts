import { localizeNumber } from '../../i18n/digits';

/** Stands where a device has not reported a reading. */
const MISSING = '—';

/** A reported number, also one written as text. Null when it is missing or broken. */
export function readNumber(value: unknown): number | null {
  const isMissing =
    typeof value === 'string' ? value.trim() === '' : value == null || typeof value === 'object';
  const number = isMissing ? NaN : Number(value);
  return Number.isFinite(number) ? number : null;
}

/** Devices report a flag as a number, a boolean or a text; any number but 0 sets it. */
export const readFlag = (value: unknown): boolean => (readNumber(value) ?? 0) !== 0;

/** A reading in the digits of the language. A missing one is a dash, never 0. */
export function formatDeviceMetric(value: unknown, maximumFractionDigits = 1): string {
  const number = readNumber(value);
  return number === null ? MISSING : localizeNumber(number, maximumFractionDigits);
}

export const degrees = (value: unknown, maximumFractionDigits?: number) =>
  `${formatDeviceMetric(value, maximumFractionDigits)} °C`;
