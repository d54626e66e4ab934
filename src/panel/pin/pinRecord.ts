import { isPlainRecord } from '../../core/model/records';
import { buildSettings } from '../../platform/buildSettings';

/** The PIN with which the first administrator unlocks a new panel. Each build is given its own. */
export const DEFAULT_PANEL_PIN = buildSettings.panelPIN ?? '';

/** A wrong PIN too many brings a waiting time. */
export const MOST_FAILURES = 5;

/** What the secure store holds of the administrator's PIN. */
export interface PanelPinRecord {
  version: 1;
  salt: string;
  /** SHA-256 of the salt, ":" and the PIN. */
  digest: string;
  /** Wrong ones since the last right one, waiting time or change. */
  failures: number;
  /** Epoch milliseconds; 0 without a waiting time. */
  cooldownUntil: number;
  /** The PIN is still the one that the build came with. */
  preset?: boolean;
}

const isHash = (value: unknown) => typeof value === 'string' && /^[\da-f]{64}$/i.test(value);
const isNumber = (value: unknown): value is number => Number.isFinite(value);

export function validPINRecord(record: unknown): record is PanelPinRecord {
  if (!isPlainRecord(record)) return false;
  const { version, salt, digest, failures, cooldownUntil } = record;
  return (
    version === 1 &&
    isHash(salt) &&
    isHash(digest) &&
    isNumber(failures) &&
    Number.isInteger(failures) &&
    failures >= 0 &&
    failures < MOST_FAILURES &&
    isNumber(cooldownUntil) &&
    cooldownUntil >= 0
  );
}

/** Persian and Arabic digits count like the others. */
export const normalizePIN = (pin: string): string =>
  pin
    .replace(/[۰-۹]/g, (digit) => String(digit.charCodeAt(0) - 0x6f0))
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x660));

export const validPIN = (pin: string): boolean => /^\d{6}$/.test(normalizePIN(pin));
