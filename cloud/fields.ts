import { invalid } from './replies.ts';

export type Fields = Readonly<Record<string, unknown>>;

export interface SentFile {
  name: string;
  type: string;
  bytes: Buffer;
}

export function text(fields: Fields, key: string, least = 0, most = 500): string {
  const value = fields[key];
  if (typeof value !== 'string') throw invalid(`${key} must be text.`);
  if (value.trim().length < least) throw invalid(`${key} is too short.`);
  if (value.length > most) throw invalid(`${key} is too long.`);
  return value;
}

/** Whole numbers arrive as numbers; only those beyond 2^53 may come as digits. */
export function whole(fields: Fields, key: string, least: number, most: number): number {
  const value = fields[key];
  if (typeof value !== 'number' || !Number.isInteger(value) || value < least || value > most) {
    throw invalid(`${key} must be a whole number from ${least} to ${most}.`);
  }
  return value;
}

export function pkOf(fields: Fields, key: string): number {
  return whole(fields, key, 1, Number.MAX_SAFE_INTEGER);
}

export function flag(fields: Fields, key: string): boolean {
  const value = fields[key];
  if (typeof value !== 'boolean') throw invalid(`${key} must be true or false.`);
  return value;
}

export function oneOf<T>(allowed: readonly T[], fields: Fields, key: string): T {
  const found = allowed.find((value) => value === fields[key]);
  if (found === undefined) throw invalid(`${key} must be one of ${allowed.join(', ')}.`);
  return found;
}

export function list(fields: Fields, key: string): readonly unknown[] {
  const value = fields[key];
  if (!Array.isArray(value)) throw invalid(`${key} must be a list.`);
  return value;
}

export function record(value: unknown, what: string): Fields {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) {
    throw invalid(`${what} must be a record.`);
  }
  return value as Fields;
}

export function isFile(value: unknown): value is SentFile {
  return typeof value === 'object' && value !== null && 'bytes' in value;
}
