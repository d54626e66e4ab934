import type { Page } from '@playwright/test';
import { furnish, onFreshPage, type Bench, type Figure } from './page.ts';

const RUNS = 5;
const SLOWDOWN = 4;

/** What a start waited for, one after the other, in milliseconds. */
interface Waits {
  total: number;
  script: number;
  requests: number;
  /** Reading what the device stores, and what the app does between two requests. */
  steps: number;
  drawing: number;
}

const PARTS: Record<Exclude<keyof Waits, 'total'>, string> = {
  script: 'loading and running the script',
  requests: 'requests',
  steps: 'storage, and steps between requests',
  drawing: 'drawing the first room',
};

/** Measures by the page's own clock: the test's would count its own delays. */
async function measureStart({ service }: Bench, page: Page): Promise<Waits> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  await page.addInitScript(() => {
    window.firstRoom = new Promise((resolve) => {
      const look = () => {
        if (document.querySelector('[role=listitem]')) {
          void window.frameShown().then(resolve);
        } else requestAnimationFrame(look);
      };
      look();
    });
  });
  await page.goto(service.url);
  return page.evaluate(async () => {
    const total = await window.firstRoom;
    const entries = performance.getEntries();
    const page = entries.find((entry) => entry instanceof PerformanceNavigationTiming);
    const script = page?.domContentLoadedEventEnd ?? 0;
    const asked = entries
      .filter((entry) => entry instanceof PerformanceResourceTiming)
      .filter(({ name }) => name.includes('/main_app/api/'))
      .map(({ startTime, responseEnd, name }) => ({ startTime, responseEnd, name }))
      .sort((a, b) => a.startTime - b.startTime);
    const home = asked.find(({ name }) => name.includes('/family/deep/'))?.responseEnd ?? total;
    // Requests side by side are waited for once.
    let requests = 0;
    let until = script;
    for (const { startTime, responseEnd } of asked) {
      const end = Math.min(responseEnd, home);
      requests += Math.max(0, end - Math.max(startTime, until));
      until = Math.max(until, end);
    }
    return { total, script, requests, steps: home - script - requests, drawing: total - home };
  });
}

declare global {
  interface Window {
    firstRoom: Promise<number>;
  }
}

/** A cold start on a slow device, and behind it what it waited for. */
function startFigures(devices: number): Figure[] {
  const name = `Cold start to the first room, ${devices} devices, processor slowed ${SLOWDOWN} times`;
  const starts: Waits[] = [];
  const total: Figure = {
    name,
    unit: 'ms',
    runs: RUNS,
    measure: (bench) =>
      onFreshPage(bench, async (page) => {
        await furnish(bench, page, devices);
        const waits = await measureStart(bench, page);
        starts.push(waits);
        return waits.total;
      }),
  };
  const parts = Object.entries(PARTS).map(([part, words]): Figure => {
    let run = 0;
    return {
      name: `  ${name}: ${words}`,
      unit: 'ms',
      runs: RUNS,
      measure: async () => {
        const waits: Record<string, number> = { ...starts[run] };
        run += 1;
        return waits[part] ?? 0;
      },
    };
  });
  return [total, ...parts];
}

export const slowStartFigures = [30, 500].flatMap(startFigures);
