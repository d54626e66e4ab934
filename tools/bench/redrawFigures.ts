import type { Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { furnish, onFreshPage, type Bench, type Figure } from './page.ts';

const DEVICES = 500;
/** The first switch that is added to the home. */
const FIRST_SWITCH = 1000;
/** Milliseconds after which nothing moves any more. */
const REST = 1200;

declare global {
  interface Window {
    redrawn: Record<string, number>;
  }
}

/** What React tells of a component, as far as it is read here. */
interface Fiber {
  tag: number;
  flags: number;
  type: { name?: string } | null;
  child: Fiber | null;
  sibling: Fiber | null;
  alternate: Fiber | null;
}

/** Runs in the page, before the app: counts the components that React draws again, by name. */
export function countRedraws(): void {
  window.redrawn = {};
  const PERFORMED_WORK = 1;
  const FUNCTIONS = [0, 11, 15];
  const walk = (fiber: Fiber): void => {
    const before = fiber.alternate;
    if (before && FUNCTIONS.includes(fiber.tag) && fiber.flags & PERFORMED_WORK) {
      const name = fiber.type?.name ?? 'unnamed';
      window.redrawn[name] = (window.redrawn[name] ?? 0) + 1;
    }
    // The same children as before: nothing below was looked at.
    if (before && before.child === fiber.child) return;
    for (let child = fiber.child; child; child = child.sibling) walk(child);
  };
  Object.assign(window, {
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      renderers: new Map(),
      inject: () => 1,
      onCommitFiberRoot: (_: number, root: { current: Fiber }) => walk(root.current),
      onCommitFiberUnmount: () => undefined,
    },
  });
}

/** How many components were drawn again by what happens. */
export async function redrawsOf(page: Page, happen: () => Promise<unknown>): Promise<number> {
  await page.waitForTimeout(REST);
  await page.evaluate(() => (window.redrawn = {}));
  await happen();
  await page.waitForTimeout(REST);
  const redrawn = await page.evaluate(() => window.redrawn);
  if (process.env.VERBOSE) console.log(redrawn);
  return Object.values(redrawn).reduce((total, count) => total + count, 0);
}

type Happening = (page: Page, cloud: ReturnType<typeof createCloudControls>) => Promise<number>;

const report = (value: number, version: number) => ({
  channels: [{ index: 0, version, data: { value } }],
});

const HAPPENINGS: Record<string, Happening> = {
  'Redrawn by a report that changes nothing': async (page, cloud) => {
    await cloud.report(FIRST_SWITCH, report(1, 1000));
    return redrawsOf(page, () => cloud.report(FIRST_SWITCH, report(1, 1000)));
  },
  'Redrawn by a newer report of the same state': async (page, cloud) => {
    await cloud.report(FIRST_SWITCH, report(1, 1000));
    return redrawsOf(page, () => cloud.report(FIRST_SWITCH, report(1, 1001)));
  },
  'Redrawn by a switch that turns on': async (page, cloud) => {
    await cloud.report(FIRST_SWITCH, report(0, 1000));
    return redrawsOf(page, () => cloud.report(FIRST_SWITCH, report(1, 1001)));
  },
  'Redrawn by reading the unchanged home again': async (page, cloud) => {
    // The app reads the home after each new connection. What counts is what the reply draws.
    const release = await cloud.rule({ path: 'family/deep/2', hold: true });
    const { last } = await cloud.journal();
    await cloud.closeSockets(1012);
    const isAsked = async () => {
      const { entries } = await cloud.journal(last);
      return entries.some(({ path }) => path?.endsWith('family/deep/2'));
    };
    while (!(await isAsked())) await page.waitForTimeout(200);
    return redrawsOf(page, release);
  },
};

/** Components of the devices view of a large home that React draws again. */
export const redrawFigures: Figure[] = Object.entries(HAPPENINGS).map(([name, happen]) => ({
  name: `${name}, ${DEVICES} devices`,
  unit: 'components' as const,
  runs: 1,
  measure: (bench: Bench) =>
    onFreshPage(bench, async (page) => {
      await page.addInitScript(countRedraws);
      await furnish(bench, page, DEVICES);
      await page.evaluate(() => localStorage.setItem('home_view_2', JSON.stringify('devices')));
      await page.goto(bench.service.url);
      await page.getByRole('switch').first().waitFor();
      return happen(page, createCloudControls(bench.service.control ?? ''));
    }),
}));
