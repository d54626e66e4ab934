import type { Locator, Page } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import { button } from './button.ts';
import { card, commandsTo, surface } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true, language: 'fa' });

// Devices of the seeded home, by their registration's key.
const FLOOR_LAMP = 1;
const BEDROOM_HEATING = 14;

/** Goes there with the Tab key alone, from where the focus is. What has the focus must be in sight. */
async function tabTo(page: Page, control: Locator, key: 'Tab' | 'Shift+Tab' = 'Tab') {
  await expect(control).toBeVisible();
  for (let steps = 0; steps < 100; steps += 1) {
    if (await control.evaluate((element) => element === document.activeElement)) return;
    await page.keyboard.press(key);
    await expect.poll(() => page.evaluate(whatIsCovered)).toBeNull();
  }
  throw new Error(`No way leads to ${control.toString()}`);
}

/** Runs in the page: what has the focus, unless people can see it. */
function whatIsCovered(): string | null {
  const control = document.activeElement;
  if (!control || control === document.body) return null;
  const { left, top, width, height } = control.getBoundingClientRect();
  const above = document
    .elementsFromPoint(left + width / 2, top + height / 2)
    .find((element) => getComputedStyle(element).pointerEvents !== 'none');
  const isSeen = above && (control.contains(above) || above.contains(control));
  return isSeen ? null : control.outerHTML.slice(0, 200);
}

async function press(page: Page, control: Locator, key = 'Enter') {
  await tabTo(page, control);
  await page.keyboard.press(key);
}

test('who has no mouse signs in, switches, heats, makes a scene, moves a room and signs out', async ({
  page,
  cloud,
  text,
}) => {
  test.setTimeout(90_000);
  await page.goto('/');
  await press(page, button(page, text('auth.signIn')));
  await expect(page.getByRole('heading', { level: 1 })).toBeFocused();
  await tabTo(page, page.getByRole('textbox', { name: text('form.phoneNumber') }));
  await page.keyboard.type('7700900101');
  await tabTo(page, page.getByRole('textbox', { name: text('form.password') }));
  await page.keyboard.type('owner-pass');
  await page.keyboard.press('Enter');
  await press(page, button(page, text('intro.skip')));
  await press(page, button(page, text('intro.done')));

  // A lamp. Its switch keeps the focus while it waits, and says how it went.
  await press(page, page.getByRole('tab', { name: text('home.viewDevices') }));
  await expect(surface(page, 'Floor lamp')).toHaveAccessibleName(
    `${named('Floor lamp')}, ${text('public.online')}`,
  );
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await press(page, lamp, ' ');
  await expect(lamp).toBeChecked();
  await expect(lamp).toBeFocused();
  await cloud.device(FLOOR_LAMP, { silent: 'all' });
  await page.keyboard.press(' ');
  const spoken = page.getByRole('status');
  await expect(
    spoken.getByText(`${named('Floor lamp')}, ${text('home.commandPending')}`),
  ).toBeAttached();
  await expect(
    spoken.getByText(`${named('Floor lamp')}, ${text('home.commandTimedOut')}`),
  ).toBeAttached({ timeout: 10_000 });
  await expect(lamp).toBeFocused();
  await expect(lamp).toHaveAccessibleName(new RegExp(text('home.commandTimedOut')));

  // Three degrees more, with three presses of one key.
  await cloud.device(BEDROOM_HEATING, { data: { 0: { dtemp: 21 } } });
  const climate = page.getByRole('button', { name: new RegExp(`^${text('home.filterClimate')}`) });
  await tabTo(page, climate, 'Shift+Tab');
  await page.keyboard.press('Enter');
  await press(page, surface(page, 'Bedroom heating'));
  const heating = page.getByRole('dialog', { name: named('Bedroom heating') });
  const warmer = heating.getByRole('button', { name: text('home.thermostatIncreaseTarget') });
  await tabTo(page, warmer);
  for (const step of [1, 2, 3]) {
    await page.keyboard.press('Enter');
    await expect(heating.getByText(`${localizeDigits(21 + step)} °C`)).toBeVisible();
    await expect(warmer).toBeFocused();
    await expect(warmer).toBeEnabled();
  }
  await expect
    .poll(async () => (await commandsTo(cloud, BEDROOM_HEATING)).at(-1))
    .toEqual([0, { dtemp: 24 }]);
  await page.keyboard.press('Escape');
  await expect(surface(page, 'Bedroom heating')).toBeFocused();

  // A scene: at half past six the lamp goes on.
  await press(page, page.getByRole('tab', { name: text('scenes.sceneScreen') }));
  await expect(page).toHaveTitle(new RegExp(text('scenes.sceneScreen')));
  const create = button(page, text('scenes.sceneCreate'));
  // Back through all the scenes, none of whose buttons may hide under what floats above them.
  await tabTo(page, page.getByRole('switch').first(), 'Shift+Tab');
  await press(page, create);
  await expect(page.getByRole('heading', { level: 1 })).toBeFocused();
  await tabTo(page, page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }));
  await page.keyboard.type('غروب');
  await press(page, button(page, text('sceneBuilder.addTrigger')));
  await press(page, page.getByRole('menuitem', { name: text('sceneBuilder.kindTime') }));
  await press(page, button(page, text('sceneBuilder.done')));
  await press(page, button(page, text('sceneBuilder.addAction')));
  await press(page, page.getByRole('menuitem', { name: new RegExp(named('Floor lamp')) }));
  await press(
    page,
    page.getByRole('radio', { name: text('triggerGuide.opt.on'), exact: true }),
    ' ',
  );
  await press(page, button(page, text('public.accept')));
  await press(page, button(page, text('sceneBuilder.save')));
  await expect(page.getByText(text('sceneBuilder.sceneSaved'), { exact: true })).toBeVisible();
  await expect(create).toBeFocused();

  // A room goes one place down.
  await press(page, page.getByRole('tab', { name: text('app.home'), exact: true }));
  const rooms = page.getByRole('tab', { name: text('home.viewZones') });
  await tabTo(page, rooms, 'Shift+Tab');
  await page.keyboard.press('Enter');
  const names = () =>
    page.getByRole('listitem').evaluateAll((all) => all.map((room) => room.ariaLabel));
  const [first = '', second = ''] = await names();
  const move = button(page, `${text('home.zoneActionsTitle')}: ${first}`);
  await press(page, move);
  await press(page, page.getByRole('menuitem', { name: text('home.moveZoneLater') }));
  await expect.poll(async () => (await names()).slice(0, 2)).toEqual([second, first]);
  await expect(move).toBeFocused();
  const place = text('home.placeOf', { place: localizeDigits(2), count: localizeDigits(5) });
  await expect(spoken.getByText(place)).toBeAttached();

  // The way back from a room ends at that room.
  const kitchen = page
    .getByRole('listitem', { name: named('Kitchen') })
    .getByRole('button')
    .first();
  await tabTo(page, kitchen, 'Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: named('Kitchen') })).toBeFocused();
  await tabTo(page, button(page, text('public.back')), 'Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(kitchen).toBeFocused();

  await press(page, page.getByRole('tab', { name: text('app.account') }));
  await tabTo(page, button(page, text('account.logout')), 'Shift+Tab');
  await page.keyboard.press('Enter');
  await press(page, button(page, text('public.accept')));
  await expect(button(page, text('auth.signIn'))).toBeVisible();
});
