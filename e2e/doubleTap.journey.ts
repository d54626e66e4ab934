import type { Locator, Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { doneSince } from './cloudControls.ts';
import { card } from './deviceCards.ts';
import { moveToWorkshop, openDevice } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { editScene, openBuilder } from './sceneSteps.ts';
import { type Pointer, SETTLED, tapAtOnce } from './taps.ts';

test.use({ ownHomes: true, hasTouch: true });

/** Milliseconds between the two taps. */
const GAPS = [80, 200, 350, 450];
const POINTERS: readonly Pointer[] = ['mouse', 'touch'];

const entry = (page: Page, name: string | RegExp) => page.getByRole('menuitem', { name });

async function openCurtains(page: Page, text: Translate): Promise<Locator> {
  await moveToWorkshop(page);
  const dialog = await openDevice(page, text, 'Shop shutters');
  await button(dialog, new RegExp(text('soravel.allCurtains'))).click();
  return button(dialog, new RegExp(`^${text('soravel.up')}`));
}

const lamp = (page: Page) => card(page, 'Floor lamp').getByRole('switch');

/** With the first tap on a place the page moves, as with a keyboard that comes: the control lies there then. */
async function comesUnder(place: Locator, control: Locator): Promise<Locator> {
  const [there, here] = [await place.boundingBox(), await control.boundingBox()];
  if (!there || !here) throw new Error('Not both are drawn.');
  const middle = (box: typeof there) => [box.x + box.width / 2, box.y + box.height / 2] as const;
  const [[x, y], [fromX, fromY]] = [middle(there), middle(here)];
  await place.evaluate(
    (element, way) => {
      const move = () => {
        document.body.style.translate = way;
      };
      element.addEventListener('click', move, { once: true });
    },
    `${x - fromX}px ${y - fromY}px`,
  );
  return place;
}

/** Each ends where the first tap opens or closes something above others, or moves them. */
const WAYS: Record<string, (page: Page, text: Translate) => Promise<Locator>> = {
  'a room': (page) =>
    Promise.resolve(page.getByRole('listitem').nth(2).getByRole('button').first()),
  'the menu of a room': (page) =>
    Promise.resolve(page.getByRole('listitem').nth(2).getByRole('button').nth(1)),
  'the place beside a menu': async (page) => {
    await page.getByRole('listitem').first().getByRole('button').nth(1).click();
    return page.getByRole('dialog');
  },
  'another home': async (page) => {
    await button(page, named('Lake House')).click();
    return page.getByRole('radio', { name: named('Workshop') });
  },
  'the deletion of a home': async (page, text) => {
    await button(page, text('home.familySetting')).click();
    await button(page, text('accessibility.moreOptions')).click();
    return entry(page, text('confirm.deleteFamilyTitle'));
  },
  'the way back from a screen': async (page, text) => {
    await page.getByRole('listitem').first().click();
    await button(page, text('home.zoneInfo')).click();
    await expect(page.getByRole('textbox')).toBeVisible();
    return button(page, text('public.back'));
  },
  'the cross of a device': async (page, text) =>
    button(await openDevice(page, text, 'Terrace lights'), text('public.close')),
  'up for all curtains': openCurtains,
  'the start of a set-up': async (page, text) => {
    await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
    await button(page, text('accessibility.openCategory', { name: named('Lighting') })).click();
    await button(
      page,
      text('accessibility.openProduct', { name: named('One-gang switch') }),
    ).click();
    return button(page, text('products.addDevice'));
  },
  'what a device does in a scene': async (page, text) => {
    await openBuilder(page, text);
    await button(page, text('sceneBuilder.addAction')).click();
    await entry(page, new RegExp(named('Floor lamp'))).click();
    return button(page, text('public.accept'));
  },
  'the time of a scene that is being changed': async (page, text) => {
    await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
    await editScene(page, text, 'Good morning');
    await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill('صبح');
    await button(page, new RegExp(`^${text('sceneBuilder.kindTime')}`)).click();
    return button(page, text('sceneBuilder.done'));
  },
  'a text field': async (page, text) => {
    await page.getByRole('listitem').first().click();
    await button(page, text('home.zoneInfo')).click();
    await page.getByRole('textbox').fill('انباری');
    await page.getByRole('textbox').blur();
    return comesUnder(page.getByRole('textbox'), button(page, text('public.save')));
  },
  'the bare page': async (page, text) => {
    await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
    return comesUnder(page.getByRole('heading').first(), lamp(page));
  },
  'a window that is closing': async (page, text) => {
    const dialog = await openDevice(page, text, 'Terrace lights');
    const title = dialog.getByRole('heading').first();
    await title.evaluate((element) => {
      const escape = new KeyboardEvent('keyup', { key: 'Escape', bubbles: true });
      element.addEventListener('pointerdown', () => element.dispatchEvent(escape), { once: true });
    });
    return comesUnder(title, lamp(page));
  },
};

/** What stands on the screen, by its headings and dialogs. */
const shown = async (page: Page): Promise<string[]> => [
  new URL(page.url()).pathname,
  ...(await page
    .locator('[aria-modal=true]')
    .evaluateAll((dialogs) => dialogs.map((dialog) => dialog.getAttribute('aria-label') ?? ''))),
  ...(await page.getByRole('heading').allTextContents()),
];

/** Milliseconds that a busy machine may need for what one tap brings. */
const PATIENCE = 3000;

/** Waits until the screen is as it should be, and then for what else may come. */
async function settle(page: Page, isThere: (now: string[]) => boolean): Promise<string[]> {
  const end = Date.now() + PATIENCE;
  while (Date.now() < end && !isThere(await shown(page))) await page.waitForTimeout(50);
  await page.waitForTimeout(SETTLED);
  return shown(page);
}

Object.entries(WAYS).forEach(([name, way], row) => {
  test(`two quick taps do what one does: ${name}`, async ({ page, cloud, signIn, text }) => {
    test.slow();
    await signIn();
    async function after(wanted: string[] | null, pointer: Pointer, ...gaps: number[]) {
      // Forgets which home was open, and on which view.
      await page.evaluate(() => localStorage.clear());
      await page.goto('/');
      const control = await way(page, text);
      const { last } = await cloud.journal();
      const before = String(await shown(page));
      await tapAtOnce(page, control, pointer, gaps);
      const now = await settle(page, (screen) =>
        wanted ? String(screen) === String(wanted) : String(screen) !== before,
      );
      return { shown: now, done: await doneSince(cloud, last) };
    }
    const once = await after(null, 'mouse');
    for (const [turn, gap] of GAPS.entries()) {
      // The next row takes the others: a finger where this one takes the mouse.
      const pointer = POINTERS[(row + turn) % 2]!;
      expect(await after(once.shown, pointer, gap), `${pointer}, ${gap} ms`).toEqual(once);
    }
  });
});

test('two quick taps on the way back go one step back, also under one header', async ({
  page,
  text,
}) => {
  await page.goto('/recover-password');
  const number = page.getByRole('textbox', { name: text('form.phoneNumber') });
  await number.fill('7700900101');
  await button(page, text('auth.continueAction')).click();
  await expect(page.getByRole('textbox', { name: text('auth.verifyTitle') })).toBeVisible();
  await tapAtOnce(page, button(page, text('public.back')).first(), 'touch', [200]);
  await page.waitForTimeout(SETTLED);
  await expect(number).toHaveValue('7700900101');
});

test('a key that is held down presses once', async ({ page, signIn, text }) => {
  await signIn();
  await button(page, text('home.familySetting')).click();
  await button(page, text('accessibility.moreOptions')).focus();
  // A held key: after the first press the keyboard repeats it by itself.
  for (let times = 0; times < 10; times += 1) {
    await page.keyboard.down('Enter');
    await page.waitForTimeout(50);
  }
  await page.keyboard.up('Enter');
  await page.waitForTimeout(SETTLED);
  await expect(entry(page, text('confirm.deleteFamilyTitle'))).toBeVisible();
});

test('five neighbouring switches obey as fast as they are pressed', async ({
  page,
  cloud,
  signIn,
  text,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const switches = page.getByRole('switch');
  await switches.nth(4).click({ trial: true });
  const places = await switches.evaluateAll((all) =>
    all.slice(0, 5).map((each) => {
      const { left, top, width, height } = each.getBoundingClientRect();
      return [left + width / 2, top + height / 2] as const;
    }),
  );
  const { last } = await cloud.journal();
  for (const [x, y] of places) await page.mouse.click(x, y);
  await expect.poll(() => doneSince(cloud, last)).toHaveLength(5);
});

test('steady taps on the way back lead out of the set-up of a device', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
  await button(page, text('accessibility.openCategory', { name: named('Lighting') })).click();
  await button(page, text('accessibility.openProduct', { name: named('One-gang switch') })).click();
  await button(page, text('products.addDevice')).click();
  await button(page, text('products.blinkingAndAccept')).click();
  await expect(button(page, text('products.selectNetworkPrompt'))).toBeVisible();
  await tapAtOnce(page, button(page, text('public.back')).last(), 'touch', Array(10).fill(340));
  await expect(page).toHaveURL(/products$/);
});
