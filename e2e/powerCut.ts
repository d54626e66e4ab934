import type { Page } from '@playwright/test';

const isService = ({ pathname }: URL) => /^\/(backend|media|health)(\/|$)/.test(pathname);

/** The network is gone for a moment. A wall panel has begun to read its home again since. */
export async function loseNetwork(page: Page): Promise<void> {
  const reading = page.waitForResponse(/family\/list/);
  await page.context().setOffline(true);
  await page.waitForFunction(() => !navigator.onLine);
  await page.context().setOffline(false);
  await reading;
}

/**
 * From now on nothing of the service answers; the app itself still loads, as it does where it is
 * installed. Answers the function that ends the cut.
 */
export async function cutPower(page: Page): Promise<() => Promise<void>> {
  await page.route(isService, (route) => route.abort('connectionrefused'));
  return () => page.unroute(isService);
}
