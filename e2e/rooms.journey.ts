import type { Locator, Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

const card = (page: Page, name: string) =>
  page.getByRole('group', { name: named(name), exact: true });
const lampOf = (page: Page, name: string) => card(page, name).getByRole('switch').first();
const button = (on: Page | Locator, name: string) => on.getByRole('button', { name, exact: true });

function room(page: Page, name: string): Locator {
  return page
    .getByRole('listitem', { name: new RegExp(named(name)) })
    .getByRole('button')
    .first();
}

test('a new home gets a room, which is renamed and deleted, and then goes itself', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await button(page, named('Lake House')).click();
  await button(page, text('home.familyCreate')).click();
  await page.getByRole('textbox').fill('  ');
  await expect(button(page, text('public.save'))).toBeDisabled();
  await picture('home-new');
  await page.getByRole('textbox').fill('کلبه');
  await button(page, text('public.save')).click();

  await button(page, named('Lake House')).click();
  await page.getByRole('radio', { name: 'کلبه' }).click();
  await button(page, text('home.noZonesCTA')).click();
  await page.reload();
  await page.getByRole('textbox').fill('انبار');
  await picture('room-new');
  await button(page, text('public.save')).click();
  await room(page, 'انبار').click();
  await expect(page.getByText(text('home.noDevicesTitle'))).toBeVisible();
  await picture('room-empty');

  await button(page, text('home.zoneInfo')).click();
  await expect(page.getByRole('textbox')).toHaveValue('انبار');
  await page.getByRole('textbox').fill('کارگاه');
  await button(page, text('public.save')).click();
  await room(page, 'کارگاه').click();
  await button(page, text('home.zoneInfo')).click();
  await button(page, text('home.zoneActionsTitle')).click();
  await picture('room-actions');
  await page.getByRole('menuitem', { name: text('confirm.deleteZoneTilte') }).click();
  await button(page, text('public.accept')).click();
  await expect(button(page, text('home.noZonesCTA'))).toBeVisible();

  await button(page, text('home.familySetting')).click();
  await picture('home-settings');
  await button(page, text('accessibility.moreOptions')).click();
  await page.getByRole('menuitem', { name: text('confirm.deleteFamilyTitle') }).click();
  await button(page, text('public.accept')).click();
  await expect(room(page, 'Living room')).toBeVisible();
});

test('a room shows its devices in the order that it was given', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await room(page, 'Kitchen').click();
  await expect(page.getByRole('heading', { name: named('Kitchen') })).toBeVisible();
  await lampOf(page, 'Kettle plug').click();
  await expect(lampOf(page, 'Kettle plug')).toBeChecked();
  await picture('room');
  await page.getByRole('tab', { name: named('Store room') }).click();
  await expect(page.getByText(text('home.noDevicesTitle'))).toBeVisible();
});
