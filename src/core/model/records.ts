import type { Family, PlainRecord, Registration, ResourceId } from './types';

export function isPlainRecord(value: unknown): value is PlainRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export const isList = (value: unknown): value is readonly unknown[] => Array.isArray(value);

export function isResourceID(value: unknown): value is ResourceId {
  return typeof value === 'string' ? value.trim() !== '' : Number.isFinite(value);
}

/** Ids compare as texts: 7 and "7" name the same thing. What cannot be an id has no text. */
export function idText(id: unknown): string | null {
  return typeof id === 'string' || typeof id === 'number' ? String(id) : null;
}

/** An absent id equals nothing. */
export function sameID(a: unknown, b: unknown): boolean {
  const text = idText(a);
  return text !== null && text === idText(b);
}

/** The devices of all rooms. */
export const registrations = (family: Family | null | undefined): Registration[] =>
  family?.zones.flatMap((zone) => zone.registrations) ?? [];
