import { findBarriers, findBarriersInTabs } from './accessibility.ts';
import { expect, test } from './journey.ts';

const SCHEMES = ['light', 'dark'] as const;

for (const colorScheme of SCHEMES) {
  test.describe(`in ${colorScheme} colours`, () => {
    test.use({ colorScheme });

    for (const address of ['', 'login', 'sign-up', 'recover-password', 'privacy']) {
      test(`nothing bars the way on /${address}`, async ({ page, text }) => {
        await page.goto(`/${address}`);
        const send = page.getByRole('button', {
          name: new RegExp(`^(${text('auth.signIn')}|${text('auth.continueAction')})$`),
        });
        await expect(address === 'privacy' ? page.getByRole('heading') : send).toBeVisible();
        // An empty form is sent, so that its errors are looked at as well.
        if (address && address !== 'privacy') await send.click();
        expect(await findBarriers(page)).toEqual([]);
      });
    }

    test('nothing bars the way through the sign-up', async ({ page, text }) => {
      await page.goto('/sign-up');
      await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill('7700900300');
      await page.getByRole('checkbox').press(' ');
      await page.getByRole('button', { name: text('auth.continueAction') }).click();
      const code = page.getByRole('textbox', { name: text('auth.verifyTitle') });
      await code.fill('111111');
      await expect(page.getByRole('alert')).toBeVisible();
      expect(await findBarriers(page)).toEqual([]);
      await code.fill('123456');
      await expect(page.getByRole('textbox', { name: text('form.lastName') })).toBeVisible();
      expect(await findBarriers(page)).toEqual([]);
    });

    test('nothing bars the way in any tab', async ({ page, signIn }) => {
      await signIn();
      expect(await findBarriersInTabs(page)).toEqual([]);
    });
  });
}

test('the keyboard chooses a country and follows links, in a sentence too', async ({
  page,
  text,
}) => {
  await page.goto('/login');
  const country = page.getByRole('button', { name: text('auth.selectCountry') });
  await country.press('Enter');
  await expect(page.getByRole('radio', { name: 'United Kingdom' })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press(' ');
  await expect(country).toContainText('+98');
  await expect(country).toBeFocused();

  await page.getByRole('link', { name: text('auth.createAccount') }).press('Enter');
  await page.getByRole('link', { name: text('auth.privacy') }).press('Enter');
  await expect(page.getByText(text('auth.privacyDesc'))).toBeVisible();
});
