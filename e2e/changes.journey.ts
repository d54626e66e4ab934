import type { Locator, Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';

/** The member's membership of the first home. */
const MEMBERSHIP = 1001;

const room = (page: Page, name: string): Locator =>
  page.getByRole('listitem', { name: new RegExp(name) });

/** Nobody presses anything. A device is asked after a silence, and says nothing to those who have left. */
async function noticeOfLoss(page: Page, text: Translate): Promise<Locator> {
  await pass(page, 45);
  const notice = page.getByRole('dialog', { name: text('home.accessEndedTitle') });
  await expect(notice).toContainText(text('home.accessEnded', { family: 'Lake House' }));
  return notice;
}

test('a home that cannot be read at first comes by itself', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  // Nothing is known of the home, and the service fails in the middle of the start.
  const recover = await cloud.rule({ path: 'family/deep/*', status: 500 });
  await signIn();
  await expect(page.getByText(text('home.familySwitchFailedTitle'))).toBeVisible();
  await recover();
  await expect(room(page, 'Kitchen')).toBeVisible();

  // The home of the last run is on the screen, and pale.
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  const recoverAgain = await cloud.rule({ path: 'family/*/*', status: 500 });
  await page.reload();
  const trouble = page.getByRole('alert');
  await expect(trouble).toContainText(text('home.shownAsOfMessage'));
  await picture('home-not-confirmed');
  await room(page, 'Kitchen').getByRole('button').first().click();
  // The home stands behind the room, and says it too.
  const asOf = page.getByRole('main').getByText(text('home.shownAsOf', { time: '' }).trim());
  await expect(asOf).toBeVisible();
  await picture('room-not-confirmed');
  await recoverAgain();
  await expect(asOf).toHaveCount(0);
  await page.getByRole('button', { name: text('public.back') }).click();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
});

test('who is let into a home finds it in the list, and who is put out is told and taken to another', async ({
  page,
  signIn,
  elsewhere,
  text,
  picture,
}) => {
  await page.clock.install();
  await elsewhere('owner', 'PUT', `member/${MEMBERSHIP}`, { is_admin: true });
  await signIn('member');
  await expect(room(page, 'Kitchen')).toBeVisible();
  const form = new FormData();
  form.append('name', 'Cabin');
  await elsewhere('member', 'PUT', 'family/3', form);
  await page.getByRole('button', { name: 'Lake House' }).click();
  await expect(page.getByRole('radio', { name: 'Cabin' })).toBeVisible();
  await page.getByRole('radio', { name: 'Lake House' }).click();

  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  // What is entered for one home is of no use in another.
  await page.getByRole('button', { name: text('home.zoneCreate') }).click();
  await page.getByRole('textbox').fill('Attic');
  await elsewhere('owner', 'DELETE', `member/${MEMBERSHIP}`);
  const notice = await noticeOfLoss(page, text);
  await picture('home-access-ended');
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(room(page, 'Studio')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveCount(0);
});

test('who is put out while making a scene goes on with the scenes of the next home', async ({
  page,
  signIn,
  elsewhere,
  text,
}) => {
  await page.clock.install();
  await elsewhere('owner', 'PUT', `member/${MEMBERSHIP}`, { is_admin: true });
  await signIn('member');
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await page.getByRole('tab', { name: text('scenes.sceneScreen'), exact: true }).click();
  await page.getByRole('button', { name: text('sceneBuilder.createTitle') }).click();
  await page.getByRole('textbox').first().fill('Evening');
  await elsewhere('owner', 'DELETE', `member/${MEMBERSHIP}`);
  const notice = await noticeOfLoss(page, text);
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(page.getByText(text('scenes.noScene'))).toBeVisible();
});

test('nobody goes on to set up a device for a home that was lost', async ({
  page,
  signIn,
  elsewhere,
  text,
}) => {
  await page.clock.install();
  await signIn('member');
  await expect(room(page, 'Kitchen')).toBeVisible();
  await page.goto('/ProductSetup?productPK=2&familyPK=1');
  await page.getByRole('button', { name: text('products.blinkingAndAccept') }).click();
  await elsewhere('owner', 'DELETE', `member/${MEMBERSHIP}`);
  const notice = await noticeOfLoss(page, text);
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(page).toHaveURL(/\/$/);
  // Nor does the next start.
  await page.goto('/');
  await expect(room(page, 'Studio')).toBeVisible();
});

test('a room or a home that is renamed here is so at once, while the home is still being read', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await signIn();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await room(page, 'Store room').getByRole('button').first().click();
  await button(text('home.zoneInfo')).click();
  await page.getByRole('textbox').fill('Cellar');
  const release = await cloud.rule({ path: 'family/deep/1', delayMs: 3000 });
  await button(text('public.save')).click();
  await expect(room(page, 'Cellar')).toBeVisible({ timeout: 2500 });
  await expect(room(page, 'Store room')).toHaveCount(0);
  await release();

  await button(text('home.familySetting')).click();
  await page.getByRole('textbox').fill('Cabin');
  await cloud.rule({ path: 'family/deep/1', hold: true });
  await button(text('public.save')).click();
  await expect(button('Cabin')).toBeVisible();
});

test('a member who may enter no room is told that, and not that there are none', async ({
  page,
  signIn,
  elsewhere,
  text,
  picture,
}) => {
  const rights = await elsewhere('owner', 'GET', `access/list/${MEMBERSHIP}`);
  if (!Array.isArray(rights)) throw new Error('No rights');
  for (const { pk } of rights) await elsewhere('owner', 'PUT', `access/${pk}`, { level: 4 });
  await signIn('member');
  await expect(page.getByRole('heading')).toHaveText(text('home.zonesClosedTitle'));
  await picture('home-closed-rooms');
});
