import type { Page } from '@playwright/test';

/** The browser's tab goes out of sight, or comes back. */
export const showTab = (page: Page, state: 'visible' | 'hidden') =>
  page.evaluate((shown) => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, value: shown });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);
