import { defaultPolicy } from '../src/core/panel/policy.ts';
import { panelText } from '../src/i18n/panelText.ts';
import { card, commandsTo } from './deviceCards.ts';
import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';
import { sizes } from './pictures.ts';
import { cutPower } from './powerCut.ts';

test.use({ edition: 'panel', viewport: sizes.tablet });

const FLOOR_LAMP = 1;
const KITCHEN = { room: '2', devices: [9, 10, 11, 12, 13] };
const MEMBER_OF_LAKE_HOUSE = 1001;

test('a new panel finds its home by itself, and its lamps obey', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const letGo = await cloud.rule({ path: 'family/deep/*', status: 502 });
  await signIn();
  await expect(page.getByText(panelText('unreachable'))).toBeVisible();
  await picture('panel-no-answer');
  await letGo();
  // Nobody presses "Try again".
  await expect(page.getByText('Lake House')).toBeVisible({ timeout: 15_000 });
  await picture('panel-home');
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await lamp.click();
  await expect(lamp).toBeChecked();
  expect(await commandsTo(cloud, FLOOR_LAMP)).toEqual([[0, { value: 1 }]]);
});

test('a panel asks for and sends only what was allowed, also after an update', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  // The rules as an earlier version of the app stored them.
  const policy = {
    version: 1,
    homeID: '1',
    roomMode: 'selected',
    roomIDs: [KITCHEN.room],
    sceneIDs: ['1', '3'],
    voiceEnabled: false,
  };
  await page.addInitScript(
    (stored) => localStorage.setItem('panel.ORIVAN.policy', stored),
    JSON.stringify(policy),
  );
  await signIn();
  await expect(page.getByRole('listitem')).toHaveCount(1);
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = page.getByRole('switch').first();
  await lamp.click();
  await expect(lamp).toBeChecked();
  await page.getByRole('tab', { name: text('scenes.sceneScreen') }).click();
  await expect(page.getByRole('button', { name: text('scenes.run') })).toHaveCount(2);

  const { entries } = await cloud.journal();
  const asked = entries.flatMap(({ kind, method, path }) =>
    kind === 'request' ? [`${method} ${path}`] : [],
  );
  expect([...new Set(asked)].sort()).toEqual([
    'GET company/detail/ORIVAN',
    'GET family/deep/1',
    'GET family/list',
    'GET v1/scene/list/1',
    'GET zone/list/1',
    'POST user/login',
    'POST user/status',
  ]);
  const sent = entries.flatMap(({ kind, body }) => (kind === 'received' ? [Object(body).pk] : []));
  expect(KITCHEN.devices).toEqual(expect.arrayContaining(sent));
});

test('no address leads to a room, a device or a feature that was not allowed', async ({
  page,
  signIn,
  text,
}) => {
  const rules = { roomMode: 'selected', roomIDs: [KITCHEN.room], sceneMode: 'all', sceneIDs: [] };
  const allow = (devices: boolean) =>
    page.addInitScript(
      (stored) => localStorage.setItem('panel.ORIVAN.policy', stored),
      JSON.stringify({
        ...defaultPolicy('1'),
        homeRules: { 1: rules },
        features: { ...defaultPolicy().features, devices },
      }),
    );
  await allow(true);
  await signIn();
  await page.goto('/RegistrationAbout?registrationPK=9');
  await expect(page.getByText('Kettle plug').last()).toBeVisible();
  await page.goto(`/RegistrationAbout?registrationPK=${FLOOR_LAMP}`);
  await expect(page.getByText(text('home.deviceDetail'))).toBeVisible();
  await expect(page.getByText('Floor lamp')).toHaveCount(0);

  await allow(false);
  for (const place of ['/RegistrationAbout?registrationPK=9', '/ZoneDetail?zonePK=2']) {
    await page.goto(place);
    await expect(page.getByText('Lake House')).toBeVisible();
    await expect(page.getByText('Kettle plug')).toHaveCount(0);
  }
});

test('a panel whose home is withdrawn shows the next one, and without one the reason', async ({
  page,
  signIn,
  elsewhere,
  text,
  picture,
}) => {
  await page.clock.install();
  await signIn('member');
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await expect(lamp).toBeEnabled();
  await elsewhere('owner', 'DELETE', `member/${MEMBER_OF_LAKE_HOUSE}`);
  await lamp.click();
  await pass(page, 12);
  const notice = page.getByRole('dialog', { name: text('home.accessEndedTitle') });
  await expect(notice).toContainText('Lake House');
  await picture('panel-access-ended');
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(page.getByText('Studio').first()).toBeVisible();
  await expect(page.getByText('Lake House')).toBeHidden();
  // The line of the next home opens, and has it read once more.
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();
  await pass(page, 3);

  await elsewhere('member', 'DELETE', 'family/3');
  // Whoever wakes it in the morning need not press anything.
  await page.clock.fastForward('08:00:00');
  await page.getByRole('button', { name: panelText('screenSaverWake') }).click();
  await expect(notice).toContainText('Studio');
  await notice.getByRole('button', { name: text('public.accept') }).click();
  await expect(page.getByText(panelText('unavailable'))).toBeVisible();
  await picture('panel-no-home');
});

test('a panel without a network for a night keeps its home, and obeys when it is back', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  await page.clock.install();
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await expect(lamp).toBeEnabled();
  const endCut = await cutPower(page);
  await cloud.acceptSockets({ refuse: true });
  await cloud.closeSockets(1001);
  await pass(page, 60);
  await expect(page.getByText(text('home.connectionOffline'))).toBeVisible();
  await page.clock.fastForward('08:00:00');
  await page.getByRole('button', { name: panelText('screenSaverWake') }).click();
  await lamp.click();
  await expect(card(page, 'Floor lamp').getByText(text('error.serverLoss'))).toBeVisible();

  await cloud.device(FLOOR_LAMP, { data: { 0: { value: 1 } } });
  await cloud.acceptSockets();
  await endCut();
  await pass(page, 30);
  await expect(lamp).toBeChecked();
  await lamp.click();
  await expect(lamp).not.toBeChecked();
});

test('a panel that slept shows what the service says, and its first press works', async ({
  page,
  signIn,
  cloud,
  elsewhere,
  text,
}) => {
  await page.clock.install();
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = card(page, 'Floor lamp').getByRole('switch');
  await expect(lamp).not.toBeChecked();
  await page.clock.fastForward('00:05:00');
  const clock = page.getByRole('button', { name: panelText('screenSaverWake') });
  await expect(clock).toBeVisible();
  const warning = 'Water in the bathroom';
  await cloud.send({ command: 'notification', message: warning, type: 'danger' });
  await expect(page.getByText(warning)).toBeAttached();
  await cloud.muteSockets();
  await cloud.device(FLOOR_LAMP, { data: { 0: { value: 1 } } });
  await elsewhere('owner', 'DELETE', `registration/${KITCHEN.devices[0]}`);
  await pass(page, 60);
  await expect(clock).toBeVisible();

  await clock.click();
  await expect(page.getByText(warning)).toBeVisible();
  await expect(lamp).toBeChecked();
  await expect(card(page, 'Kettle plug')).toHaveCount(0);
  await lamp.click();
  await expect(lamp).not.toBeChecked();
  expect(await commandsTo(cloud, FLOOR_LAMP)).toEqual([[0, { value: 0 }]]);
});

test('a visitor can move the panel to another home, but not take away the one it has', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  const choose = async (from: string, to: string) => {
    await page.getByRole('button', { name: from, exact: true }).click();
    await page.getByRole('radio', { name: to }).click();
  };
  await choose('Lake House', 'Workshop');
  await expect(page.getByRole('listitem', { name: /Plant room/ })).toBeVisible();
  const letGo = await cloud.rule({ path: 'family/list', drop: true });
  await page.getByRole('button', { name: text('home.reload') }).press('Enter');
  await expect(page.getByText(text('requestState.refreshFailed'))).toBeVisible();
  await letGo();
  await cloud.rule({ path: 'family/deep/1', status: 403 });
  await choose('Workshop', 'Lake House');
  await expect(page.getByText(text('home.familySwitchFailedTitle'))).toBeVisible();
  await picture('panel-home-refused');
  await expect(page.getByRole('listitem', { name: /Plant room/ })).toBeVisible();
  await page.reload();
  await expect(page.getByRole('listitem', { name: /Plant room/ })).toBeVisible();
});
