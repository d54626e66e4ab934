export const ROW_HEIGHT = 50;

/** Follows member names joined by dots; a missing step leads to nothing. */
export function resolvePath(record: unknown, path: string): unknown {
  return path.split('.').reduce(valueAt, record);
}

export function valueAt(record: unknown, name: string): unknown {
  if (typeof record !== 'object' || record === null) return undefined;
  const value: unknown = Reflect.get(record, name);
  return value;
}

export function textAt(record: unknown, path: string): string {
  const value = resolvePath(record, path);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
