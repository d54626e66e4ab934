import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

const FLOOR_LAMP = 1;

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const save = (page: Page, text: Translate) => button(page, text('public.save'));

async function openFromMenu(page: Page, text: Translate, entry: string, name = 'Floor lamp') {
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  await page
    .getByRole('group', { name: named(name), exact: true })
    .getByRole('button', { name: text('home.deviceActionsTitle') })
    .click();
  await page.getByRole('menuitem', { name: entry }).click();
}

test('a setting holds when the device says so', async ({ page, signIn, cloud, text, picture }) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceSettings'));
  const lock = page.getByRole('switch', { name: text('home.settings.panelLock') });
  await lock.click();
  await expect(page.getByText(text('home.settings.feedback.confirmed'))).toBeVisible();
  await expect(lock).toBeChecked();
  await picture('device-settings');

  await cloud.device(FLOOR_LAMP, { silent: 'commands' });
  await page.clock.install();
  await lock.click();
  await expect(page.getByText(text('home.settings.feedback.waiting'))).toBeVisible();
  await page.clock.runFor(16_000);
  await expect(page.getByText(text('home.settings.feedback.timeout')).first()).toBeVisible();
  await expect(lock).toBeChecked();
  await expect(lock).toBeDisabled();
  await cloud.device(FLOOR_LAMP, { silent: false });
  await button(page, text('home.settings.feedback.refresh')).click();
  await expect(lock).toBeEnabled();
});

test('a device gets a name and another room, also after a reload of the page', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceEdit'));
  const name = page.getByRole('textbox').first();
  await name.fill('چراغ مطالعه');
  await page.reload();
  await page.getByRole('textbox').first().fill('چراغ مطالعه');
  await page.getByRole('button', { name: new RegExp(`^${text('form.zone')}`) }).click();
  await page.getByRole('radio', { name: named('Store room') }).click();
  await picture('device-edit');
  await save(page, text).click();
  await page.getByRole('tab', { name: text('home.viewZones'), exact: true }).click();
  await page
    .getByRole('listitem', { name: new RegExp(named('Store room')) })
    .getByRole('button')
    .first()
    .click();
  await expect(page.getByRole('group', { name: 'چراغ مطالعه' })).toBeVisible();
});

test('what is known of a device', async ({ page, signIn, text, picture }) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceAbout'));
  await expect(page.getByText('1404/1/1')).toBeVisible();
  await picture('device-about');
});
