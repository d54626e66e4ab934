import { vi } from 'vitest';

/** Tests that call `vi.mock` on the data store get this one, in memory. */
export const entries = new Map<string, string>();

export const readEntry = vi.fn(async (key: string) => entries.get(key) ?? null);

export const writeEntry = vi.fn(async (key: string, value: string) => {
  entries.set(key, value);
});

export const removeEntry = vi.fn(async (key: string) => {
  entries.delete(key);
});

export const removeEntries = vi.fn(async (keys: readonly string[]) => {
  keys.forEach((key) => entries.delete(key));
});

export const listKeys = vi.fn(async () => [...entries.keys()]);
