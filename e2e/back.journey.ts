import type { Page } from '@playwright/test';
import { button } from './button.ts';
import { openDetails } from './deviceCards.ts';
import { expect, test, type Tools } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

/** Goes to the settings of the home, and there to the question whether to delete it. */
async function askToDelete(page: Page, text: Tools['text']) {
  await button(page, text('home.familySetting')).click();
  await button(page, text('accessibility.moreOptions')).click();
  await page.getByRole('menuitem', { name: text('confirm.deleteFamilyTitle') }).click();
  const question = page.getByRole('dialog', { name: text('confirm.deleteFamilyTitle') });
  await expect(question).toBeVisible();
  const title = page.getByRole('heading', { name: text('home.familyDetailsTitle') });
  return { question, title };
}

test('the browser goes back from a question first, and then from the screen', async ({
  page,
  cloud,
  signIn,
  text,
}) => {
  await signIn();
  const { question, title } = await askToDelete(page, text);
  const address = page.url();
  await page.goBack();
  await expect(question).toHaveCount(0);
  await expect(title).toBeVisible();
  expect(page.url()).toBe(address);

  await page.goBack();
  await expect(title).toHaveCount(0);
  await page.goForward();
  await expect(title).toBeVisible();
  const { entries } = await cloud.journal();
  expect(entries.filter(({ method }) => method === 'DELETE')).toEqual([]);
});

test('on the first screen, too, going back closes no more than what is open', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const dialog = page.getByRole('dialog', { name: named('Floor lamp') });
  const open = async () => {
    await openDetails(page, 'Floor lamp');
    await expect(dialog).toBeVisible();
  };
  await open();
  await page.goBack();
  await expect(dialog).toHaveCount(0);

  // The second press comes while the dialog is on its way out.
  await open();
  await Promise.all([page.goBack(), page.goBack()]);
  await expect(dialog).toHaveCount(0);
  await open();
  await page.reload();
  await expect(page.getByRole('tab').first()).toBeVisible();
  await expect(dialog).toHaveCount(0);

  // Nothing is open: one step leaves the app.
  await page.goBack();
  await expect(page).toHaveURL(/health$/);
  await page.goForward();
  await expect(page.getByRole('tab').first()).toBeVisible();
});

test('a screen with unsaved input asks, and stays when that is answered by going back', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await button(page, text('home.familySetting')).click();
  const name = page.getByRole('textbox').first();
  await name.fill('Cabin');
  const address = page.url();
  const question = page.getByRole('dialog', { name: text('confirm.discardTitle') });
  for (const _ of ['asked', 'asked again']) {
    await page.goBack();
    await expect(question).toBeVisible();
    await expect(page).toHaveURL(address);
    await page.goBack();
    await expect(question).toHaveCount(0);
    await expect(name).toHaveValue('Cabin');
    await expect(page).toHaveURL(address);
  }
  await page.goBack();
  await button(page, text('public.discard')).click();
  await expect(name).toHaveCount(0);
  await expect(page).toHaveURL(/\/$/);
  await button(page, text('home.familySetting')).click();
  await expect(page).toHaveURL(address);
});

test('a question goes with the screen that asked it', async ({ page, cloud, signIn, text }) => {
  await signIn();
  const { question } = await askToDelete(page, text);
  await cloud.endSessions();
  await expect(button(page, text('auth.createAccount'))).toBeVisible();
  await expect(question).toHaveCount(0);
});
