import type { Page } from '@playwright/test';
import { panelText } from '../src/i18n/panelText.ts';
import { panelPIN } from '../tools/bundle/bundle.ts';
import { button } from './button.ts';
import type { CloudControls } from './cloudControls.ts';
import { card } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';
import { cutPower } from './powerCut.ts';
import { settingsRow } from './settingsRow.ts';

test.use({ edition: 'panel', viewport: sizes.tablet });

const NEW_PIN = '135791';
const FILM_NIGHT = 5;
const FLOOR_LAMP = 1;
/** What a panel asks the service for, once it knows what it may show. */
const OF_LAKE_HOUSE = ['family/list', 'family/deep/1', 'zone/list/1', 'v1/scene/list/1'];

const radio = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

async function received(cloud: CloudControls, since: number): Promise<unknown[]> {
  const { entries } = await cloud.journal(since);
  return entries.filter(({ kind }) => kind === 'received').map(({ body }) => body);
}

async function tryPIN(page: Page, pin: string) {
  await page.getByRole('textbox', { name: panelText('pin') }).fill(pin);
  await page.keyboard.press('Enter');
}

async function openAdministration(page: Page, pin = panelPIN) {
  await openTab(page, panelText('settings'));
  await settingsRow(page, panelText('administration')).click();
  await tryPIN(page, pin);
  await expect(button(page, panelText('access'))).toBeVisible();
}

test('shows one room and two scenes, and neither asks for nor sends anything else', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  test.slow();
  await signIn();
  await openAdministration(page);
  await button(page, panelText('access')).click();
  await radio(page, panelText('rulesTab')).click();
  for (const title of ['roomsTitle', 'scenes'] as const) {
    const choice = page.getByRole('radiogroup', { name: panelText(title) });
    await choice.getByRole('radio', { name: panelText('selected') }).click();
  }
  for (const name of ['Kitchen', 'Good evening', 'Film night']) {
    await page.getByRole('checkbox', { name }).click();
  }
  await button(page, panelText('saveAccess')).click();
  await expect(page.getByText(panelText('accessSaved'))).toBeVisible();
  await expect(button(page, panelText('changePin'))).toBeVisible();
  await button(page, panelText('lock')).click();
  const { last } = await cloud.journal();

  await openTab(page, text('app.home'));
  await expect(page.getByText('Kitchen')).toBeVisible();
  await expect(page.getByText('Living room')).toBeHidden();
  await openTab(page, text('scenes.sceneScreen'));
  const run = page.getByRole('button', { name: text('scenes.run') });
  await expect(run).toHaveCount(2);
  await card(page, 'Film night').getByRole('button').click();
  await expect
    .poll(() => received(cloud, last))
    // The question shows whether the scene has arrived.
    .toEqual([
      { command: 'launch_scene', pk: FILM_NIGHT },
      { command: 'get_state', pk: FLOOR_LAMP },
    ]);
  const { entries } = await cloud.journal(last);
  const asked = entries.flatMap(({ path }) => path ?? []);
  expect(asked.filter((path) => !OF_LAKE_HOUSE.includes(path))).toEqual([]);
});

test('five wrong PINs bring a minute of waiting', async ({ page, signIn }) => {
  await page.clock.install();
  await signIn();
  await openTab(page, panelText('settings'));
  await settingsRow(page, panelText('administration')).click();
  for (let count = 0; count < 4; count += 1) {
    await tryPIN(page, '000000');
    await expect(page.getByText(panelText('wrongPin'))).toBeVisible();
  }
  await tryPIN(page, '000000');
  await expect(page.getByText(panelText('cooldown'))).toBeVisible();
  await expect(page.getByRole('textbox')).toBeDisabled();
  await page.clock.runFor(61_000);
  await tryPIN(page, panelPIN);
  await expect(button(page, panelText('access'))).toBeVisible();
});

test('a new PIN says that it is saved, and replaces the old one', async ({ page, signIn }) => {
  await signIn();
  await openTab(page, panelText('settings'));
  await settingsRow(page, panelText('administration')).click();
  await expect(page.getByText(panelText('presetPin'))).toBeVisible();
  // Whoever stands before the wall must not read there how to open it.
  await expect(page.getByRole('main')).not.toHaveText(/[\d۰-۹]{6}/);
  await tryPIN(page, panelPIN);
  await expect(page.getByText(panelText('presetChangeReminder'))).toBeVisible();
  await button(page, panelText('changePin')).click();
  await page.getByRole('textbox', { name: panelText('newPin'), exact: true }).fill(NEW_PIN);
  await page.getByRole('textbox', { name: panelText('confirmPin') }).fill(NEW_PIN);
  await button(page, panelText('savePin')).click();
  await expect(page.getByText(panelText('pinSaved'))).toBeVisible();
  await settingsRow(page, panelText('administration')).click();
  await tryPIN(page, panelPIN);
  await expect(page.getByText(panelText('wrongPin'))).toBeVisible();
  await tryPIN(page, NEW_PIN);
  await expect(button(page, panelText('access'))).toBeVisible();
  await expect(page.getByText(panelText('presetChangeReminder'))).toBeHidden();
});

test('two idle minutes lock, and drop what was not saved', async ({ page, signIn, text }) => {
  await page.clock.install();
  await signIn();
  await openAdministration(page);
  await button(page, panelText('access')).click();
  await radio(page, panelText('selected')).click();
  await expect(button(page, panelText('saveAccess'))).toBeEnabled();
  await page.clock.fastForward(121_000);
  await expect(settingsRow(page, panelText('administration'))).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await openAdministration(page);
  await button(page, panelText('access')).click();
  await expect(radio(page, panelText('all'))).toBeChecked();

  await openTab(page, text('app.home'));
  await button(page, text('home.restartApp')).click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.clock.fastForward(121_000);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('says what is left to do when the tablet has lost its PIN', async ({
  page,
  signIn,
  picture,
}) => {
  await page.addInitScript(() => localStorage.setItem('panel.ORIVAN.privatePin', 'true'));
  await signIn();
  await expect(page.getByText(panelText('storageError'))).toBeVisible();
  await button(page, panelText('recoveryHelp')).click();
  await expect(page.getByText(panelText('recovery'))).toBeVisible();
  await picture('panel-pin-lost');
});

test('names rules that it cannot read, and takes others in their place', async ({
  page,
  signIn,
  cloud,
  picture,
}) => {
  await page.addInitScript(() => {
    if (!sessionStorage.getItem('seen')) localStorage.setItem('panel.ORIVAN.policy', '{"version"');
    sessionStorage.setItem('seen', 'yes');
  });
  await signIn();
  await expect(page.getByText(panelText('rulesUnreadable'))).toBeVisible();
  await picture('panel-rules-unreadable');
  await settingsRow(page, panelText('administration')).click();
  await tryPIN(page, panelPIN);
  await button(page, panelText('access')).click();
  const letGo = await cloud.rule({ path: 'family/list', drop: true });
  await button(page, panelText('saveAccess')).click();
  await expect(page.getByText(panelText('noConnection')).first()).toBeVisible();
  await picture('panel-access-offline');
  await letGo();
  await button(page, panelText('saveAccess')).click();
  await expect(page.getByText(panelText('accessSaved'))).toBeVisible();
});

test('signs out without the service', async ({ page, signIn, text }) => {
  await signIn();
  await openAdministration(page);
  await cutPower(page);
  await button(page, panelText('logout')).click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: panelText('logout') })
    .click();
  await expect(button(page, text('auth.signIn'))).toBeVisible();
});
