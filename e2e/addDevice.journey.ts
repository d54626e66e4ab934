import type { Page } from '@playwright/test';
import { button } from './button.ts';
import type { CloudControls } from './cloudControls.ts';
import { expect, test, type Tools } from './journey.ts';
import { named } from './names.ts';

test.use({ ownHomes: true });
test.beforeEach(async ({ page }) => {
  // It is a long road, and longer still on a busy machine.
  test.slow();
  await page.clock.install();
});

/** The plug has older firmware: it neither lists networks nor tells how its test went. */
const PLUG = 1;
const SWITCH = 2;

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Goes to the set-up as the browser's own buttons would, without loading the page anew. */
async function openSetup(page: Page, product: number, home = 1) {
  // An app that has not started yet does not hear of a new address.
  await page.getByRole('tab').first().waitFor();
  await page.evaluate((address) => {
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, `/ProductSetup?productPK=${product}&familyPK=${home}`);
}

/** Lets time pass for the devices and for the app. */
async function pass(page: Page, cloud: CloudControls, milliseconds: number) {
  await cloud.advance(milliseconds);
  await page.clock.fastForward(milliseconds);
}

const registrations = async (cloud: CloudControls) =>
  (await cloud.journal()).entries.filter(({ path }) => path === 'registration/0');

/** Another text begins with the same words. */
const expectDone = (page: Page, text: Tools['text']) =>
  expect(page.getByText(text('products.registrationSuccessTitle'), { exact: true })).toBeVisible();

/** What people do in the set-up. */
function hands(page: Page, text: Tools['text']) {
  const blink = () => button(page, text('products.blinkingAndAccept')).click();
  const givePassword = async (password: string) => {
    await field(page, text('form.password')).fill(password);
    await button(page, text('public.accept')).click();
  };
  const tryAgain = () => button(page, text('products.tryAgain')).click();
  const chooseNetwork = async (name: string) => {
    await button(page, text('products.selectNetworkPrompt')).click();
    await page.getByRole('radio', { name, exact: true }).click();
  };
  /** Up to the registration, the short way. */
  const setUpPlug = async () => {
    await blink();
    await field(page, text('form.wifiName')).fill('Maple');
    await givePassword('maple-wifi');
  };
  return { blink, chooseNetwork, givePassword, setUpPlug, tryAgain };
}

test('a new lamp goes from the catalogue to its room, past a wrong password and a lost network', async ({
  page,
  context,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const { blink, chooseNetwork, givePassword, tryAgain } = hands(page, text);
  await signIn();
  await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
  await button(page, text('accessibility.openCategory', { name: named('Lighting') })).click();
  await button(page, text('accessibility.openProduct', { name: named('One-gang switch') })).click();
  await button(page, text('products.addDevice')).click();
  await expect(button(page, text('products.blinkingAndAccept'))).toBeVisible();
  await picture('setup-blink');

  // The phone is still on its own Wi-Fi.
  const joinDevice = await cloud.rule({ path: 'ap/2/api/registration/info', drop: true });
  await blink();
  await expect(page.getByText(text('products.connectPhoneToAp'))).toBeVisible();
  await picture('setup-connect');
  await joinDevice();

  await chooseNetwork('Maple');
  await picture('setup-wifi');
  await givePassword('wrong');
  await expect(page.getByText(text('products.validationTestingTitle'))).toBeVisible();
  await picture('setup-validate');
  await pass(page, cloud, 2000);
  await expect(page.getByText(text('products.validationFailTitle'))).toBeVisible();
  await picture('setup-validate-failed');
  await tryAgain();
  await expect(button(page, 'Maple')).toBeVisible();
  await expect(field(page, text('form.password'))).toHaveValue('');

  // The service puts the lamp into the home, and its answer gets lost.
  await cloud.rule({ path: 'registration/0', times: 1, apply: true, hold: true });
  await givePassword('maple-wifi');
  await expect(page.getByText(text('products.validationTestingTitle'))).toBeVisible();
  await pass(page, cloud, 2000);
  await expect(page.getByText(text('products.provisioningRestartingTitle'))).toBeVisible();
  await pass(page, cloud, 2500);
  await expect.poll(() => registrations(cloud)).toHaveLength(1);
  await expect(page.getByText(text('products.registrationProgressHint'))).toBeVisible();
  await picture('setup-register');
  await context.setOffline(true);
  await expect(page.getByText(text('products.offlineAdvice'))).toBeVisible();
  await picture('setup-register-offline');
  await context.setOffline(false);
  const room = text('products.registeredInRoom', { room: named('Living room') });
  await expect(page.getByText(room)).toBeVisible();
  await expect(page.getByText(text('products.registrationSuccessHint'))).toHaveCount(0);
  await picture('setup-done');

  await button(page, text('products.goToHome')).click();
  await page
    .getByRole('listitem', { name: new RegExp(named('Living room')) })
    .getByRole('button')
    .first()
    .click();
  const lamp = page
    .getByRole('group', { name: named('One-gang switch'), exact: true })
    .getByRole('switch')
    .first();
  await lamp.click();
  await expect(lamp).toBeChecked();
  await picture('setup-room');
});

test('a device that does not come online is taken back, and added by the next try', async ({
  page,
  cloud,
  signIn,
  elsewhere,
  text,
  picture,
}) => {
  const { setUpPlug, tryAgain } = hands(page, text);
  const home = () => elsewhere('owner', 'GET', 'family/deep/1');
  await signIn();
  const before = await home();
  await openSetup(page, PLUG);
  const comeOnline = await cloud.rule({
    method: 'GET',
    path: 'registration/*',
    status: 200,
    body: { device: { is_online: false } },
  });
  await setUpPlug();
  await expect.poll(() => registrations(cloud)).toHaveLength(1);
  await pass(page, cloud, 2000);
  await expect(page.getByText(text('products.provisioningConfirming'))).toBeVisible();
  await picture('setup-confirm');
  expect(await home()).not.toEqual(before);
  await page.clock.fastForward(45_000);
  await expect(page.getByText(text('products.provisioningConfirmationTimeout'))).toBeVisible();
  await picture('setup-taken-back');
  expect(await home()).toEqual(before);

  await comeOnline();
  await tryAgain();
  await expectDone(page, text);
});

test('a mistyped password is not blamed on the service, and can be corrected', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const { blink, givePassword } = hands(page, text);
  const name = field(page, text('form.wifiName'));
  await signIn();
  await openSetup(page, PLUG);
  await blink();
  await name.fill('Maple ');
  await field(page, text('form.password')).focus();
  await expect(page.getByText(text('products.blankInWifiName'))).toBeVisible();
  await name.fill('Maple');

  // The phone has gone back to its own Wi-Fi: the device hears nothing.
  const joinDevice = await cloud.rule({ path: 'ap/1/api/registration/status', drop: true });
  await givePassword('maple-wify');
  await expect(page.getByText(text('products.provisioningConnectionTimeout'))).toBeVisible();
  await picture('setup-out-of-reach');
  await joinDevice();

  await givePassword('maple-wify');
  await expect.poll(() => registrations(cloud)).toHaveLength(1);
  await page.clock.fastForward(65_000);
  await expect(page.getByText(text('products.deviceNotYetOnWifi'))).toBeVisible();
  await picture('setup-not-yet-on-wifi');
  await page.clock.fastForward(85_000);
  await expect(page.getByText(text('products.deviceNotOnWifi'))).toBeVisible();
  await picture('setup-not-on-wifi');
  await button(page, text('products.enterWifiAgain')).click();
  // The plug opens its own network again.
  await pass(page, cloud, 60_000);
  await expect(name).toHaveValue('Maple');
  await givePassword('maple-wifi');
  await expect(page.getByText(text('products.registrationProgressHint'))).toBeVisible();
  await pass(page, cloud, 2000);
  await expectDone(page, text);
});

test('a refused device says why, and what to do', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const { setUpPlug, tryAgain } = hands(page, text);
  const refuse = (status: number, body: unknown) =>
    cloud.rule({ path: 'registration/0', times: 1, status, body });
  await signIn();
  await openSetup(page, PLUG);
  // A bare 401 is about the device: the session stays.
  await refuse(401, null);
  await setUpPlug();
  await expect(page.getByText(text('products.registrationUnauthorized'))).toBeVisible();
  await refuse(403, { status: 3 });
  await tryAgain();
  await expect(page.getByText(text('products.registrationExpired'))).toBeVisible();

  await tryAgain();
  // The plug opens its own network again.
  await cloud.advance(60_000);
  await refuse(403, { status: 0 });
  await setUpPlug();
  await expect(page.getByText(text('products.registrationDuplicate'))).toBeVisible();
  await picture('setup-duplicate');
  // The second press must not skip how the device is brought to blink.
  await button(page, text('products.tryAgain')).dblclick();
  await expect(button(page, text('products.blinkingAndAccept'))).toBeVisible();
});

test('a device goes into no other home than the one for which its set-up began', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await openSetup(page, PLUG, 2);
  await hands(page, text).setUpPlug();
  await expect(page.getByText(text('products.registrationFamilyRequired'))).toBeVisible();
  await picture('setup-other-home');
  expect(await registrations(cloud)).toEqual([]);
});

test('the set-up goes on where the app was ended, and not for those who left it', async ({
  page,
  cloud,
  signIn,
  text,
}) => {
  const { blink, chooseNetwork, setUpPlug } = hands(page, text);
  const leave = () => button(page, text('public.back')).click();
  const room = page.getByRole('listitem', { name: new RegExp(named('Living room')) });
  await signIn();
  const joinDevice = await cloud.rule({ path: 'ap/2/api/registration/info', drop: true });
  await openSetup(page, SWITCH);
  await blink();
  await expect(page.getByText(text('products.connectPhoneToAp'))).toBeVisible();
  await leave();
  await joinDevice();
  await openSetup(page, SWITCH);
  await blink();
  await expect(button(page, text('products.selectNetworkPrompt'))).toBeVisible();
  // Android ends the app on the network of the device, from which the service is out of reach.
  const findService = await cloud.rule({ path: 'product/detail/*', drop: true });
  await page.goto('/');
  await chooseNetwork('Maple Guest');
  await findService();
  await button(page, text('public.accept')).click();
  await expect(page.getByText(text('products.validationTestingTitle'))).toBeVisible();
  await leave();
  await expect(room).toBeVisible();
  await page.goto('/');
  const devices = await room.textContent();
  expect(await registrations(cloud)).toEqual([]);

  // The service puts the plug into the home, but nobody waits for its answer.
  await openSetup(page, PLUG);
  await setUpPlug();
  await expect.poll(() => registrations(cloud)).toHaveLength(1);
  await page.goto('/');
  await expect.poll(() => registrations(cloud)).toHaveLength(2);
  const [first, second] = await registrations(cloud);
  expect(second?.body).toEqual(first?.body);
  await cloud.rule({ path: 'registration/0', apply: true, hold: true });
  await pass(page, cloud, 2000);
  await expect.poll(() => registrations(cloud)).toHaveLength(3);
  await leave();
  await expect(room).not.toHaveText(devices ?? '');
});

test('a set-up that began in another home leads there before it registers the device', async ({
  page,
  cloud,
  signIn,
  text,
  picture,
}) => {
  const { setUpPlug } = hands(page, text);
  await signIn();
  await openSetup(page, PLUG, 2);
  await setUpPlug();
  await expect(page.getByText(text('products.registrationFamilyRequired'))).toBeVisible();
  await picture('setup-other-home');
  expect(await registrations(cloud)).toEqual([]);
  await button(page, text('products.openItsHome')).click();
  await pass(page, cloud, 2500);
  await expectDone(page, text);
  const [request] = await registrations(cloud);
  expect(request?.body).toMatchObject({ family_pk: 2 });
});
