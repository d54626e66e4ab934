import { globSync, statSync } from 'node:fs';
import type { Browser, Page } from '@playwright/test';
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
  {
    name: 'Cold start to the home',
    unit: 'ms',
    runs: 9,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await signIn(page, bench.service.url, 'owner');
        const began = performance.now();
        await page.goto(bench.service.url);
        await page.getByText('Lake House').first().waitFor();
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
