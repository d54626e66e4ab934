import type { Page } from '@playwright/test';
import { furnish, onFreshPage, type Bench, type Figure } from './page.ts';

const SLOWDOWN = 4;
const RUNS = 7;

declare global {
  interface Window {
    /** Milliseconds since the page was asked for, until the tabs were there and a device was drawn. */
    started: Promise<{ tabs: number; drawn: number }>;
  }
}

/** What one start waited for, one after the other (ms). */
interface Start {
  whole: number;
  script: number;
  storage: number;
  requests: number;
  drawing: number;
}

/** Runs in the page, before the app. */
function watchStart(): void {
  window.started = new Promise((resolve) => {
    let tabs = 0;
    const observer = new MutationObserver(() => {
      if (!tabs && document.querySelector('[role=tab]')) tabs = performance.now();
      if (!document.querySelector('[role=switch]')) return;
      observer.disconnect();
      void window.frameShown().then((drawn) => resolve({ tabs, drawn }));
    });
    observer.observe(document, { childList: true, subtree: true });
  });
}

/** The page's own clock: the browser's driver is slowed by what else the machine does. */
async function readStart(page: Page): Promise<Start> {
  return page.evaluate(async () => {
    const { tabs, drawn } = await window.started;
    const { domContentLoadedEventStart, navigationStart } = performance.timing;
    const script = domContentLoadedEventStart - navigationStart;
    // The session is checked as soon as the storage has given out its token.
    const check = performance
      .getEntriesByType('resource')
      .find(({ name }) => name.endsWith('status'));
    const asked = Math.min(Math.max(check?.startTime ?? tabs, script), tabs);
    return {
      whole: drawn,
      script,
      storage: asked - script,
      requests: tabs - asked,
      drawing: drawn - tabs,
    };
  });
}

/** A start of someone who used the app before, and left it with the devices on the screen. */
const measureStart = (bench: Bench, devices: number): Promise<Start> =>
  onFreshPage(bench, async (page) => {
    const { url } = bench.service;
    await furnish(bench, page, devices);
    await page.evaluate(() => localStorage.setItem('home_view_2', JSON.stringify('devices')));
    await page.goto(url);
    await page.getByRole('switch').first().waitFor();
    // What the app keeps for the next start it writes once the home was read, and when it is left.
    await page.waitForTimeout(1500);
    await page.goto(`${url}/health`);
    await page.addInitScript(watchStart);
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    await page.goto(url);
    return readStart(page);
  });

const PARTS: Record<keyof Start, string> = {
  whole: 'Cold start to the first device of a home known from before',
  script: '  of it, until the script has run',
  storage: '  then until the storage has answered',
  requests: '  then until the home is known',
  drawing: '  then until a device is drawn',
};

/** The rows of one home tell of the same starts. */
function figuresFor(devices: number): Figure[] {
  const starts: Promise<Start>[] = [];
  return (['whole', 'script', 'storage', 'requests', 'drawing'] as const).map((part) => {
    let run = 0;
    return {
      name: `${PARTS[part]}, ${devices} devices, processor slowed ${SLOWDOWN} times`,
      unit: 'ms',
      runs: RUNS,
      async measure(bench) {
        const start = await (starts[run] ??= measureStart(bench, devices));
        run += 1;
        return start[part];
      },
    };
  });
}

export const knownHomeFigures: Figure[] = [30, 500].flatMap(figuresFor);
