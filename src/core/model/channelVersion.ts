/** 2^64 − 1. */
const LARGEST = 18446744073709551615n;

/** Versions are unsigned 64-bit counters. Anything else, an unsafe number included, is none. */
export function channelVersion(value: unknown): bigint | null {
  const exact = readInteger(value);
  return exact !== null && exact >= 0n && exact <= LARGEST ? exact : null;
}

/** False when either version is missing or invalid: such a report never counts as late. */
export function olderChannelVersion(a: unknown, b: unknown): boolean {
  const first = channelVersion(a);
  const second = channelVersion(b);
  return first !== null && second !== null && first < second;
}

function readInteger(value: unknown): bigint | null {
  if (typeof value === 'bigint') return value;
  if (typeof value === 'number') return Number.isSafeInteger(value) ? BigInt(value) : null;
  return typeof value === 'string' && /^\d+$/.test(value) ? BigInt(value) : null;
}
