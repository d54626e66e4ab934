/** The service numbers versions as decimals: 5.7.6 is 5.76 to it, and after 5.7.9 comes 5.8.0. */
function asDecimal(version: string): string {
  // The one that was counted otherwise.
  if (version === '5.6.10') return '5.7';
  return version.replace(/^(\d+\.\d)\.(\d)$/, '$1$2');
}

const DECIMAL = /^\d+(\.\d+)?$/;

export function isValidBackendVersion(value: unknown): value is number | string {
  if (typeof value === 'string' && !DECIMAL.test(value.trim())) return false;
  if (typeof value !== 'string' && typeof value !== 'number') return false;
  const number = Number(value);
  return Number.isFinite(number) && number > 0;
}

/** Throws for a version that the service would not understand. */
export function toBackendAppVersion(value: unknown): number {
  const number = typeof value === 'string' ? asDecimal(value.trim()) : value;
  if (isValidBackendVersion(number)) return Number(number);
  throw new Error('UNSUPPORTED_BACKEND_APP_VERSION');
}

export function isBackendVersionNewer(version: unknown, than: unknown): boolean {
  return toBackendAppVersion(version) > toBackendAppVersion(than);
}
