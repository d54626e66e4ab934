import { vi } from 'vitest';

export const reloadApp = vi.fn(async (_reason: string) => undefined);
