/** The service numbers versions as decimals; 5.6.10 and 5.7.0 are one and the same to it. */
const SERVER_NUMBERS: ReadonlyMap<string, number> = new Map([
  ['5.6.0', 5.6],
  ['5.6.1', 5.61],
  ['5.6.2', 5.62],
  ['5.6.3', 5.63],
  ['5.6.4', 5.64],
  ['5.6.5', 5.65],
  ['5.6.6', 5.66],
  ['5.6.7', 5.67],
  ['5.6.8', 5.68],
  ['5.6.9', 5.69],
  ['5.6.10', 5.7],
  ['5.7.0', 5.7],
  ['5.7.1', 5.71],
  ['5.7.2', 5.72],
  ['5.7.3', 5.73],
  ['5.7.4', 5.74],
  ['5.7.5', 5.75],
  ['5.7.6', 5.76],
]);

const DECIMAL = /^\d+(\.\d+)?$/;

export function isValidBackendVersion(value: unknown): value is number | string {
  if (typeof value === 'string' && !DECIMAL.test(value.trim())) return false;
  if (typeof value !== 'string' && typeof value !== 'number') return false;
  const number = Number(value);
  return Number.isFinite(number) && number > 0;
}

/** Throws for a version that the service would not understand. */
export function toBackendAppVersion(value: unknown): number {
  const listed = typeof value === 'string' ? SERVER_NUMBERS.get(value.trim()) : undefined;
  if (listed !== undefined) return listed;
  if (isValidBackendVersion(value)) return Number(value);
  throw new Error('UNSUPPORTED_BACKEND_APP_VERSION');
}

export function isBackendVersionNewer(version: unknown, than: unknown): boolean {
  return toBackendAppVersion(version) > toBackendAppVersion(than);
}
