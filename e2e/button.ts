import type { Locator, Page } from '@playwright/test';

export const button = (on: Page | Locator, name: string | RegExp): Locator =>
  on.getByRole('button', { name, exact: true });
