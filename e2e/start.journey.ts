import { expect, test } from './journey.ts';

test('the app opens', async ({ page, picture }) => {
  await page.goto('/');
  await expect(page.getByText('خانه')).toBeVisible();
  await picture('start');
});
