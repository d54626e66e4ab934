import { localizeDigits, percentSign } from '../src/i18n/digits.ts';
import type { Translate } from '../src/i18n/i18n.ts';
import { commandsTo, dragTo } from './deviceCards.ts';
import { openDevice } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { pass } from './passTime.ts';

test.use({ ownHomes: true });

// Devices of the seeded home, by their registration's key.
const LAKE_CURTAIN = 5;
const SHELF_LIGHTING = 6;
const READING_LAMP = 7;
const BALCONY_BLINDS = 18;

const percent = (value: number) => localizeDigits(value) + percentSign();

test('a dimmer is told when the thumb is let go, and once more what was asked for meanwhile', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(READING_LAMP, { replyMs: 2000 });
  await signIn();
  const dialog = await openDevice(page, text, 'Reading lamp', 'home.filterLights');
  const slider = dialog.getByRole('slider');
  // Pressed, left upwards and let go beside it, the slider does not follow the mouse that comes back.
  await slider.hover();
  await page.mouse.down();
  await page.mouse.move(195, 300);
  await page.mouse.up();
  await slider.hover({ position: { x: 60, y: 20 } });
  await slider.hover({ position: { x: 90, y: 20 } });
  await expect(slider).toHaveAttribute('aria-valuenow', '60');
  await dragTo(page, slider, 0.43);
  await expect(slider).toHaveAttribute('aria-valuetext', percent(43));
  expect(await commandsTo(cloud, READING_LAMP)).toEqual([]);
  await page.mouse.up();
  await slider.focus();
  for (const value of [44, 45, 46]) {
    await page.keyboard.press('ArrowRight');
    await expect(slider).toHaveAttribute('aria-valuenow', String(value));
  }
  await picture('dimmer-pending');
  await expect
    .poll(() => commandsTo(cloud, READING_LAMP))
    .toEqual([43, 46].map((brightness) => [0, { brightness }]));
  await expect(dialog.getByRole('img', { name: text('home.commandPending') })).toBeHidden();
  await expect(slider).toHaveAttribute('aria-valuenow', '46');
  await cloud.device(READING_LAMP, { replyMs: 0 });
  // A drag that ends at the present value is sent all the same.
  await dragTo(page, slider, 0.46);
  await page.mouse.move(300, 0);
  await dragTo(page, slider, 0.46);
  await page.mouse.up();
  await expect
    .poll(() => commandsTo(cloud, READING_LAMP))
    .toEqual([43, 46, 46].map((brightness) => [0, { brightness }]));
});

test('a colour that only gets brighter sends its brightness alone', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(SHELF_LIGHTING, { replyMs: 60_000 });
  await signIn();
  const dialog = await openDevice(page, text, 'Shelf lighting', 'home.filterLights');
  const brightness = dialog.getByRole('slider', { name: text('home.rgbBrightness') });
  await dragTo(page, brightness, 0.4);
  await page.mouse.up();
  await expect(dialog.getByText(percent(40))).toBeVisible();
  await cloud.device(SHELF_LIGHTING, { replyMs: 0 });
  await cloud.advance(60_000);
  await expect(brightness).toBeEnabled();
  await dialog.getByRole('button', { name: text('color.warmWhite') }).click();
  await expect.poll(() => commandsTo(cloud, SHELF_LIGHTING)).toHaveLength(2);
  await picture('light-strip');
  expect(await commandsTo(cloud, SHELF_LIGHTING)).toEqual([
    [0, { brightness: 40 }],
    [0, { green: 180, blue: 107 }],
  ]);
});

test('each of two curtains goes its own way, waits for itself alone, and can always be stopped', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(BALCONY_BLINDS, { silent: 'commands' });
  await signIn();
  const dialog = await openDevice(page, text, 'Balcony blinds', 'home.filterCurtains');
  const tile = (name: string, way: Parameters<Translate>[0]) =>
    dialog.getByRole('button', {
      name: new RegExp(`^${named(name)}, ${text(way as 'public.left')}`),
    });
  await tile('Side', 'public.left').click();
  await expect(tile('Side', 'public.right')).toBeDisabled();
  await tile('Side', 'home.curtainStop').click();
  await tile('Front', 'home.curtainUp').click();
  await picture('curtains-moving');
  expect(await commandsTo(cloud, BALCONY_BLINDS)).toEqual([
    [0, { value: 2 }],
    [0, { value: 0 }],
    [1, { value: 1 }],
  ]);
});

test('a travel time is typed, stepped and kept open until the curtain has it', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(LAKE_CURTAIN, { silent: 'commands' });
  await page.clock.install();
  await signIn();
  const dialog = await openDevice(page, text, 'Lake curtain', 'home.filterCurtains');
  await dialog.getByRole('radio', { name: text('home.curtainSettingsTab') }).click();
  const summary = dialog.getByRole('button', { name: text('home.curtainTravelDuration') });
  await summary.click();
  const field = dialog.getByRole('textbox');
  const apply = dialog.getByRole('button', { name: text('home.curtainApplyDuration') });
  await expect(apply).toBeDisabled();
  await field.fill('۰');
  await expect(dialog.getByText(text('home.curtainDurationInvalid'))).toBeVisible();
  await field.fill('۸۹');
  await dialog.getByRole('button', { name: text('home.curtainIncreaseDuration') }).click();
  await expect(field).toHaveValue(localizeDigits(90));
  await apply.click();
  await expect(field).toBeDisabled();
  await pass(page, 6);
  await expect(dialog.getByText(text('home.curtainDurationApplyFailed'))).toBeVisible();
  await picture('curtain-duration-failed');

  await cloud.device(LAKE_CURTAIN, { silent: false });
  await dialog.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(field).toHaveCount(0);
  await expect(summary).toContainText(localizeDigits(90));
  expect(await commandsTo(cloud, LAKE_CURTAIN)).toEqual([
    [0, { duration: 90 }],
    [0, { duration: 90 }],
  ]);
});

test('who may only use a curtain sees nothing of its travel time', async ({
  page,
  signIn,
  text,
}) => {
  await signIn('member');
  const dialog = await openDevice(page, text, 'Lake curtain', 'home.filterCurtains');
  await expect(dialog.getByRole('button', { name: text('home.curtainOpen') })).toBeEnabled();
  await expect(dialog.getByRole('radio')).toHaveCount(0);
  await expect(dialog.getByText(text('home.curtainTravelDuration'))).toHaveCount(0);
});
