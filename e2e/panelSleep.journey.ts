import type { Page } from '@playwright/test';
import { panelText } from '../src/i18n/panelText.ts';
import { expect, test } from './journey.ts';

test.use({ edition: 'panel', viewport: { width: 1280, height: 800 }, hasTouch: true });

const FIVE_MINUTES = 300_000;

test('a wall panel sleeps behind its clock, and what wakes it presses nothing', async ({
  page,
  text,
}) => {
  await page.clock.install({ time: new Date('2027-09-22T23:56:10+03:30') });
  await page.goto('/');
  const signIn = page.getByRole('button', { name: text('auth.signIn') });
  const button = await signIn.boundingBox();
  if (!button) throw new Error('There is no button to press');
  const [x, y] = [button.x + button.width / 2, button.y + button.height / 2];
  const clock = page.getByRole('button', { name: panelText('screenSaverWake') });

  const ways: ((page: Page) => Promise<void>)[] = [
    () => page.touchscreen.tap(x, y),
    () => page.mouse.click(x, y),
    () => page.keyboard.press('Enter'),
  ];
  for (const wake of ways) {
    await signIn.focus();
    await page.clock.fastForward(FIVE_MINUTES);
    await expect(clock).toBeVisible();
    await wake(page);
    await expect(clock).toHaveCount(0);
    await expect(signIn).toBeFocused();
  }
  await signIn.click();
  await expect(page.getByRole('textbox', { name: text('form.phoneNumber') })).toBeVisible();
});
