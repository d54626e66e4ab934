import type { Page } from '@playwright/test';

/** An entry of a settings page. It is named by all that stands in it, its label first. */
export const settingsRow = (page: Page, label: string) =>
  page.getByRole('button', { name: new RegExp(`^${label}`) });
