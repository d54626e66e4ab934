import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';

// A phone whose page is zoomed to 200 %: half as many points for the same glass.
test.use({ viewport: { width: 195, height: 422 }, deviceScaleFactor: 2 });

/** Texts that end in an ellipsis or beyond the screen, and inputs that show only a few letters. */
const findCutOff = (page: Page) =>
  page.evaluate(() => {
    const found: string[] = [];
    for (const element of document.querySelectorAll<HTMLElement>('[dir], input')) {
      const { left, right, width } = element.getBoundingClientRect();
      const name = element.textContent || element.getAttribute('aria-label') || element.tagName;
      const isInput = element instanceof HTMLInputElement;
      const isCut =
        !isInput &&
        getComputedStyle(element).overflow !== 'visible' &&
        (element.scrollWidth > element.clientWidth + 1 ||
          element.scrollHeight > element.clientHeight + 2);
      if (isCut || left < -1 || right > innerWidth + 1 || (isInput && width < 90)) found.push(name);
    }
    return found;
  });

for (const language of ['fa', 'en'] as const) {
  test.describe(`in ${language}`, () => {
    test.use({ language });

    for (const address of ['login', 'sign-up', 'recover-password']) {
      test(`nothing is cut off on /${address}`, async ({ page, text }) => {
        await page.goto(`/${address}`);
        const phoneNumber = page.getByRole('textbox', { name: text('form.phoneNumber') });
        await phoneNumber.fill('7700900101');
        expect(await findCutOff(page)).toEqual([]);

        const country = page.getByRole('button', { name: text('auth.selectCountry') });
        await country.click();
        await expect(page.getByRole('radio', { name: 'United Kingdom' })).toBeInViewport({
          ratio: 1,
        });
        expect(await findCutOff(page)).toEqual([]);
        await page.getByRole('radio', { name: 'Iran' }).click();
        await expect(country).toContainText('+98');
      });
    }
  });
}

test('why a sign-in failed comes into sight', async ({ page, text }) => {
  await page.goto('/login');
  await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill('7700900101');
  await page.getByRole('textbox', { name: text('form.password') }).fill('wrong-pass');
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await expect(page.getByRole('alert')).toBeInViewport({ ratio: 1 });
});
