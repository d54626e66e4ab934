import type { Page } from '@playwright/test';

/**
 * Lets seconds pass in a page whose clock was installed, in steps of 3: a leap of more than 5 is a sleep,
 * which the app does not take for silence. What it asks meanwhile is answered before the next step.
 */
export async function pass(page: Page, seconds: number): Promise<void> {
  for (let passed = 0; passed < seconds; passed += 3) {
    await page.clock.fastForward(3000);
    await page.evaluate(hearOfService);
  }
}

/** Runs in the page. Without a network nothing comes. */
const hearOfService = () =>
  fetch('/health').then(
    () => {},
    () => {},
  );
