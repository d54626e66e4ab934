import type { Page } from '@playwright/test';
import { localizeDigits, localizeNumber } from '../src/i18n/digits.ts';
import type { Translate } from '../src/i18n/i18n.ts';
import type { CloudControls } from './cloudControls.ts';
import { openDetails } from './deviceCards.ts';
import { moveToWorkshop } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { pass } from './passTime.ts';

test.use({ ownHomes: true });

const GATEWAY = 34;
const PLANT = 'Heating plant';

/** The open dialog of the gateway, and what stands in it for a datapoint. */
function plant(page: Page, text: Translate) {
  const dialog = page.getByRole('dialog', { name: named(PLANT) });
  const button = (name: string) => dialog.getByRole('button', { name });
  return {
    dialog,
    input: (point: string) =>
      dialog.getByRole('textbox', {
        name: text('modbusGateway.valueInputAccessibility', { point: named(point) }),
      }),
    write: (point: string) =>
      button(text('modbusGateway.writeAccessibility', { point: named(point) })),
    more: (point: string) =>
      button(text('modbusGateway.increaseAccessibility', { point: named(point) })),
    run: (point: string) =>
      button(text('modbusGateway.triggerAccessibility', { point: named(point) })),
    choices: (point: string) =>
      button(text('modbusGateway.openOptionsAccessibility', { point: named(point) })),
    choice: (point: string, option: string) =>
      button(
        text('modbusGateway.selectOptionAccessibility', {
          point: named(point),
          option: named(option),
        }),
      ),
    /** So many datapoints show the last word of the gateway. */
    verified: (count: number) =>
      expect(dialog.getByText(text('modbusGateway.operation_verified'))).toHaveCount(count),
  };
}

/** What the service received for datapoints since that place in its journal. */
async function writtenTo(cloud: CloudControls, since: number): Promise<unknown[]> {
  const { entries } = await cloud.journal(since);
  return entries
    .filter(({ kind }) => kind === 'received')
    .flatMap(({ body }) =>
      typeof body === 'object' && body && 'data' in body && 'index' in body ? [body.data] : [],
    );
}

test.beforeEach(async ({ page, signIn, text }) => {
  await page.clock.install();
  await signIn();
  await moveToWorkshop(page);
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  await openDetails(page, PLANT);
});

test('a plant is checked, and takes a position, a quarter step, a choice and a text', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  const { dialog, input, write, more, choices, choice, verified } = plant(page, text);
  await expect(dialog.getByText(text('modbusGateway.syncInventory'))).toBeVisible();
  await picture('gateway');
  const { last } = await cloud.journal();

  await dialog.getByRole('slider', { name: named('Mixing valve') }).press('PageUp');
  await write('Mixing valve').click();
  await verified(1);
  await more('Heating curve').click();
  await expect(input('Heating curve')).toHaveValue(localizeNumber(1.75, 2));
  await write('Heating curve').click();
  await verified(2);
  await choices('Programme').click();
  await choice('Programme', 'Night').click();
  await verified(3);

  // This text has 32 bytes, which is all that fits. The next one is longer.
  await input('Panel text').fill('موتورخانهٔ اصلی ۲');
  await expect(write('Panel text')).toBeEnabled();
  await input('Panel text').fill('موتورخانهٔ اصلی ۲۲');
  await expect(write('Panel text')).toBeDisabled();
  await expect(dialog.getByText(text('modbusGateway.invalidInput'))).toBeVisible();
  await input('Panel text').fill('Boiler room');
  await write('Panel text').click();
  await verified(4);

  const values = [45, 1.75, 'night', 'Boiler room'];
  expect(await writtenTo(cloud, last)).toMatchObject(values.map((value) => ({ value })));
});

test('a pulse goes out at once, a command after a question, and a counter with all its digits', async ({
  page,
  cloud,
  text,
}) => {
  const { dialog, input, write, run, verified } = plant(page, text);
  const { last } = await cloud.journal();
  await run('Bleed valve').click();
  await verified(1);
  const question = page.getByRole('dialog', { name: text('modbusGateway.confirmTitle') });
  await run('Restart controller').click();
  await question.getByRole('button', { name: text('public.cancel') }).click();
  await run('Restart controller').click();
  await question.getByRole('button', { name: text('public.accept') }).click();
  await verified(2);

  await input('Heat meter').fill('۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹۹');
  await write('Heat meter').click();
  await verified(3);
  await expect(dialog.getByText(localizeDigits('9'.repeat(20)))).toBeVisible();
  expect(await writtenTo(cloud, last)).toMatchObject([
    { action: 'trigger' },
    { action: 'trigger' },
    { action: 'write', value: '99999999999999999999' },
  ]);
});

test('what is wrong stands at the top, and what is old cannot be commanded', async ({
  page,
  cloud,
  text,
}) => {
  const { dialog, input } = plant(page, text);
  const valve = input('Mixing valve');
  const concern = dialog.getByRole('button', { name: new RegExp(`^${named('Flow rate')}`) });
  await expect(concern).toBeInViewport();
  await concern.click();
  const tiles = dialog.getByRole('group', { name: /[،,]/ });
  await expect(tiles.filter({ visible: true })).toHaveCount(1);
  await expect(dialog.getByText(named('Sensor does not answer'))).toBeVisible();

  const search = dialog.getByRole('textbox', { name: text('modbusGateway.searchDatapoints') });
  // The words in any order.
  await search.fill(named('Mixing valve').split(' ').toReversed().join(' '));
  await expect(valve).toBeEnabled();
  await valve.fill('60');
  await cloud.device(GATEWAY, { data: { 3: { quality: 2 } } });
  await expect(dialog.getByText(text('modbusGateway.disabledQuality'))).toBeVisible();
  await expect(valve).toBeDisabled();
  await expect(
    dialog.getByRole('group', {
      name: new RegExp(`${named('Mixing valve')}.*${localizeDigits(35)}`),
    }),
  ).toBeVisible();
  // Neither the search nor the closed dialog loses what was typed.
  await search.fill('');
  await dialog.getByRole('button', { name: text('public.close') }).click();
  await cloud.device(GATEWAY, { data: { 3: { quality: 1 } } });
  await openDetails(page, PLANT);
  await expect(valve).toHaveValue('60');
});

test('a gateway that goes offline during a write says nothing, and the app says that', async ({
  page,
  cloud,
  text,
}) => {
  const { dialog } = plant(page, text);
  const pump = dialog.getByRole('switch', { name: named('Circulation pump') });
  await expect(pump).toBeEnabled();
  await cloud.device(GATEWAY, { silent: 'commands' });
  await pump.click();
  await expect(dialog.getByText(text('modbusGateway.operation_sending'))).toBeVisible();
  await cloud.device(GATEWAY, { online: false });
  await expect(pump).toBeDisabled();
  await pass(page, 30);
  await expect(dialog.getByText(text('modbusGateway.operation_timeout'))).toBeVisible();
  await expect(dialog.getByText(text('modbusGateway.disabledDeviceOffline')).first()).toBeVisible();
  await expect(pump).toBeChecked();
});

test('a failed write keeps the draft, and a lost connection keeps the readings', async ({
  page,
  cloud,
  text,
}) => {
  const { dialog, input, write } = plant(page, text);
  const label = input('Panel text');
  await expect(label).toBeEnabled();
  await cloud.device(GATEWAY, { outcome: { write: ['accepted', 'failed'], error: 'Busy' } });
  await label.fill('Cellar');
  await write('Panel text').click();
  await expect(
    dialog.getByText(text('modbusGateway.operation_failed', { error: 'Busy' })),
  ).toBeVisible();
  await expect(label).toHaveValue('Cellar');
  await cloud.acceptSockets({ refuse: true });
  await cloud.closeSockets(1006);
  await expect(dialog.getByText(text('modbusGateway.syncConnection'))).toBeVisible();
  await expect(
    dialog.getByRole('group', {
      name: new RegExp(`${named('Supply temperature')}.*${localizeNumber(48.5)}`),
    }),
  ).toBeVisible();
  await cloud.acceptSockets();
  await expect(dialog.getByText(text('modbusGateway.syncInventory'))).toBeVisible({
    timeout: 15_000,
  });
  await expect(label).toHaveValue('Cellar');
});
