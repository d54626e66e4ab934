import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { moveToWorkshop } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { editScene, openBuilder } from './sceneSteps.ts';

test.use({ ownHomes: true });
// A long way, with one form after the other.
test.slow();

const SCENE = 'همه چیز';

async function nameNewScene(page: Page, text: Translate) {
  await openBuilder(page, text);
  await page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') }).fill(SCENE);
}

/** Takes what the form of a device offers first, unless a choice is named. */
async function addAction(page: Page, text: Translate, device: string, ...choices: string[]) {
  await button(page, text('sceneBuilder.addAction')).click();
  await page.getByRole('menuitem', { name: new RegExp(named(device)) }).click();
  const sheet = page.getByRole('dialog');
  for (const name of choices) await sheet.getByRole('radio', { name }).first().click();
  await button(sheet, text('public.accept')).click();
  await expect(sheet).toHaveCount(0);
}

/** Whatever a device offers first starts the scene. */
async function addTrigger(page: Page, text: Translate, device: string) {
  await button(page, text('sceneBuilder.addTrigger')).click();
  await page.getByRole('menuitem', { name: text('sceneBuilder.kindDeviceState') }).click();
  await page.getByRole('menuitem', { name: new RegExp(named(device)) }).click();
  const sheet = page.getByRole('dialog');
  await button(sheet, text('public.accept')).click();
  await expect(sheet).toHaveCount(0);
}

/** What the rows of the scene say about these devices, in their order. */
async function rowsOf(page: Page, devices: readonly string[]): Promise<(string | null)[]> {
  const rows = page.getByRole('button', { name: new RegExp(`^(${devices.map(named).join('|')})`) });
  await expect(rows).toHaveCount(devices.length);
  return rows.evaluateAll((all) => all.map((row) => row.getAttribute('aria-label')));
}

async function saveAndReopen(page: Page, text: Translate) {
  await button(page, text('sceneBuilder.save')).click();
  await editScene(page, text, SCENE);
}

test('what each kind of device does is stored, and read back in the same words', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await nameNewScene(page, text);
  const on = text('triggerGuide.opt.on');
  const actions: [device: string, ...choices: string[]][] = [
    ['Kettle plug', on],
    ['Kitchen cooler', on],
    ['Bedroom heating', text('actionGuide.thermModeHeat')],
    ['Wardrobe curtain'],
    ['Shelf lighting'],
    ['Baby monitor'],
    ['Reading lamp'],
    ['Boiler', on],
    ['Towel dryer', text('triggerGuide.opt.lvl2')],
    ['Bathroom window'],
  ];
  for (const action of actions) await addAction(page, text, ...action);
  await addTrigger(page, text, 'Fridge plug');
  const devices = ['Fridge plug', ...actions.map(([device]) => device)];
  const words = await rowsOf(page, devices);
  await picture('scene-actions');
  await saveAndReopen(page, text);
  expect(await rowsOf(page, devices)).toEqual(words);
});

test('so it is with the devices of a plant and a hotel', async ({
  page,
  signIn,
  text,
  cloud,
  picture,
}) => {
  await signIn();
  await moveToWorkshop(page);
  await nameNewScene(page, text);
  await addAction(page, text, 'Air conditioner remote', text('home.irMenu'));
  await addAction(page, text, 'Guest suite');
  await addAction(page, text, 'Shop shutters', text('soravel.up'));
  await addAction(page, text, 'Front door');
  await addTrigger(page, text, 'Workbench plug');
  const devices = [
    'Workbench plug',
    'Air conditioner remote',
    'Guest suite',
    'Shop shutters',
    'Front door',
  ];
  const words = await rowsOf(page, devices);
  await picture('scene-special-actions');
  await saveAndReopen(page, text);
  expect(await rowsOf(page, devices)).toEqual(words);
  const { entries } = await cloud.journal();
  const created = entries.find(({ path }) => path === 'v1/scene/create');
  expect(JSON.stringify(created?.body)).toContain('"action":"ring"');
});

test('a form that cannot be drawn leaves the scene alone, and can be tried again', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await page.addInitScript(`
    const { setAttribute } = Element.prototype;
    Element.prototype.setAttribute = function (name, value) {
      if (window.isBroken && value === 'slider') throw new Error('No sliders');
      return setAttribute.call(this, name, value);
    };
  `);
  await signIn();
  await nameNewScene(page, text);
  await page.evaluate('window.isBroken = true');
  await button(page, text('sceneBuilder.addAction')).click();
  await page.getByRole('menuitem', { name: new RegExp(named('Reading lamp')) }).click();
  const sheet = page.getByRole('dialog');
  await expect(sheet.getByText(text('requestState.partTitle'))).toBeVisible();
  await picture('scene-form-failed');
  await page.evaluate('window.isBroken = false');
  await button(sheet, text('public.tryAgain')).click();
  await button(sheet, text('public.accept')).click();
  await expect(sheet).toHaveCount(0);
  await expect(page.getByRole('textbox', { name: text('sceneBuilder.nameLabel') })).toHaveValue(
    SCENE,
  );
});

test('a light whose brightness an older app has not stored can be set to the brightest', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
}) => {
  const { results } = Object(await elsewhere('owner', 'GET', 'v1/scene/list/1'));
  const [, , shelf] = results.find(({ pk }: { pk: number }) => pk === 1).actions;
  const data = { red: 255, green: 150, blue: 60 };
  await elsewhere('owner', 'POST', 'v1/scene/create', {
    family: 1,
    name: SCENE,
    description: '',
    list_index: 0,
    active: false,
    moments: [],
    conditions: [],
    actions: [{ ...shelf, data }],
  });
  await signIn();
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await editScene(page, text, SCENE);
  await button(page, new RegExp(`^${named('Shelf lighting')}`)).click();
  const sheet = page.getByRole('dialog');
  await expect(sheet.getByText(new RegExp(text('sceneBuilder.notChosen')))).toBeVisible();
  await sheet.getByRole('slider', { name: text('home.rgbBrightness') }).press('End');
  await expect(sheet.getByText(new RegExp(text('sceneBuilder.notChosen')))).toBeHidden();
  await button(sheet, text('public.accept')).click();
  await button(page, text('sceneBuilder.save')).click();
  await expect(page.getByText(text('sceneBuilder.sceneSaved'))).toBeVisible();
  const { entries } = await cloud.journal();
  const saved = entries.find(({ method }) => method === 'PUT');
  expect(saved?.body).toMatchObject({ add_actions: [{ data: { ...data, brightness: 100 } }] });
});

interface StoredScene {
  name: string;
  moments: object[];
  conditions: object[];
  actions: object[];
}

/** Opens the form of each part of the scene, accepts it as it is, and saves. */
async function acceptAll(page: Page, text: Translate, scene: StoredScene) {
  await editScene(page, text, scene.name);
  const count = scene.moments.length + scene.conditions.length + scene.actions.length;
  const removals = page.getByRole('button', { name: new RegExp(`^${text('public.delete')}: `) });
  await expect(removals).toHaveCount(count);
  const sheet = page.getByRole('dialog');
  const accept = new RegExp(`^(${text('public.accept')}|${text('sceneBuilder.done')})$`);
  for (let at = 0; at < count; at += 1) {
    await removals.nth(at).locator('xpath=preceding-sibling::*').click();
    await sheet.getByRole('button', { name: accept }).click();
    await expect(sheet).toHaveCount(0);
  }
  await button(page, text('sceneBuilder.save')).click();
  await expect(removals).toHaveCount(0);
}

for (const [home, pages] of [
  ['Lake House', [1, 2]],
  ['Workshop', [1]],
] as const) {
  test(`whoever only looks at the scenes of "${home}" and accepts leaves them as they were`, async ({
    page,
    signIn,
    text,
    elsewhere,
  }) => {
    const read = async () => {
      const scenes: StoredScene[] = [];
      for (const number of pages) {
        const address = `v1/scene/list/${home === 'Workshop' ? 2 : 1}?page=${number}`;
        scenes.push(...Object(await elsewhere('owner', 'GET', address)).results);
      }
      return scenes;
    };
    const withoutIds = (scenes: StoredScene[]) =>
      JSON.parse(JSON.stringify(scenes, (key, value) => (key === 'pk' ? undefined : value)));
    const before = await read();
    await signIn();
    if (home === 'Workshop') {
      await moveToWorkshop(page);
    }
    await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
    for (const scene of before) await acceptAll(page, text, scene);
    expect(withoutIds(await read())).toEqual(withoutIds(before));
  });
}
