import type { Locator, Page } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import type { CloudControls } from './cloudControls.ts';
import { untilDraggable } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

const room = (page: Page, name: string) =>
  page.getByRole('listitem', { name: new RegExp(named(name)) });

const notice = (page: Page, title: string) => page.getByRole('status').filter({ hasText: title });
/** After a cut the app waits up to four seconds before it connects again. */
const RECONNECTION = { timeout: 10_000 };
const rooms = (...names: string[]) => names.map(named);
const OTHERS = ['Bedroom', 'Bathroom', 'Store room'];

/** The homes that were read since that place in the service's journal. */
async function loadedHomes(cloud: CloudControls, since: number): Promise<(string | undefined)[]> {
  const { entries } = await cloud.journal(since);
  return entries.map(({ path }) => path).filter((path) => path?.startsWith('family/deep'));
}

/** Drags a room by its handle to the place of the next one, which gives way. */
async function drag(page: Page, card: Locator, next: Locator, halfway?: () => Promise<void>) {
  // The second button, not the last: while the home is read the card has but one, which opens the room.
  const handle = card.getByRole('button').nth(1);
  await expect(handle).toBeEnabled();
  await untilDraggable(card);
  // Cards slide to their places: this waits until the card stands still.
  await handle.hover();
  const top = async (place: Locator) => (await place.boundingBox())?.y ?? NaN;
  const [from, to] = [await top(card), await top(next)];
  const box = await handle.boundingBox();
  if (!box) throw new Error('The card is not drawn.');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.down();
  await page.mouse.move(x, y + 10, { steps: 2 });
  // After so long the touch counts as a drag, and not as a press of the button.
  await page.waitForTimeout(400);
  await halfway?.();
  await page.mouse.move(x, y + to - from, { steps: 5 });
  await expect.poll(() => top(next)).toBeLessThan((from + to) / 2);
  await page.mouse.up();
}

/** The first words of the rooms' cards, from top to bottom. */
async function shownRooms(page: Page): Promise<string[]> {
  const labels = await page
    .getByRole('listitem')
    .evaluateAll((cards) => cards.map((card) => card.getAttribute('aria-label') ?? ''));
  return labels.map((label) => label.split(/[،,]/)[0] ?? '');
}

test('a home shows its rooms with what is on in them', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(3, { online: false });
  await signIn();
  await expect(room(page, 'Living room')).toContainText(
    text('home.offlineCount', { count: localizeDigits(1) }),
  );
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await picture('home');

  // Someone else switches a lamp on.
  await expect(room(page, 'Living room')).toContainText(localizeDigits('0/14'));
  await cloud.device(1, { data: { 0: { value: 1 } } });
  await expect(room(page, 'Living room')).toContainText(localizeDigits('1/14'));
});

test('a member sees the rooms that are open to them, and cannot put them in order', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn('member');
  await expect(room(page, 'Living room')).toBeVisible();
  expect(await shownRooms(page)).toEqual(rooms('Living room', 'Kitchen', 'Bedroom', 'Store room'));
  await expect(
    page.getByRole('button', { name: new RegExp(text('home.zoneActionsTitle')) }),
  ).toHaveCount(0);
  await picture('home-member');
});

test('a failed switch of the home says so until it is answered, and changes nothing', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(room(page, 'Kitchen')).toBeVisible();
  const release = await cloud.rule({ path: 'family/deep/2', hold: true, status: 503 });
  await page.getByRole('button', { name: named('Lake House') }).click();
  await expect(
    page.getByRole('radio', { name: named('Lake House'), checked: true }),
  ).toBeInViewport({
    ratio: 1,
  });
  await picture('home-choice');
  await page.getByRole('radio', { name: named('Workshop') }).click();
  await expect(page.getByText(text('home.familySwitchingTitle'))).toBeVisible();
  await picture('home-switching');
  // Whoever has gone to another tab meanwhile hears of it there.
  await page.getByRole('tab', { name: text('scenes.sceneScreen'), exact: true }).click();
  await release();
  const message = text('home.familySwitchFailedMessage', { family: named('Workshop') });
  await expect(page.getByRole('log').getByText(message)).toBeVisible();
  await picture('home-switch-failed-elsewhere');
  await page.getByRole('tab', { name: text('app.home'), exact: true }).click();

  const failure = notice(page, text('home.familySwitchFailedTitle'));
  await expect(failure).toContainText(named('Workshop'));
  // The connection is lost for a moment, and the home that stayed is read again.
  const { last } = await cloud.journal();
  await cloud.closeSockets(1012);
  await expect.poll(() => loadedHomes(cloud, last), RECONNECTION).toEqual(['family/deep/1']);
  await cloud.device(1, { data: { 0: { value: 1 } } });
  await expect(room(page, 'Living room')).toContainText(localizeDigits('1/14'));
  await expect(failure).toBeVisible();
  await picture('home-switch-failed');

  await failure.getByRole('button', { name: text('home.keepCurrentFamily') }).click();
  await expect(failure).toBeHidden();
  await expect(room(page, 'Kitchen')).toBeVisible();
});

test('without a network the home stays, and is read again once there is one', async ({
  page,
  context,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await context.setOffline(true);
  await expect(page.getByText(text('home.connectionOffline'))).toBeVisible();
  await expect(room(page, 'Kitchen')).toBeVisible();
  await picture('home-offline');
  await cloud.device(1, { data: { 0: { value: 1 } } });
  await context.setOffline(false);
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await expect(room(page, 'Living room')).toContainText(localizeDigits('1/14'));
});

test('a home that cannot be read again stays on the screen', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  const restore = await cloud.rule({ path: 'family/deep/1', status: 503 });
  await cloud.closeSockets(1012);
  const failure = notice(page, text('requestState.refreshFailed'));
  await expect(failure).toBeVisible(RECONNECTION);
  await expect(room(page, 'Kitchen')).toBeVisible();
  await picture('home-refresh-failed');

  await restore();
  await failure.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(failure).toBeHidden();
  await expect(room(page, 'Kitchen')).toBeVisible();
});

test('rooms are put in order by dragging and by a menu, and back when the service refuses', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(room(page, 'Kitchen')).toBeVisible();
  const menuOf = (name: string) =>
    page.getByRole('button', { name: `${text('home.zoneActionsTitle')}: ${named(name)}` });

  await menuOf('Kitchen').focus();
  await page.keyboard.press('Enter');
  const earlier = page.getByRole('menuitem', { name: text('home.moveZoneEarlier') });
  await expect(earlier).toBeInViewport({ ratio: 1 });
  await picture('home-room-menu');
  await page.keyboard.press('Enter');
  await expect.poll(() => shownRooms(page)).toEqual(rooms('Kitchen', 'Living room', ...OTHERS));
  await expect(menuOf('Kitchen')).toBeEnabled();

  await drag(page, room(page, 'Kitchen'), room(page, 'Living room'), () => picture('home-drag'));
  await expect.poll(() => shownRooms(page)).toEqual(rooms('Living room', 'Kitchen', ...OTHERS));
  await expect(menuOf('Kitchen')).toBeEnabled();

  await cloud.rule({ path: 'zone/order/1', delayMs: 1000, status: 400 });
  await drag(page, room(page, 'Living room'), room(page, 'Kitchen'));
  await expect.poll(() => shownRooms(page)).toEqual(rooms('Kitchen', 'Living room', ...OTHERS));
  await expect(notice(page, text('requestState.reorderFailed'))).toBeVisible();
  await expect.poll(() => shownRooms(page)).toEqual(rooms('Living room', 'Kitchen', ...OTHERS));
  await picture('home-order-refused');
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true, viewport: { width: 390, height: 600 } });

  test('the list of rooms is scrolled by its cards', async ({ page, signIn }) => {
    await signIn();
    const last = room(page, 'Store room');
    await expect(last).not.toBeInViewport();
    const input = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
      input.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: y === undefined ? [] : [{ x: 195, y }],
      });
    await expect(async () => {
      await touch('touchStart', 450);
      for (let y = 430; y > 50; y -= 20) await touch('touchMove', y);
      await touch('touchEnd');
      await expect(last).toBeInViewport({ ratio: 1, timeout: 500 });
    }).toPass();
    expect((await shownRooms(page))[0]).toBe(named('Living room'));
  });
});

test('a room that is put down while the home is read again stays there', async ({
  page,
  signIn,
  cloud,
}) => {
  await signIn();
  await expect(room(page, 'Kitchen')).toBeVisible();
  const { last } = await cloud.journal();
  const release = await cloud.rule({ path: 'zone/list/1', hold: true });
  await drag(page, room(page, 'Living room'), room(page, 'Kitchen'), async () => {
    await cloud.closeSockets(1012);
    await expect.poll(() => loadedHomes(cloud, last), RECONNECTION).toEqual(['family/deep/1']);
  });
  await release();
  await expect
    .poll(async () => (await cloud.journal(last)).entries.map(({ path }) => path))
    .toContain('zone/order/1');
  await expect.poll(() => shownRooms(page)).toEqual(rooms('Kitchen', 'Living room', ...OTHERS));
});

test('an account without a home, and a home without rooms, say so', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const restore = await cloud.rule({ path: 'family/list', status: 200, body: [] });
  await signIn();
  await expect(page.getByRole('heading', { name: text('home.noFamiliesTitle') })).toBeVisible();
  await picture('home-none');

  await restore();
  await cloud.rule({ path: 'zone/list/1', status: 200, body: [] });
  await cloud.rule({
    path: 'family/deep/1',
    status: 200,
    body: { pk: 1, name: named('Lake House'), permission: { edit: true }, zones: [] },
  });
  await page.reload();
  await expect(page.getByRole('heading', { name: text('home.noZonesTitle') })).toBeVisible();
  await picture('home-no-rooms');
});
