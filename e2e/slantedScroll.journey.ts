import type { Locator, Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { doneSince } from './cloudControls.ts';
import { card } from './deviceCards.ts';
import { moveToWorkshop, openDevice } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { openBuilder } from './sceneSteps.ts';
import { scrollFrom, SETTLED } from './taps.ts';

test.use({ ownHomes: true, hasTouch: true });

/** Each ends where sliders stand, and says how many. */
const WAYS: Record<string, (page: Page, text: Translate) => Promise<number>> = {
  async 'a dimmer'(page, text) {
    await openDevice(page, text, 'Reading lamp');
    return 1;
  },
  async 'a light strip'(page, text) {
    await openDevice(page, text, 'Shelf lighting', 'home.filterLights');
    return 2;
  },
  async 'a boiler'(page, text) {
    await openDevice(page, text, 'Boiler', 'home.filterClimate');
    return 2;
  },
  async 'the limit of a sound level'(page, text) {
    const dialog = await openDevice(page, text, 'Baby monitor', 'home.filterOther');
    await dialog.getByRole('radio', { name: text('home.slmConfigurationTab') }).click();
    return 1;
  },
  async 'the settings of a device'(page, text) {
    await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
    await button(card(page, 'Floor lamp'), text('home.deviceActionsTitle')).click();
    await page.getByRole('menuitem', { name: text('home.deviceSettings'), exact: true }).click();
    return 1;
  },
  async 'the configuration of a doorbell'(page, text) {
    await moveToWorkshop(page);
    const dialog = await openDevice(page, text, 'Front door');
    await dialog.getByRole('radio', { name: text('doorbell.configurationTab') }).click();
    return 5;
  },
  async 'a gateway'(page, text) {
    await moveToWorkshop(page);
    await openDevice(page, text, 'Heating plant');
    return 1;
  },
  async 'what a lamp does in a scene'(page, text) {
    await openBuilder(page, text);
    await button(page, text('sceneBuilder.addAction')).click();
    await page.getByRole('menuitem', { name: new RegExp(named('Reading lamp')) }).click();
    return 1;
  },
};

/** Degrees from straight up. Whoever scrolls with a thumb drifts further than with another finger. */
const SLANTS = [10, 35];

/** All that the form says, with the values of its fields and whether it can be saved. */
async function formOf(sliders: Locator): Promise<unknown> {
  const form = sliders.first().locator('xpath=ancestor::*[@role="dialog" or @role="main"][1]');
  const values = sliders.evaluateAll((all) =>
    all.map((each) => each.getAttribute('aria-valuenow')),
  );
  return [await form.ariaSnapshot(), await values];
}

test('a slanted scroll that begins on a slider changes nothing, nor does a drag that is taken away', async ({
  page,
  cloud,
  signIn,
  text,
}) => {
  test.slow();
  await signIn();
  for (const [name, way] of Object.entries(WAYS)) {
    await page.evaluate(() => localStorage.clear());
    await page.goto('/');
    const count = await way(page, text);
    // In the field of shades up and down is a choice, too.
    const sliders = page.getByRole('slider', { name: new RegExp(`^(?!${text('color.shade')})`) });
    await expect(sliders).toHaveCount(count);
    const form = await formOf(sliders);
    const { last } = await cloud.journal();
    for (const [place, slider] of (await sliders.all()).entries()) {
      await scrollFrom(page, slider, SLANTS[place % SLANTS.length]!);
      // A real drag, which a phone call takes away.
      await scrollFrom(page, slider, 90, 'touchCancel');
    }
    await page.waitForTimeout(SETTLED);
    expect.soft(await formOf(sliders), name).toEqual(form);
    expect.soft(await doneSince(cloud, last), name).toEqual([]);
  }
});
