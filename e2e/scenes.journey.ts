import type { Locator, Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { findBarriers } from './accessibility.ts';
import { button } from './button.ts';
import { card, sentTo } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { showTab } from './showTab.ts';

test.use({ ownHomes: true });

const FILM_NIGHT = 5;

const EMPTY_SCENE = {
  family: 1,
  description: '',
  list_index: 0,
  active: false,
  moments: [],
  conditions: [],
  actions: [],
};

const openScenes = (page: Page, text: Translate) =>
  page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();

/** Scrolls on until it comes into view. */
async function findBelow(page: Page, wanted: Locator): Promise<void> {
  await page.mouse.move(195, 400);
  await expect(async () => {
    await page.mouse.wheel(0, 600);
    await expect(wanted).toBeInViewport({ timeout: 100 });
  }).toPass();
}

async function chooseAction(page: Page, name: string, action: string, text: Translate) {
  await button(card(page, name), text('scenes.itemMenuTitle')).click();
  await page.getByRole('menuitem', { name: action }).click();
}

async function deleteScene(page: Page, name: string, text: Translate): Promise<void> {
  await chooseAction(page, name, text('scenes.itemMenuDelete'), text);
  await button(page, text('public.accept')).click();
}

test('25 scenes come page by page, past one that makes no sense', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
  picture,
}) => {
  const add = (name: string) =>
    elsewhere('owner', 'POST', 'v1/scene/create', { ...EMPTY_SCENE, name });
  await Promise.all(Array.from({ length: 12 }, (_, at) => add(`S${at + 13}`)));
  await add('S25');
  await signIn();
  await openScenes(page, text);
  await expect(card(page, 'Good evening')).toBeVisible();
  expect(await findBarriers(page)).toEqual([]);
  await picture('scenes');
  const body = { results: [], next: '?page=2' };
  const mend = await cloud.rule({ path: 'v1/scene/list/*', status: 200, body });
  await findBelow(page, page.getByText(text('scenes.loadMoreFailed')));
  await expect(page.getByText(text('requestState.invalidMessage'))).toBeVisible();
  await picture('scenes-more-failed');
  await mend();
  await button(page, text('public.tryAgain')).click();
  await findBelow(page, card(page, 'S25'));
  await expect(button(page, text('scenes.loadMore'))).toBeHidden();
});

test('the list keeps its place, also when scenes are deleted elsewhere, until one leaves it', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
}) => {
  for (let number = 13; number <= 25; number += 1) {
    await elsewhere('owner', 'POST', 'v1/scene/create', { ...EMPTY_SCENE, name: `S${number}` });
  }
  await signIn();
  await openScenes(page, text);
  await expect(card(page, 'Good evening')).toBeVisible();
  await elsewhere('owner', 'DELETE', 'scene/2');
  // The eleventh scene has moved up to the page that is shown already.
  await findBelow(page, card(page, 'Dry towels'));
  await findBelow(page, card(page, 'S24'));
  const place = () => card(page, 'S24').boundingBox();
  const before = await place();

  const { last } = await cloud.journal();
  await showTab(page, 'hidden');
  await showTab(page, 'visible');
  const readAnew = async () => {
    const { entries } = await cloud.journal(last);
    return entries.filter(({ path, status }) => path === 'v1/scene/list/1' && status === 200)
      .length;
  };
  await expect.poll(readAnew).toBeGreaterThanOrEqual(3);
  await expect(card(page, 'S24')).toBeInViewport();
  expect(await place()).toEqual(before);

  await chooseAction(page, 'S24', text('scenes.itemMenuEdit'), text);
  await button(page, text('public.back')).click();
  await expect(card(page, 'S24')).toBeInViewport();

  await page.getByRole('tab', { name: text('app.home') }).click();
  await openScenes(page, text);
  await expect(card(page, 'Good evening')).toBeInViewport({ ratio: 0.5 });
  await expect(card(page, 'S24')).toBeHidden();
});

test('a scene is asked to run, or says that it could not be', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await openScenes(page, text);
  const scene = card(page, 'Film night');
  const run = button(scene, text('scenes.manualRun'));
  await expect(scene.getByRole('switch')).toBeDisabled();
  const { last } = await cloud.journal();
  await run.click();
  await expect(scene.getByRole('status')).toHaveText(text('scenes.manualRunSent'));
  await expect(run).toBeDisabled();
  await picture('scenes-run');
  await expect(run).toBeEnabled();
  expect(await sentTo(cloud, FILM_NIGHT, last)).toEqual([
    { command: 'launch_scene', pk: FILM_NIGHT },
  ]);

  await cloud.acceptSockets({ refuse: true });
  await cloud.closeSockets(1006);
  await expect(async () => {
    await run.click();
    await expect(scene.getByRole('alert')).toHaveText(text('scenes.manualRunUnavailable'), {
      timeout: 100,
    });
  }).toPass();
  await expect(run).toBeEnabled();
  await picture('scenes-run-failed');
});

test('the automatic run follows every phone, and what fails goes back', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
}) => {
  await signIn();
  await openScenes(page, text);
  const scene = card(page, 'Good evening');
  const automatic = scene.getByRole('switch');
  await expect(automatic).toBeChecked();
  await cloud.rule({ path: 'v1/scene/*/toggle', status: 400, body: { error: 'نشد' }, times: 1 });
  await automatic.click();
  await expect(scene.getByRole('alert')).toHaveText('نشد');
  await expect(automatic).toBeChecked();
  await automatic.click();
  await expect(automatic).toBeEnabled();
  await expect(automatic).not.toBeChecked();
  await elsewhere('owner', 'POST', 'v1/scene/1/toggle', { active: true });
  await expect(automatic).toBeChecked();

  // It was done, and only the answer was lost.
  await cloud.rule({ path: 'v1/scene/*/toggle', apply: true, delayMs: 500, drop: true, times: 1 });
  await automatic.click();
  await expect(automatic).toBeEnabled();
  await expect(automatic).not.toBeChecked();
  await expect(scene.getByRole('alert')).toBeHidden();
});

test('a scene that is off stays off when it is renamed', async ({ page, signIn, text }) => {
  await signIn();
  await openScenes(page, text);
  const automatic = card(page, 'Good evening').getByRole('switch');
  await automatic.click();
  await expect(automatic).toBeEnabled();
  await expect(automatic).not.toBeChecked();
  await chooseAction(page, 'Good evening', text('scenes.itemMenuEdit'), text);
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('غروب');
  await button(page, text('sceneBuilder.save')).click();
  const renamed = card(page, 'غروب').getByRole('switch');
  await expect(renamed).toBeVisible();
  await expect(renamed).not.toBeChecked();
  await page.reload();
  await expect(renamed).toBeVisible();
  await expect(renamed).not.toBeChecked();
});

test('a deleted scene leaves the list, and one that could not be deleted stays', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await openScenes(page, text);
  await cloud.rule({ method: 'DELETE', path: 'scene/*', status: 500, times: 1 });
  await deleteScene(page, 'Good evening', text);
  await expect(card(page, 'Good evening').getByRole('alert')).toBeVisible();
  await picture('scenes-delete-failed');
  const goOn = await cloud.rule({ method: 'DELETE', path: 'scene/*', hold: true });
  await deleteScene(page, 'Good evening', text);
  const menu = button(card(page, 'Good evening'), text('scenes.itemMenuTitle'));
  await expect(menu).toHaveAttribute('aria-busy', 'true');
  await goOn();
  await expect(card(page, 'Good evening')).toBeHidden();
  await expect(card(page, 'Weekend morning')).toBeVisible();
});

test('a member without the right is told so, and no scene is asked for', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn('member');
  await openScenes(page, text);
  await expect(page.getByText(text('scenes.adminOnly'))).toBeVisible();
  await picture('scenes-no-right');
  const { entries } = await cloud.journal();
  expect(entries.filter(({ path }) => path?.includes('scene'))).toEqual([]);
  // Nor may a member add a device.
  await page.goto('/ProductDetail?productPK=2');
  await expect(page.getByText(text('products.forbiddenAdvice'))).toBeVisible();
});

test('without a home the tab offers to load it again', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const mend = await cloud.rule({ path: 'family/deep/*', status: 500 });
  await signIn();
  await openScenes(page, text);
  await expect(page.getByText(text('scenes.familyRequired'))).toBeVisible();
  await picture('scenes-no-home');
  await mend();
  await button(page, text('public.tryAgain')).click();
  await expect(card(page, 'Good evening')).toBeVisible();
});
