import { expect, test } from './journey.ts';
import { cutPower } from './powerCut.ts';

test.use({ edition: 'panel' });

test('a wall panel comes back by itself after a power cut', async ({ page, signIn, text }) => {
  await signIn();
  await expect(page.getByText(text('requestState.permissionTitle'))).toBeVisible();
  const endCut = await cutPower(page);
  await page.reload();
  await expect(page.getByRole('alert')).toContainText(text('startup.networkErrorTitle'));
  await endCut();
  await expect(page.getByText(text('requestState.permissionTitle'))).toBeVisible({
    timeout: 15_000,
  });
});
