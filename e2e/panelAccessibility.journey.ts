import { panelText } from '../src/i18n/panelText.ts';
import { findBarriers, findBarriersInTabs } from './accessibility.ts';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';

test.use({ edition: 'panel', viewport: sizes.tablet });

const FIVE_MINUTES = 300_000;

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(`in ${colorScheme} colours`, () => {
    test.use({ colorScheme });

    test('nothing bars the way on a wall panel, awake or asleep', async ({ page, signIn }) => {
      await page.clock.install();
      await signIn();
      expect(await findBarriersInTabs(page)).toEqual([]);
      await page.clock.fastForward(FIVE_MINUTES);
      await expect(page.getByRole('button', { name: panelText('screenSaverWake') })).toBeVisible();
      expect(await findBarriers(page)).toEqual([]);
    });
  });
}
