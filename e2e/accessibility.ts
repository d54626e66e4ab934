import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, type Page } from '@playwright/test';

const { resolve } = createRequire(import.meta.url);

interface Violation {
  id: string;
  impact: string;
  nodes: { html: string }[];
}

/** What keeps people from using the screen as it stands: the rule that is broken, and where. */
export async function findBarriers(page: Page): Promise<string[]> {
  const checker = readFileSync(resolve('axe-core/axe.min.js'), 'utf8');
  // The checker passes over what must be scrolled to.
  const size = page.viewportSize();
  if (size) await page.setViewportSize({ ...size, height: 3000 });
  await page.evaluate(stillness);
  const violations = await page.evaluate<Violation[]>(
    `${checker}; axe.run({ resultTypes: ['violations'] }).then((found) => found.violations)`,
  );
  if (size) await page.setViewportSize(size);
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
}

/** The barriers of every tab, while the tabs that were opened before lie hidden behind it. */
export async function findBarriersInTabs(page: Page): Promise<string[]> {
  const tabs = page.getByRole('tablist').last().getByRole('tab');
  await expect(tabs.first()).toBeVisible();
  const barriers: string[] = [];
  for (const tab of await tabs.all()) {
    await tab.click();
    await expect(tab).toHaveAttribute('aria-selected', 'true');
    await expect(page.getByRole('progressbar')).toHaveCount(0);
    barriers.push(...(await findBarriers(page)));
  }
  return barriers;
}

/** Runs in the page: what still fades in stands out too little. */
async function stillness(): Promise<void> {
  const ending = document
    .getAnimations()
    .filter(({ effect }) => Number.isFinite(effect?.getComputedTiming().endTime));
  await Promise.allSettled(ending.map(({ finished }) => finished));
}
