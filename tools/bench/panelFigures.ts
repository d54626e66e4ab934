import type { CDPSession, Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { signIn } from '../../e2e/session.ts';
import { panelTexts } from '../../src/i18n/texts/panel.ts';
import { bundleForBrowser } from '../bundle/bundle.ts';
import { startLocalCloud } from '../localCloud.ts';
import type { Bench, Figure } from './page.ts';

const LAMP = 1;
/** What a day brings to a busy wall panel. */
const DAY = { sleeps: 60, checks: 60, reports: 6000 };
const FIVE_MINUTES = 300_000;

interface Memory {
  before: number;
  after: number;
}

let measured: Promise<Memory> | null = null;

/** One day gives both figures. */
const memoryOfDay = (bench: Bench) => (measured ??= liveThroughDay(bench));

async function liveThroughDay({ browser }: Bench): Promise<Memory> {
  const app = await bundleForBrowser('panel');
  if (!app.ok) throw new Error(app.output);
  const service = await startLocalCloud({ app: app.folder, port: 0, controls: true });
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } });
  try {
    const page = await context.newPage();
    const cdp = await context.newCDPSession(page);
    await page.clock.install();
    await signIn(page, service.url, 'owner');
    await page.goto(service.url);
    await page.getByRole('listitem').first().waitFor();
    // The first round loads what later ones find.
    await liveThrough(page, service.control ?? '', { sleeps: 3, checks: 3, reports: 300 });
    const before = await usedMemory(cdp);
    await liveThrough(page, service.control ?? '', DAY);
    return { before, after: await usedMemory(cdp) };
  } finally {
    await context.close();
    await service.stop();
  }
}

async function liveThrough(page: Page, control: string, day: typeof DAY): Promise<void> {
  const cloud = createCloudControls(control);
  const clock = page.getByRole('button', { name: panelTexts.screenSaverWake[1] });
  for (let report = 0; report < day.reports; report += 1) {
    await cloud.device(LAMP, { data: { 0: { value: report % 2 } } });
  }
  for (let sleep = 0; sleep < day.sleeps; sleep += 1) {
    await page.clock.fastForward(FIVE_MINUTES);
    await clock.click();
    await clock.waitFor({ state: 'detached' });
  }
  for (let check = 0; check < day.checks; check += 1) {
    await show(page, 'hidden');
    await show(page, 'visible');
    await page.getByRole('listitem').first().waitFor();
  }
}

/** A browser's tab is never hidden by itself here. */
const show = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((visibility) => {
    Object.defineProperty(document, 'visibilityState', { value: visibility, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

/** The memory in use in KB, without what only waits to be thrown away. */
async function usedMemory(cdp: CDPSession): Promise<number> {
  for (let round = 0; round < 2; round += 1) await cdp.send('HeapProfiler.collectGarbage');
  const { usedSize } = await cdp.send('Runtime.getHeapUsage');
  return usedSize / 1024;
}

export const panelFigures: Figure[] = [
  {
    name: 'Memory of a wall panel',
    unit: 'KB',
    runs: 1,
    measure: async (bench) => (await memoryOfDay(bench)).before,
  },
  {
    name: 'Memory of a wall panel after a day of reports, sleeps and checks',
    unit: 'KB',
    runs: 1,
    measure: async (bench) => (await memoryOfDay(bench)).after,
  },
];
