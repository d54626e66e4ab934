import type { Locator, Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

const button = (page: Page | Locator, name: string): Locator =>
  page.getByRole('button', { name, exact: true });

async function openBuilder(page: Page, text: Translate) {
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await button(page, text('scenes.sceneCreate')).click();
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('همه چیز');
}

/** Takes what the form of a device offers first, unless a choice is named. */
async function addAction(page: Page, text: Translate, device: string, ...choices: string[]) {
  await button(page, text('sceneBuilder.addAction')).click();
  await page.getByRole('menuitem', { name: new RegExp(named(device)) }).click();
  const sheet = page.getByRole('dialog');
  for (const name of choices) await sheet.getByRole('radio', { name }).first().click();
  await button(sheet, text('public.accept')).click();
  await expect(sheet).toHaveCount(0);
}

/** What the rows of the scene say, in their order. */
const rowsOf = (page: Page, text: Translate) =>
  page
    .getByRole('button', { name: text('public.delete') })
    .locator('xpath=preceding-sibling::*')
    .evaluateAll((rows) => rows.map((row) => row.getAttribute('aria-label')));
