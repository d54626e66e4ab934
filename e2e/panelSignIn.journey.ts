import { expect, test } from './journey.ts';

test.use({ edition: 'panel' });

test('a wall panel offers nothing but to sign in', async ({ page, text }) => {
  await page.goto('/');
  const signIn = page.getByRole('button', { name: text('auth.signIn') });
  await expect(signIn).toBeVisible();
  await expect(page.getByRole('button')).toHaveCount(1);
  await signIn.click();
  await expect(page.getByRole('textbox', { name: text('form.phoneNumber') })).toBeVisible();
  await expect(page.getByRole('link')).toHaveCount(0);
});
