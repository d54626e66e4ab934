import type { Page } from '@playwright/test';

/**
 * Lets seconds pass in a page whose clock was installed, in steps of 3: a leap of more than 5 is a sleep,
 * which the app does not take for silence, and the cloud needs a moment to answer what is asked meanwhile.
 */
export async function pass(page: Page, seconds: number): Promise<void> {
  for (let passed = 0; passed < seconds; passed += 3) await page.clock.fastForward(3000);
}
