import type { Browser, Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { signIn } from '../../e2e/session.ts';
import type { LocalCloud } from '../localCloud.ts';
import { watchFrames } from './presses.ts';

export interface Bench {
  browser: Browser;
  service: LocalCloud;
}

export interface Figure {
  name: string;
  unit: 'ms' | 'µs' | 'KB' | 'components';
  runs: number;
  measure: (bench: Bench) => Promise<number>;
  /** What the figure was made from, for the lists below the table. */
  parts?: () => readonly (readonly [name: string, value: number])[];
}

/** The second home has them from the start. */
export const SEEDED_DEVICES = 17;

/** Signs the owner in, whose second home has that many devices and was on the screen last. */
export async function furnish({ service }: Bench, page: Page, devices: number): Promise<void> {
  await createCloudControls(service.control ?? '').reset({
    devices: devices - SEEDED_DEVICES,
  });
  await signIn(page, service.url, 'owner');
  await page.evaluate(() => {
    const choice = { value: { pk: 2, name: 'Workshop' }, timestamp: Date.now() };
    localStorage.setItem('selected_family', JSON.stringify(choice));
  });
}

export async function onFreshPage<T>(
  { browser }: Bench,
  measure: (page: Page) => Promise<T>,
): Promise<T> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  context.setDefaultTimeout(10_000);
  try {
    await context.addInitScript(watchFrames);
    return await measure(await context.newPage());
  } finally {
    await context.close();
  }
}
