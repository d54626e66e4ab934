import type { Locator, Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { signIn } from '../../e2e/session.ts';
import { furnish, onFreshPage, type Bench, type Figure } from './page.ts';
import { press } from './presses.ts';

const DEVICES = 500;
/** The first switches that are added to the home stand in its first room, one in three. */
const FIRST_SWITCH = 1000;
const SAMPLES = 10;
const REPORTS_PER_SECOND = 20;
const SECONDS = 5;

declare global {
  interface Window {
    /** When the last report came in and the last tap ended, by the page's own clock. */
    began: { report: number; tap: number };
    drawn: Promise<number>;
    lost: number;
  }
}

type Control = Pick<ReturnType<typeof createCloudControls>, 'device'>;

/** The devices view of a large home, with the lamps on the screen. */
async function openLamps(bench: Bench, page: Page, slowdown: number): Promise<Control> {
  await page.addInitScript(watchPage);
  await furnish(bench, page, DEVICES);
  await page.evaluate(() => localStorage.setItem('home_view_2', JSON.stringify('devices')));
  await page.goto(bench.service.url);
  await page.getByRole('button', { name: 'روشنایی' }).click();
  await page.getByRole('switch').first().waitFor();
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return createCloudControls(bench.service.control ?? '');
}

/** Runs in the page, before the app. */
function watchPage(): void {
  window.began = { report: 0, tap: 0 };
  window.lost = 0;
  const Plain = window.WebSocket;
  window.WebSocket = class extends Plain {
    constructor(address: string | URL) {
      super(address);
      this.addEventListener('message', () => (window.began.report = performance.now()));
    }
  };
  window.addEventListener('click', (tap) => (window.began.tap = tap.timeStamp), true);
  new PerformanceObserver((list) => {
    for (const task of list.getEntries()) window.lost += task.duration - 50;
  }).observe({ type: 'longtask' });
}

/** Milliseconds until the frame that shows the change is on the screen. */
async function untilDrawn(
  lamp: Locator,
  attribute: 'aria-busy' | 'aria-checked',
  since: 'report' | 'tap',
  act: () => Promise<unknown>,
): Promise<number> {
  await lamp.evaluate((element, name) => {
    window.drawn = new Promise((resolve) => {
      const observer = new MutationObserver(() => {
        observer.disconnect();
        void window.frameShown().then(resolve);
      });
      observer.observe(element, { attributeFilter: [name] });
    });
  }, attribute);
  await act();
  return lamp.evaluate(async (_, clock) => (await window.drawn) - window.began[clock], since);
}

async function median(sample: (turn: number) => Promise<number>): Promise<number> {
  const values: number[] = [];
  for (let turn = 0; turn < SAMPLES; turn += 1) values.push(await sample(turn));
  return values.sort((a, b) => a - b)[SAMPLES / 2] ?? 0;
}

type Measure = (page: Page, cloud: Control) => Promise<number>;

const MEASURES: Record<string, Measure> = {
  'Report until drawn': (page, cloud) =>
    median((turn) =>
      untilDrawn(page.getByRole('switch').first(), 'aria-checked', 'report', () =>
        cloud.device(FIRST_SWITCH, { data: { 0: { value: (turn + 1) % 2 } } }),
      ),
    ),
  'Tap until the first change': async (page, cloud) => {
    // A reply at once would be handled before the clock is read.
    await cloud.device(FIRST_SWITCH, { replyMs: 200 });
    return median(async () => {
      const lamp = page.getByRole('switch').first();
      const time = await untilDrawn(lamp, 'aria-busy', 'tap', () => press(page, lamp));
      await page.getByRole('switch', { disabled: false }).first().waitFor();
      await page.waitForTimeout(300);
      return time;
    });
  },
  'Tap until confirmed': (page) =>
    median(() => {
      const lamp = page.getByRole('switch').first();
      return untilDrawn(lamp, 'aria-checked', 'tap', () => press(page, lamp));
    }),
  [`Time lost in long tasks, ${SECONDS} s of ${REPORTS_PER_SECOND} reports each`]: async (
    page,
    cloud,
  ) => {
    await page.evaluate(() => (window.lost = 0));
    const reports: Promise<unknown>[] = [];
    for (let sent = 0; sent < SECONDS * REPORTS_PER_SECOND; sent += 1) {
      const value = Math.floor(sent / 10) % 2 ? 0 : 1;
      reports.push(cloud.device(FIRST_SWITCH + 3 * (sent % 10), { data: { 0: { value } } }));
      await page.waitForTimeout(1000 / REPORTS_PER_SECOND);
    }
    await Promise.all(reports);
    return page.evaluate(() => window.lost);
  },
};

/** What someone needs who comes home to a dark kitchen, without the time for finding and reaching. */
const kitchenLight: Figure = {
  name: 'Cold start until the kitchen light is on',
  unit: 'ms',
  runs: 5,
  measure: (bench) =>
    onFreshPage(bench, async (page) => {
      const cloud = createCloudControls(bench.service.control ?? '');
      await cloud.reset();
      await cloud.firmware(13, { required: false });
      await signIn(page, bench.service.url, 'owner');
      const began = performance.now();
      await page.goto(bench.service.url);
      await page
        .getByRole('listitem', { name: /Kitchen/ })
        .getByRole('button')
        .first()
        .click();
      const light = page.getByRole('group', { name: 'Kitchen light' }).getByRole('switch');
      await light.click();
      await light.and(page.getByRole('switch', { checked: true })).waitFor();
      return performance.now() - began;
    }),
};

/** What someone sees and feels who stands before a lamp, also with a slow phone. */
const figures = Object.entries(MEASURES).flatMap(([name, measure]) =>
  [1, 4].map((slowdown) => ({
    name: `${name}, ${slowdown === 1 ? `${DEVICES} devices` : `processor slowed ${slowdown} times`}`,
    unit: 'ms' as const,
    runs: 3,
    measure: (bench: Bench) =>
      onFreshPage(bench, async (page) => measure(page, await openLamps(bench, page, slowdown))),
  })),
);

export const deviceFigures: Figure[] = [kitchenLight, ...figures];
