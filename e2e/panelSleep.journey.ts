import { panelText } from '../src/i18n/panelText.ts';
import { card, commandsTo, openDetails } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { sizes } from './pictures.ts';

test.use({ edition: 'panel', viewport: sizes.tablet, hasTouch: true });

const FLOOR_LAMP = 1;
const FIVE_MINUTES = 300_000;

test('a wall panel sleeps behind its clock, and what wakes it presses nothing', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await page.clock.install();
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  const place = await lamp.boundingBox();
  if (!place) throw new Error('There is no lamp to press');
  const [x, y] = [place.x + place.width / 2, place.y + place.height / 2];
  const clock = page.getByRole('button', { name: panelText('screenSaverWake') });

  const twice = async (tap: () => Promise<void>) => {
    await tap();
    await tap();
  };
  for (const wake of [
    () => twice(() => page.touchscreen.tap(x, y)),
    () => twice(() => page.mouse.click(x, y)),
    () => page.keyboard.press('Enter'),
  ]) {
    await lamp.focus();
    await page.clock.fastForward(FIVE_MINUTES);
    await expect(clock).toBeVisible();
    await picture('panel-asleep');
    await wake();
    await expect(clock).toHaveCount(0);
    await expect(lamp).toBeFocused();
  }
  await lamp.click();
  await expect(lamp).toBeChecked();
  expect(await commandsTo(cloud, FLOOR_LAMP)).toEqual([[0, { value: 1 }]]);
});

test('a dialog that is used stays open, and one that was left does not keep the panel awake', async ({
  page,
  signIn,
  text,
}) => {
  await page.clock.install();
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  await openDetails(page, 'Floor lamp');
  const dialog = page.getByRole('dialog', { name: 'Floor lamp' });
  const clock = page.getByRole('button', { name: panelText('screenSaverWake') });
  for (const isOn of [true, false]) {
    await page.clock.fastForward(FIVE_MINUTES - 1000);
    await dialog.getByRole('switch').click();
    await expect(dialog.getByRole('switch')).toBeChecked({ checked: isOn });
  }
  await page.clock.fastForward(FIVE_MINUTES);
  await page.clock.fastForward(1000);
  await expect(dialog).toHaveCount(0);
  await expect(clock).toBeVisible();
});
