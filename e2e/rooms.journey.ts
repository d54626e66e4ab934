import type { Locator, Page } from '@playwright/test';
import { button } from './button.ts';
import { untilDraggable } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

const card = (page: Page, name: string) =>
  page.getByRole('group', { name: named(name), exact: true });
const lampOf = (page: Page, name: string) => card(page, name).getByRole('switch').first();

function room(page: Page, name: string): Locator {
  return page
    .getByRole('listitem', { name: new RegExp(named(name)) })
    .getByRole('button')
    .first();
}

test('a new home gets a room, which is renamed and deleted, and then goes itself', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await button(page, named('Lake House')).click();
  await button(page, text('home.familyCreate')).click();
  await page.getByRole('textbox').fill('  ');
  await expect(button(page, text('public.save'))).toBeDisabled();
  await page.getByRole('textbox').blur();
  await expect(page.getByRole('alert')).toHaveText(text('error.required'));
  await picture('home-new');
  await page.getByRole('textbox').fill('کلبه');
  await button(page, text('public.save')).click();

  await expect(button(page, 'کلبه')).toBeVisible();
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
  // With nothing to save yet, the key does as little as the button.
  await page.getByRole('textbox').press('Enter');
  await page.getByRole('textbox').fill('کارگاه');
  await page.getByRole('textbox').press('Enter');
  await room(page, 'کارگاه').click();
  const { entries } = await cloud.journal();
  expect(entries.filter(({ method }) => method === 'PUT')).toHaveLength(1);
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

test('the devices of a room are put in order, and a refused order goes back', async ({
  page,
  signIn,
  cloud,
  text,
  language,
}) => {
  await signIn();
  await room(page, 'Kitchen').click();
  const [kettle, cooler] = [card(page, 'Kettle plug'), card(page, 'Kitchen cooler')];
  const top = async (place: Locator) => (await place.boundingBox())?.y ?? NaN;
  const isFirst = async (one: Locator, other: Locator) => (await top(one)) < (await top(other));
  const handle = kettle.getByRole('slider').first();
  await handle.press('ArrowDown');
  await expect.poll(() => isFirst(cooler, kettle)).toBe(true);

  await cloud.rule({ method: 'POST', path: 'registration/order/*', status: 500, times: 1 });
  await expect(handle).toBeEnabled();
  await handle.press('ArrowUp');
  await expect(page.getByText(text('requestState.reorderFailed'))).toBeVisible();
  await expect.poll(() => isFirst(cooler, kettle)).toBe(true);
  await expect(handle).toBeEnabled();

  // The handle stands in the card's header, before its menu.
  const menu = kettle.getByRole('button', { name: text('home.deviceActionsTitle') });
  await untilDraggable(kettle);
  await menu.hover();
  const box = await menu.boundingBox();
  if (!box) throw new Error('The card is not drawn.');
  const x = box.x + box.width * (language === 'fa' ? 1.5 : -0.5);
  await page.mouse.move(x, box.y + 20);
  await page.mouse.down();
  await page.waitForTimeout(400);
  await page.mouse.move(x, box.y - 60, { steps: 5 });
  await page.mouse.move(x, (await top(cooler)) - 10, { steps: 5 });
  await expect.poll(() => isFirst(kettle, cooler)).toBe(true);
  const { last } = await cloud.journal();
  await page.mouse.up();
  await expect
    .poll(async () => (await cloud.journal(last)).entries.map(({ method }) => method))
    .toContain('POST');
  await page.reload();
  await expect.poll(() => isFirst(kettle, cooler)).toBe(true);
});
