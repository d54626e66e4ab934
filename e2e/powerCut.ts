import type { Page } from '@playwright/test';

const isService = ({ pathname }: URL) => /^\/(backend|media|health)(\/|$)/.test(pathname);

/**
 * From now on nothing of the service answers; the app itself still loads, as it does where it is
 * installed. Answers the function that ends the cut.
 */
export async function cutPower(page: Page): Promise<() => Promise<void>> {
  await page.route(isService, (route) => route.abort('connectionrefused'));
  return () => page.unroute(isService);
}
