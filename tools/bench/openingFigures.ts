import type { Locator, Page } from '@playwright/test';
import { createCloudControls } from '../../e2e/cloudControls.ts';
import { signIn } from '../../e2e/session.ts';
import '../appImports.ts';
import { onFreshPage, type Bench, type Figure } from './page.ts';
import { pressUntilShown } from './presses.ts';

const { t } = (await import('../../src/i18n/i18n.ts')).i18n;

const SLOWDOWN = 4;
const ROUNDS = 3;
/** Milliseconds without a new script after which the app has fetched all of them. */
const ALL_FETCHED = 1500;
/** Milliseconds that someone looks at a screen before the next press. */
const LOOK = 1000;

type Opening = readonly [
  screen: string,
  press: (page: Page) => Locator,
  /** XPath of what people came for, or of the title where the service must answer first. */
  shows: string,
];

const pressable =
  (role: 'button' | 'menuitem' | 'tab') => (name: string | RegExp) => (page: Page) =>
    page.getByRole(role, { name, exact: true }).first();
const button = pressable('button');
const entry = pressable('menuitem');
const tab = pressable('tab');

const a = (role: string) => `//*[@role="${role}"]`;
/** A mark of direction may lead the label, and the state follow it. */
const labelled = (label: string) => `//*[contains(@aria-label, "${label}")]`;
const beginning = (name: string) => new RegExp(`^\u200F?${name}`);
const title = (text: string) => `//h1[.="${text}"]`;

const account: Opening = ['account', tab(t('app.account')), a('radiogroup')];
const devices: Opening = ['devices of the home', tab(t('home.viewDevices')), a('switch')];
const deviceMenu: Opening = [
  'menu of a device',
  button(t('home.deviceActionsTitle')),
  a('menuitem'),
];

/** Each begins at the rooms of the home, after a start of its own. */
const WAYS: readonly Opening[][] = [
  [
    ['scenes', tab(t('scenes.sceneScreen')), title(t('scenes.sceneScreen'))],
    ['menu of a scene', button(t('scenes.itemMenuTitle')), a('menuitem')],
    ['builder of a scene', entry(t('scenes.itemMenuEdit')), labelled(t('sceneBuilder.nameLabel'))],
  ],
  [
    ['products', tab(t('app.products')), title(t('products.headerTitle'))],
    [
      'products of a category',
      button(t('accessibility.openCategory', { name: 'Lighting' })),
      title('Lighting'),
    ],
    [
      'one product',
      button(t('accessibility.openProduct', { name: 'One-gang switch' })),
      title('One-gang switch'),
    ],
    [
      'set-up of a new device',
      button(t('products.addDevice')),
      labelled(t('products.blinkingAndAccept')),
    ],
  ],
  [account, ['profile', button(beginning('Demo Owner')), title(t('account.profileEdit'))]],
  [
    account,
    ['sessions', button(t('account.sessionManagement')), title(t('account.sessionManagement'))],
  ],
  [
    devices,
    ['dialog of a device', button(beginning('Floor lamp')), `${a('dialog')}${a('switch')}`],
  ],
  [
    devices,
    deviceMenu,
    [
      // Not the title: the device answers at once, and the app may be busy between the two.
      'settings of a device',
      entry(t('home.deviceSettings')),
      labelled(t('home.settings.panelLock')),
    ],
  ],
  [
    devices,
    deviceMenu,
    ['about a device', entry(t('home.deviceAbout')), title(t('home.deviceAbout'))],
  ],
  [['floor plan', tab(t('home.viewFloorPlan')), labelled('Floor lamp')]],
  [['a room', button(beginning('Living room')), a('switch')]],
  [
    ['settings of the home', button(t('home.familySetting')), '//input'],
    ['rights of a member', button(beginning('Demo Member')), title(t('home.accessManagement'))],
  ],
  [['choice of homes', button('Lake House'), a('radio')]],
];

/** Waits until the app, left alone, has fetched its other screens. */
async function awaitScripts(page: Page): Promise<void> {
  await page.waitForFunction(
    (rest) => {
      const scripts = performance
        .getEntriesByType('resource')
        .filter(({ name }) => name.endsWith('.js'));
      return performance.now() - (scripts.at(-1)?.startTime ?? 0) > rest;
    },
    ALL_FETCHED,
    { polling: 500, timeout: 60_000 },
  );
}

type Times = Map<string, number[]>;

async function go(page: Page, way: readonly Opening[], times: Times): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  for (const [screen, press, shows] of way) {
    const time = await pressUntilShown(page, press(page), shows);
    times.set(screen, [...(times.get(screen) ?? []), time]);
    await page.waitForTimeout(LOOK);
  }
}

/** Opens each screen. The pages wait for their scripts side by side, and do the rest one by one. */
async function openAll(bench: Bench, times: Times): Promise<void> {
  // The first home: unlike the second it has a plan, a member and scenes.
  await createCloudControls(bench.service.control ?? '').reset();
  let last = Promise.resolve();
  const inTurn = (act: () => Promise<void>) => (last = last.then(act));
  const open = (way: readonly Opening[]) =>
    onFreshPage(bench, async (page) => {
      await inTurn(async () => {
        await signIn(page, bench.service.url, 'owner');
        await page.goto(bench.service.url);
        await page.getByRole('listitem').first().waitFor();
      });
      await awaitScripts(page);
      await inTurn(() => go(page, way, times));
    });
  await Promise.all(WAYS.map(open));
}

/** The slowest first. */
let medians: [screen: string, time: number][] = [];

export const openingFigure: Figure = {
  name: `First opening of the slowest screen, processor slowed ${SLOWDOWN} times`,
  unit: 'ms',
  runs: 1,
  async measure(bench) {
    const times: Times = new Map();
    for (let round = 0; round < ROUNDS; round += 1) await openAll(bench, times);
    medians = Array.from(times, ([screen, values]): [string, number] => {
      values.sort((a, b) => a - b);
      return [screen, values[Math.floor(values.length / 2)] ?? 0];
    }).sort(([, a], [, b]) => b - a);
    return medians[0]?.[1] ?? 0;
  },
  parts: () => medians,
};
