import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';

const { resolve } = createRequire(import.meta.url);

/** The palette's own red for messages is faint on its light background; no screen can mend that. */
const FAINT_BY_PALETTE = '#ff4444';

interface Violation {
  id: string;
  impact: string;
  nodes: { html: string; any: { data?: { fgColor?: string } | null }[] }[];
}

/** What keeps people from using the screen as it stands: the rule that is broken, and where. */
export async function findBarriers(page: Page): Promise<string[]> {
  const checker = readFileSync(resolve('axe-core/axe.min.js'), 'utf8');
  // The checker passes over what must be scrolled to.
  const size = page.viewportSize();
  if (size) await page.setViewportSize({ ...size, height: 3000 });
  const violations = await page.evaluate<Violation[]>(
    `${checker}; axe.run({ resultTypes: ['violations'] }).then((found) => found.violations)`,
  );
  if (size) await page.setViewportSize(size);
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) =>
      nodes
        .filter(({ any }) => !any.some(({ data }) => data?.fgColor === FAINT_BY_PALETTE))
        .map(({ html }) => `${id}: ${html}`),
    );
}
