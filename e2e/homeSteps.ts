import type { Locator, Page } from '@playwright/test';
import type { PlainTextKey, Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { card, openDetails } from './deviceCards.ts';
import { named } from './names.ts';

/** Goes from the first home to the one with the gateway, the curtain group and the doorbell. */
export async function moveToWorkshop(page: Page): Promise<void> {
  await button(page, named('Lake House')).click();
  await page.getByRole('radio', { name: named('Workshop') }).click();
}

/**
 * Opens the dialog of a device in the list of all. No card is made before it is scrolled to: a filter
 * brings up one that stands far down.
 */
export async function openDevice(
  page: Page,
  text: Translate,
  name: string,
  filter?: PlainTextKey,
): Promise<Locator> {
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  if (filter) await button(page, new RegExp(`^${text(filter)}`)).click();
  await card(page, name).scrollIntoViewIfNeeded();
  await openDetails(page, name);
  return page.getByRole('dialog', { name: named(name) });
}
