import type { Locator, Page } from '@playwright/test';
import { findBarriers } from './accessibility.ts';
import { card, commandsTo, openDetails, sentTo } from './deviceCards.ts';
import { moveToWorkshop } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });

// Devices of the seeded home, by their registration's key.
const FLOOR_LAMP = 1;
const CEILING_LIGHT = 2;
const WALL_LIGHTS = 3;
const TERRACE_LIGHTS = 4;
const KITCHEN_LIGHT = 13;

const lampOf = (page: Page, name: string, at = 0) => card(page, name).getByRole('switch').nth(at);

const showView = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** The filter with this name, which goes on with the number of devices. */
const chip = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}(?!\\p{L})`, 'u') });

async function switchOn(lamp: Locator): Promise<void> {
  await lamp.click();
  await expect(lamp).toBeChecked();
}

test.describe('in the devices view', () => {
  test.beforeEach(async ({ page, signIn, text }) => {
    await signIn();
    await showView(page, text('home.viewDevices'));
    await expect(lampOf(page, 'Floor lamp')).toBeEnabled();
  });

  test('a switch answers, and no press on a control opens the card', async ({ page, cloud }) => {
    const lamp = lampOf(page, 'Floor lamp');
    const { last } = await cloud.journal();
    await lamp.click();
    await expect(lamp).toBeChecked();
    await lamp.press('Space');
    await expect(lamp).not.toBeChecked();
    expect(await commandsTo(cloud, FLOOR_LAMP, last)).toEqual([
      [0, { value: 1 }],
      [0, { value: 0 }],
    ]);

    await cloud.device(FLOOR_LAMP, { online: false });
    await expect(lamp).toBeDisabled();
    await lamp.click({ force: true });
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await openDetails(page, 'Floor lamp');
    await expect(page.getByRole('dialog', { name: named('Floor lamp') })).toBeVisible();
  });

  test('a silent device says so after 5 s, is asked for its state, and can be tried again', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    const lamp = lampOf(page, 'Ceiling light');
    await cloud.device(CEILING_LIGHT, { silent: 'commands' });
    const { last } = await cloud.journal();
    await lamp.click();
    await expect(lamp).toHaveAttribute('aria-busy', 'true');
    await picture('devices-pending');
    // The other lamp of the same device does not wait for it.
    await expect(lampOf(page, 'Ceiling light', 1)).toBeEnabled();
    // Out of sight and back: the command goes on.
    await chip(page, text('home.filterCurtains')).click();
    await expect(lamp).toHaveCount(0);
    await chip(page, text('home.filterLights')).click();
    const failure = card(page, 'Ceiling light').getByText(text('home.commandTimedOut'));
    await expect(failure).toBeVisible({ timeout: 7000 });
    await picture('devices-failed');
    expect((await sentTo(cloud, CEILING_LIGHT, last)).at(-1)).toEqual({
      command: 'get_state',
      pk: CEILING_LIGHT,
    });

    await cloud.device(CEILING_LIGHT, { silent: false });
    await lamp.click();
    await expect(lamp).toBeChecked();
    await expect(failure).toBeHidden();
  });

  test('a change by someone else shows at once, on its own card alone', async ({ page, cloud }) => {
    await expect(lampOf(page, 'Terrace lights', 3)).toBeVisible();
    // As on the wall: from the left to the right, in Persian too.
    const places = await Promise.all(
      [0, 1, 2, 3].map((at) => placeOf(lampOf(page, 'Terrace lights', at))),
    );
    expect(places).toEqual(places.toSorted((a, b) => a.x - b.x));
    const changed = await page.evaluateHandle(() => {
      const names = new Set<string | null | undefined>();
      new MutationObserver((changes) => {
        for (const { target } of changes) {
          const element = target instanceof Element ? target : target.parentElement;
          names.add(element?.closest('[role=group]')?.getAttribute('aria-label'));
        }
      }).observe(document.body, { attributes: true, childList: true, subtree: true });
      return names;
    });
    await cloud.device(WALL_LIGHTS, { data: { 1: { value: 1 } } });
    await expect(lampOf(page, 'Wall lights', 1)).toBeChecked();
    await expect(lampOf(page, 'Wall lights', 0)).not.toBeChecked();
    expect(await changed.evaluate((names) => [...names])).toEqual([named('Wall lights')]);
  });

  test('what happened without a connection shows after it is back', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await cloud.acceptSockets({ refuse: true });
    await cloud.closeSockets(1006);
    await expect(page.getByText(text('home.connectionOffline'))).toBeVisible();
    await lampOf(page, 'Ceiling light').click();
    const failure = card(page, 'Ceiling light').getByText(text('error.serverLoss'));
    await expect(failure).toBeVisible();
    await cloud.device(FLOOR_LAMP, { data: { 0: { value: 1 } } });
    await expect(lampOf(page, 'Floor lamp')).not.toBeChecked();
    await picture('devices-not-connected');
    await cloud.acceptSockets();
    await expect(lampOf(page, 'Floor lamp')).toBeChecked({ timeout: 15_000 });
    await expect(failure).toBeHidden();
  });

  test('a device that needs an update takes no commands until it has it', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await chip(page, text('home.filterLights')).click();
    const lamp = lampOf(page, 'Kitchen light');
    await lamp.scrollIntoViewIfNeeded();
    await expect(lamp).toBeDisabled();
    await expect(
      card(page, 'Kitchen light').getByText(text('firmwarePolicy.required')),
    ).toBeVisible();
    await openDetails(page, 'Kitchen light');
    await picture('device-needs-update');
    await page
      .getByRole('dialog')
      .getByRole('button', { name: text('firmwarePolicy.update') })
      .click();

    await expect(page.getByRole('dialog')).toHaveCount(0);
    await cloud.firmware(KITCHEN_LIGHT, {
      steps: [
        { afterMs: 100, state: '40%' },
        { afterMs: 600, state: '90%' },
        { afterMs: 1200, state: 'FINISH' },
      ],
    });
    await page.getByRole('button', { name: text('firmwarePolicy.update') }).click();
    await expect(page.getByText(/(40|۴۰)/)).toBeVisible();
    await picture('device-updating');
    await expect(page.getByText(text('home.update.uptodateTitle'))).toBeVisible();

    await page.goBack();
    await expect(lamp).toBeInViewport();
    await switchOn(lamp);
  });

  test('an update goes on when its page is left, and the card says so', async ({
    page,
    cloud,
    text,
  }) => {
    await chip(page, text('home.filterLights')).click();
    await card(page, 'Kitchen light').scrollIntoViewIfNeeded();
    await openDetails(page, 'Kitchen light');
    const update = page.getByRole('button', { name: text('firmwarePolicy.update') });
    await page
      .getByRole('dialog')
      .getByRole('button', { name: text('firmwarePolicy.update') })
      .click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    // Also as the first page that is shown it asks for the releases.
    await page.reload();
    await expect(page.getByText(text('home.update.versionsTitle'))).toBeVisible();
    await cloud.firmware(KITCHEN_LIGHT, { steps: [{ afterMs: 100, state: '40%' }] });
    await update.click();
    await expect(page.getByText(/(40|۴۰)/)).toBeVisible();
    await page.goBack();
    await showView(page, text('home.viewDevices'));
    await chip(page, text('home.filterLights')).click();
    await expect(
      card(page, 'Kitchen light').getByText(text('firmwarePolicy.updating')),
    ).toBeVisible();
    await openDetails(page, 'Kitchen light');
    await expect(page.getByRole('dialog').getByText(text('firmwarePolicy.updating'))).toBeVisible();
    await expect(update).toHaveCount(0);
  });

  test('a press while the home is read again waits for it, and is sent once afterwards', async ({
    page,
    cloud,
    text,
  }) => {
    const release = await cloud.rule({ path: 'family/deep/1', hold: true });
    const { last } = await cloud.journal();
    await showView(page, text('home.viewZones'));
    await room(page, 'Living room').click();
    const lamp = lampOf(page, 'Floor lamp');
    await lamp.click();
    await expect(lamp).toHaveAttribute('aria-busy', 'true');
    const commands = () => commandsTo(cloud, FLOOR_LAMP, last);
    expect(await commands()).toEqual([]);
    await release();
    await expect(lamp).toBeChecked();
    expect(await commands()).toHaveLength(1);
  });

  test('the filters show what the home has, room by room', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await expect(chip(page, text('home.filterAll'))).toBeInViewport({ ratio: 1 });
    await chip(page, text('home.filterOutlets')).click();
    await expect(page.getByRole('heading', { level: 2 })).toHaveText([named('Kitchen')]);
    await expect(lampOf(page, 'Kettle plug')).toBeVisible();
    await expect(lampOf(page, 'Floor lamp')).toHaveCount(0);
    await picture('devices-outlets');
    await chip(page, text('home.filterAll')).click();
    await expect(lampOf(page, 'Floor lamp')).toBeVisible();

    // A pull reads the home again, with what was added to it meanwhile.
    const { last } = await cloud.journal();
    await page.mouse.move(200, 400);
    await page.mouse.down();
    await page.mouse.move(200, 700, { steps: 8 });
    await page.mouse.up();
    await expect
      .poll(async () => (await cloud.journal(last)).entries.map((entry) => entry.path))
      .toContain('family/deep/1');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });

  test('the menu leads to a deletion that is asked for and done', async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    const more = card(page, 'Floor lamp').getByRole('button', {
      name: text('home.deviceActionsTitle'),
    });
    await more.press('Enter');
    const entry = page.getByRole('menuitem', { name: text('home.deviceDelete') });
    await expect(entry).toBeVisible();
    await picture('device-menu');
    await page.keyboard.press('Escape');
    await expect(more).toBeFocused();
    await more.press('Enter');
    const question = page.getByRole('dialog', { name: text('confirm.deleteDeviceTitle') });
    await entry.click();
    await question.getByRole('button', { name: text('public.cancel') }).click();
    await expect(lampOf(page, 'Floor lamp')).toBeVisible();
    // The menu has gone with the entry that asked: the focus returns to the button of the menu.
    await expect(more).toBeFocused();

    const restore = await cloud.rule({
      path: `registration/${FLOOR_LAMP}`,
      method: 'DELETE',
      status: 500,
    });
    await more.click();
    await entry.click();
    await question.getByRole('button', { name: text('public.accept') }).click();
    await expect(
      page.getByRole('dialog').getByText(text('requestState.errorMessage')),
    ).toBeVisible();
    await picture('device-menu-failed');
    await restore();
    await page.getByRole('button', { name: text('public.tryAgain') }).click();
    await entry.click();
    await question.getByRole('button', { name: text('public.accept') }).click();
    await expect(page.getByText(text('home.voice.statusSuccess'))).toBeVisible();
    await expect(page.getByRole('tab', { name: text('home.viewDevices') })).toBeVisible();
    await expect(lampOf(page, 'Ceiling light')).toBeVisible();
    await expect(lampOf(page, 'Floor lamp')).toHaveCount(0);
  });
});

test('who may only look cannot press, and is told why', async ({ page, signIn, text, picture }) => {
  await signIn('member');
  await room(page, 'Kitchen').click();
  const plug = lampOf(page, 'Kettle plug');
  await expect(plug).toBeDisabled();
  await expect(card(page, 'Kettle plug').getByText(text('access.view'))).toBeVisible();
  await expect(card(page, 'Kettle plug').getByRole('button')).toHaveCount(1);
  await picture('devices-view-only');
});

test('the floor plan shows what is on, and switches it', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await cloud.device(TERRACE_LIGHTS, { data: { 0: { value: 1 } } });
  await signIn();
  await showView(page, text('home.viewFloorPlan'));
  const marker = page.getByRole('button', { name: named('Floor lamp') });
  const start = await placeOf(marker);
  await picture('floor-plan');

  await page.mouse.move(start.x + 60, start.y + 120);
  await page.mouse.wheel(0, -300);
  await expect.poll(async () => (await placeOf(marker)).width).toBeGreaterThan(start.width * 1.1);
  await page.mouse.down();
  await page.mouse.move(start.x + 20, start.y + 100, { steps: 5 });
  await page.mouse.up();
  // A drag that ends on a marker does not open it.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.getByRole('button', { name: text('home.resetView') }).click();
  await expect.poll(() => placeOf(marker)).toEqual(start);

  await marker.click();
  const lamp = page.getByRole('dialog', { name: named('Floor lamp') }).getByRole('switch');
  await lamp.click();
  await expect(lamp).toBeChecked();
  await picture('floor-plan-lamp');

  await page.keyboard.press('Escape');
  await moveToWorkshop(page);
  await expect(page.getByRole('tab', { name: text('home.viewDevices') })).toBeVisible();
  await expect(page.getByRole('tab', { name: text('home.viewFloorPlan') })).toHaveCount(0);
});

for (const colorScheme of ['light', 'dark'] as const) {
  test(`nothing bars the way to a device in ${colorScheme} colours`, async ({
    page,
    signIn,
    cloud,
    text,
  }) => {
    await page.emulateMedia({ colorScheme });
    await cloud.device(TERRACE_LIGHTS, { data: { 0: { value: 1 } } });
    await signIn();
    await showView(page, text('home.viewDevices'));
    await expect(lampOf(page, 'Terrace lights')).toBeChecked();
    expect(await findBarriers(page)).toEqual([]);
    await openDetails(page, 'Terrace lights');
    await expect(
      page.getByRole('dialog').getByRole('button', { name: text('public.close') }),
    ).toBeInViewport({ ratio: 1 });
    expect(await findBarriers(page)).toEqual([]);
    await page.keyboard.press('Escape');
    await showView(page, text('home.viewFloorPlan'));
    await expect(page.getByRole('button', { name: named('Floor lamp') })).toBeVisible();
    expect(await findBarriers(page)).toEqual([]);
  });
}

function room(page: Page, name: string): Locator {
  return page
    .getByRole('listitem', { name: new RegExp(named(name)) })
    .getByRole('button')
    .first();
}

async function placeOf(marker: Locator) {
  const box = await marker.boundingBox();
  if (!box) throw new Error('The marker is not drawn.');
  return box;
}
