import { localizeDigits } from '../src/i18n/digits.ts';
import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';

const FLOOR_LAMP = 1;

test.beforeEach(({ page }) => page.clock.install());

test('a connection that died without a word is noticed, and a press does not blame the device', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const card = page.getByRole('group', { name: 'Floor lamp', exact: true });
  const lamp = card.getByRole('switch');
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await expect(lamp).toBeEnabled();
  await expect(lamp).not.toBeChecked();

  await cloud.muteSockets();
  await lamp.click();
  await expect(lamp).toHaveAttribute('aria-busy', 'true');
  await pass(page, 12);
  await expect(card.getByText(text('error.serverLoss'))).toBeVisible();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await picture('devices-no-answer');
  await lamp.click();
  await expect(lamp).toBeChecked();
  await expect(card.getByText(text('error.serverLoss'))).toBeHidden();

  await page.getByRole('tab', { name: text('app.scenes') }).click();
  const scene = page.getByRole('group', { name: 'Film night', exact: true });
  const run = scene.getByRole('button', { name: text('scenes.manualRun') });
  await expect(run).toBeEnabled();
  await cloud.muteSockets();
  await run.click();
  await expect(run).toBeDisabled();
  await pass(page, 5);
  await expect(scene.getByRole('alert')).toHaveText(text('scenes.manualRunUnanswered'));
  await expect(scene.getByRole('status')).toBeHidden();
  await picture('scenes-no-answer');
  await run.click();
  await expect(scene.getByRole('status')).toHaveText(text('scenes.manualRunSent'));
});

test('also while nobody presses anything, and after a sleep', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  await signIn();
  const room = page.getByRole('listitem', { name: /Living room/ });
  const connected = page.getByText(text('home.connectionConnected'));
  const offline = page.getByText(text('home.connectionOffline'));
  await expect(room).toContainText(localizeDigits('0/14'));
  await expect(connected).toBeVisible();
  // Rooms ask no device for its state: this is the first question.
  const { last } = await cloud.journal();
  await pass(page, 32);
  await expect
    .poll(async () => (await cloud.journal(last)).entries.map(({ kind }) => kind))
    .toEqual(['received', 'sent']);

  await cloud.muteSockets();
  await cloud.device(FLOOR_LAMP, { data: { 0: { value: 1 } } });
  await pass(page, 36);
  await expect(offline).toBeVisible();
  await pass(page, 32);
  await expect(connected).toBeVisible();
  await expect(room).toContainText(localizeDigits('1/14'));

  await pass(page, 32);
  await cloud.muteSockets();
  await page.clock.fastForward('08:00:00');
  await pass(page, 8);
  await expect(offline).toBeVisible();
  await pass(page, 32);
  await expect(connected).toBeVisible();
});

test('who lost a room is not told that the connection is lost', async ({
  page,
  signIn,
  cloud,
  elsewhere,
  text,
}) => {
  await signIn('member');
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = page.getByRole('group', { name: 'Floor lamp', exact: true });
  await expect(lamp.getByRole('switch')).toBeEnabled();
  const rooms = await elsewhere('owner', 'GET', 'access/list/1001');
  const bathroom = 4;
  for (const { pk, zone } of Array.isArray(rooms) ? rooms : []) {
    if (zone.pk !== bathroom) await elsewhere('owner', 'PUT', `access/${pk}`, { level: 4 });
  }
  const { last } = await cloud.journal();
  await lamp.getByRole('switch').click();
  await pass(page, 6);
  await expect(lamp).toHaveCount(0);
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await pass(page, 30);
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  expect((await cloud.journal(last)).entries.map(({ kind }) => kind)).not.toContain('close');
});
