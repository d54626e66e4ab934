import type { Locator } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import { findBarriers } from './accessibility.ts';
import { card, commandsTo, openDetails } from './deviceCards.ts';
import { moveToWorkshop, openDevice } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';

test.use({ ownHomes: true });

// Devices of the seeded homes, by their registration's key.
const BEDROOM_HEATING = 14;
const BOILER = 22;
const REMOTE = 25;
const GUEST_SUITE = 31;

/** Finds a button by what it does. Its name may go on with how the device stands. */
const button = (dialog: Locator, name: string) =>
  dialog.getByRole('button', { name: new RegExp(`^${name}(,|$)`) });

test('a thermostat goes down to 15 and up to 35 degrees, one at a time', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(BEDROOM_HEATING, { data: { 0: { dtemp: 16 } } });
  await page.clock.install();
  await signIn();
  const dialog = await openDevice(page, text, 'Bedroom heating', 'home.filterClimate');
  const less = button(dialog, text('home.thermostatDecreaseTarget'));
  const more = button(dialog, text('home.thermostatIncreaseTarget'));
  await less.click();
  await expect(dialog.getByText(`${localizeDigits(15)} °C`)).toBeVisible();
  await expect(less).toBeDisabled();
  await picture('thermostat');
  // All settings of the fan stand side by side.
  const [off, auto] = [text('home.thermostatFanOff'), text('home.thermostatFanAuto')];
  const placeOf = async (name: string) => (await button(dialog, name).boundingBox())?.y;
  expect(await placeOf(auto)).toBeCloseTo((await placeOf(off)) ?? NaN, -1);
  await cloud.device(BEDROOM_HEATING, { data: { 0: { dtemp: 34 } } });
  await more.click();
  await expect(more).toBeDisabled();
  await expect(less).toBeEnabled();
  expect(await commandsTo(cloud, BEDROOM_HEATING)).toEqual([
    [0, { dtemp: 15 }],
    [0, { dtemp: 35 }],
  ]);

  // What failed is asked for again, also by the round button of the card.
  await cloud.device(BEDROOM_HEATING, { silent: 'commands', data: { 0: { fan: 1 } } });
  await button(dialog, text('home.thermostatFanAuto')).click();
  await pass(page, 6);
  const failure = new RegExp(text('home.commandTimedOut'));
  await expect(dialog.getByRole('button', { name: failure })).toBeVisible();
  // The button only has a mark: the dialog tells in words what it means.
  await expect(dialog.getByText(text('home.commandTimedOut'), { exact: true })).toBeVisible();
  await page.keyboard.press('Escape');
  await cloud.device(BEDROOM_HEATING, { silent: false });
  await card(page, 'Bedroom heating').getByRole('button', { name: failure }).click();
  await expect
    .poll(async () => (await commandsTo(cloud, BEDROOM_HEATING)).slice(2))
    .toEqual([
      [0, { fan: 4 }],
      [0, { fan: 4 }],
    ]);
});

test('a boiler names its fault, and heats rooms in winter alone', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  const dialog = await openDevice(page, text, 'Boiler', 'home.filterClimate');
  await expect(dialog.getByRole('alert')).toHaveCount(0);
  await cloud.device(BOILER, { data: { 0: { fault: 8 } } });
  await expect(dialog.getByRole('alert')).toContainText(
    text('home.boilerFault', { code: localizeDigits(4) }),
  );
  await picture('boiler-fault');
  expect(await findBarriers(page)).toEqual([]);

  const sliders = dialog.getByRole('slider');
  await expect(sliders).toHaveCount(2);
  await button(dialog, text('home.boilerSummer')).click();
  await expect(sliders).toHaveCount(1);
  await sliders.press('End');
  await expect(sliders).toHaveAttribute('aria-valuetext', `${localizeDigits(60)} °C`);
  await expect(sliders).toBeEnabled();
  const more = text('home.boilerIncreaseTarget', { name: text('home.boilerWater') });
  await button(dialog, more).click();
  await expect
    .poll(() => commandsTo(cloud, BOILER))
    .toEqual([
      [0, { summer_winter: false }],
      [0, { dtemp_water: 60 }],
      [0, { dtemp_water: 60 }],
    ]);
  await page.keyboard.press('Escape');
  // The card shows the pressure in place of the rooms, which are not heated now.
  await expect(card(page, 'Boiler')).toContainText(text('home.boilerPressure'));
});

test('a fire in a hotel room outranks what its guest asks for', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(GUEST_SUITE, { data: { 0: { ring_clean: 1, ring_dnd: 1 } } });
  await signIn();
  await moveToWorkshop(page);
  const dialog = await openDevice(page, text, 'Guest suite', 'home.filterOther');
  const suite = card(page, 'Guest suite');
  await page.keyboard.press('Escape');
  await expect(suite).toContainText(text('home.hotelRequestCount', { count: localizeDigits(2) }));
  await cloud.device(GUEST_SUITE, { data: { 0: { fire_alarm: 1 } } });
  await expect(suite).toContainText(text('home.hotelFire'));
  await expect(suite).not.toContainText(
    text('home.hotelRequestCount', { count: localizeDigits(2) }),
  );

  await openDetails(page, 'Guest suite');
  await expect(dialog.getByRole('alert')).toContainText(text('home.hotelFireDetected'));
  await picture('hotel-fire');
  expect(await findBarriers(page)).toEqual([]);
  // While the light answers, the target takes all that is asked of it.
  await cloud.device(GUEST_SUITE, { replyMs: 1000 });
  const light = button(dialog, text('home.hotelBedsideLight', { number: localizeDigits(1) }));
  await light.click();
  const zone = text('home.hotelClimateZone', { number: localizeDigits(2) });
  const warmer = button(dialog, text('home.hotelIncreaseTarget', { name: zone }));
  await warmer.click({ clickCount: 3, delay: 20 });
  await expect(light).toHaveAttribute('aria-pressed', 'true');
  await expect
    .poll(() => commandsTo(cloud, GUEST_SUITE))
    .toMatchObject([
      [0, { term2_dtemp: 22 }],
      [0, { term2_dtemp: 25 }],
    ]);
});

test('a remote learns a button, and takes no old echo for an answer', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await page.clock.install();
  await signIn();
  await moveToWorkshop(page);
  const dialog = await openDevice(page, text, 'Air conditioner remote', 'home.filterOther');
  const menu = dialog.getByRole('button', { name: new RegExp(`^${text('home.irMenu')}, `) });
  await dialog.getByRole('radio', { name: text('home.remoteLearningTab') }).click();
  await menu.click();
  await picture('remote-learning');
  await expect(menu).toHaveAccessibleName(new RegExp(text('home.irRelearn')));
  expect(await commandsTo(cloud, REMOTE)).toEqual([[0, { pairing: 1, channel: 3 }]]);

  await cloud.device(REMOTE, { silent: 'commands' });
  await menu.click();
  // The same words as before, and no newer version.
  await cloud.report(REMOTE, { channels: [{ index: 0 }] });
  await pass(page, 6);
  await expect(menu).toHaveAccessibleName(new RegExp(text('home.commandTimedOut')));

  // Closing the dialog ends the learning and forgets what failed.
  await page.keyboard.press('Escape');
  await expect(dialog).toHaveCount(0);
  await openDetails(page, 'Air conditioner remote');
  await expect(menu).toHaveAccessibleName(`${text('home.irMenu')}, ${text('home.irLearned')}`);
});

test('who may only use a remote sees no learning', async ({ page, signIn, cloud, text }) => {
  await cloud.rule({
    path: 'zone/list/2',
    status: 200,
    body: [6, 7, 8].map((pk) => ({ pk, name: 'Room', permission: { level: 2 } })),
  });
  await signIn();
  await moveToWorkshop(page);
  for (const name of ['Air conditioner remote', 'Gate remote']) {
    const dialog = await openDevice(page, text, name, 'home.filterOther');
    await expect(dialog.getByRole('button', { pressed: true }).first()).toBeEnabled();
    await expect(dialog.getByRole('radio')).toHaveCount(0);
    await expect(dialog).not.toContainText(text('home.remoteLearningTab'));
    await page.keyboard.press('Escape');
    await expect(dialog).toHaveCount(0);
  }
});
