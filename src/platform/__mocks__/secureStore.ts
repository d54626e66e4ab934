import { vi } from 'vitest';

/** Tests that call `vi.mock` on the secure store get this one, in memory. */
export const secrets = new Map<string, string>();

export const readSecret = vi.fn(async (name: string) => secrets.get(name) ?? null);

export const writeSecret = vi.fn(async (name: string, value: string) => {
  secrets.set(name, value);
});

export const removeSecret = vi.fn(async (name: string) => {
  secrets.delete(name);
});
