import { globSync, statSync } from 'node:fs';
import type { Browser, Page } from '@playwright/test';
import { createCloudControls } from '../e2e/cloudControls.ts';
import { signIn } from '../e2e/session.ts';
import { bundleForBrowser, environmentOf, exportBundle } from './bundle.ts';
import { coreFigures } from './coreFigures.ts';
import type { LocalCloud } from './localCloud.ts';

export interface Bench {
  browser: Browser;
  service: LocalCloud;
}

interface Figure {
  name: string;
  unit: 'ms' | 'µs' | 'KB';
  runs: number;
  measure: (bench: Bench) => Promise<number>;
}

/** The second home has them from the start. */
const SEEDED_DEVICES = 9;

/** One entry, one row of the table. */
export const figures: Figure[] = [
  {
    name: 'Cold start to the welcome screen',
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        const began = performance.now();
        await page.goto(bench.service.url);
        await page.getByRole('button', { name: 'ورود' }).waitFor();
        return performance.now() - began;
      }),
  },
  ...[30, 500].map((devices): Figure => ({
    name: `Cold start to the first room, ${devices} devices`,
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await furnish(bench, page, devices);
        const began = performance.now();
        await page.goto(bench.service.url);
        await page.getByRole('listitem').first().waitFor();
        return performance.now() - began;
      }),
  })),
  {
    name: 'Change of tab',
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await furnish(bench, page, 30);
        await page.goto(bench.service.url);
        await page.getByRole('listitem').first().waitFor();
        const other = page.getByRole('tab', { selected: false }).first();
        if ((await other.count()) === 0) throw new Error('There is only one tab.');
        const name = await other.innerText();
        const began = performance.now();
        await other.click();
        await page.getByRole('tab', { name, selected: true }).waitFor();
        await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(drawn)));
        return performance.now() - began;
      }),
  },
  {
    name: 'Phone edition for the browser',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForBrowser('phone');
      return sizeOf('dist/phone/_expo/**/*.js');
    },
  },
  {
    name: 'Panel edition for the browser',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      await bundleForBrowser('panel');
      return sizeOf('dist/panel/_expo/**/*.js');
    },
  },
  {
    name: 'Phone edition for Android',
    unit: 'KB',
    runs: 1,
    measure: async () => {
      const env = { ...environmentOf('phone'), SERVER_URL: 'https://cloud.example' };
      await exportBundle('android', '.cache/android-bundle', env);
      return sizeOf('.cache/android-bundle/_expo/**/*.hbc');
    },
  },
  ...coreFigures,
];

/** Signs the owner in, whose second home has that many devices and was on the screen last. */
async function furnish({ service }: Bench, page: Page, devices: number): Promise<void> {
  await createCloudControls(service.control ?? '').reset(devices - SEEDED_DEVICES);
  await signIn(page, service.url, 'owner');
  await page.evaluate(() => {
    const choice = { value: { pk: 2, name: 'Workshop' }, timestamp: Date.now() };
    localStorage.setItem('selected_family', JSON.stringify(choice));
  });
}

async function onFreshPage(
  { browser }: Bench,
  measure: (page: Page) => Promise<number>,
): Promise<number> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  context.setDefaultTimeout(10_000);
  try {
    return await measure(await context.newPage());
  } finally {
    await context.close();
  }
}

function sizeOf(pattern: string): number {
  return globSync(pattern).reduce((total, file) => total + statSync(file).size, 0) / 1024;
}
