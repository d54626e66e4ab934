import { isPlainRecord } from '../model/records';

/**
 * The new value, with every part of it that equals the old one replaced by the old part itself:
 * readers who compare by identity then see only what changed.
 */
export function keepSame<T>(held: unknown, next: T): T;
export function keepSame(held: unknown, next: unknown): unknown {
  if (Object.is(held, next)) return held;
  if (Array.isArray(held) && Array.isArray(next)) {
    const kept = next.map((entry: unknown, at) => keepSame(held[at], entry));
    return kept.length === held.length && kept.every((entry, at) => entry === held[at])
      ? held
      : kept;
  }
  if (!isPlainRecord(held) || !isPlainRecord(next)) return next;
  const keys = Object.keys(next);
  const kept = Object.fromEntries(keys.map((key) => [key, keepSame(held[key], next[key])]));
  const isSame =
    keys.length === Object.keys(held).length &&
    keys.every((key) => Object.hasOwn(held, key) && Object.is(kept[key], held[key]));
  return isSame ? held : kept;
}
