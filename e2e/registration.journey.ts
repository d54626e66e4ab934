import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { openElsewhere } from './otherPhone.ts';
import { pass } from './passTime.ts';

test.use({ ownHomes: true });

const FLOOR_LAMP = 1;

const save = (page: Page, text: Translate) => button(page, text('public.save'));

async function openFromMenu(page: Page, text: Translate, entry: string) {
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  await chooseFromMenu(page, text, entry, 'Floor lamp');
}

async function chooseFromMenu(page: Page, text: Translate, entry: string, name: string) {
  await page
    .getByRole('group', { name: named(name), exact: true })
    .getByRole('button', { name: text('home.deviceActionsTitle') })
    .click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

test('a setting holds when the device says so', async ({ page, signIn, cloud, text, picture }) => {
  await page.clock.install();
  await signIn();
  await openFromMenu(page, text, text('home.deviceSettings'));
  const lock = page.getByRole('switch', { name: text('home.settings.panelLock') });
  await lock.click();
  await expect(page.getByText(text('home.settings.feedback.confirmed'))).toBeVisible();
  await expect(lock).toBeChecked();
  await picture('device-settings');

  await cloud.device(FLOOR_LAMP, { silent: 'commands' });
  await lock.click();
  await expect(page.getByText(text('home.settings.feedback.waiting'))).toBeVisible();
  await pass(page, 16);
  await expect(page.getByText(text('home.settings.feedback.timeout')).first()).toBeVisible();
  await expect(page.getByText(text('requestState.errorTitle'))).toHaveCount(0);
  await picture('device-settings-silent');
  await expect(lock).toBeChecked();
  await expect(lock).toBeDisabled();
  await cloud.device(FLOOR_LAMP, { silent: false });
  await button(page, text('home.settings.feedback.refresh')).click();
  await expect(lock).toBeEnabled();
});

test('a device gets a name and another room, also after a reload of the page', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceEdit'));
  const name = page.getByRole('textbox').first();
  await name.fill('چراغ مطالعه');
  await page.reload();
  await page.getByRole('textbox').first().fill('چراغ مطالعه');
  await page.getByRole('button', { name: new RegExp(`^${text('form.zone')}`) }).click();
  await page.getByRole('radio', { name: named('Store room') }).click();
  await picture('device-edit');
  await save(page, text).click();
  await page.getByRole('tab', { name: text('home.viewZones'), exact: true }).click();
  await page
    .getByRole('listitem', { name: new RegExp(named('Store room')) })
    .getByRole('button')
    .first()
    .click();
  await expect(page.getByRole('group', { name: 'چراغ مطالعه' })).toBeVisible();
});

test('what is known of a device', async ({ page, signIn, text, picture }) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceAbout'));
  await expect(page.getByText('1404/1/1')).toBeVisible();
  await picture('device-about');
});

test('a device is deleted, once the service takes it', async ({ page, signIn, cloud, text }) => {
  await signIn();
  await openFromMenu(page, text, text('home.deviceEdit'));
  const heading = page.getByRole('heading', { name: text('home.deviceEdit') });
  await expect(heading).toBeVisible();
  const remove = async () => {
    await button(page, text('home.deviceActionsTitle')).click();
    await page.getByRole('menuitem', { name: text('home.registrationDelete') }).click();
    await button(page, text('public.accept')).click();
  };
  await cloud.rule({ method: 'DELETE', path: 'registration/*', status: 500, times: 1 });
  await remove();
  await expect(page.getByRole('alert')).toBeVisible();
  await remove();
  await expect(heading).toHaveCount(0);
  await expect(
    page.getByRole('group', { name: named('Ceiling light'), exact: true }),
  ).toBeVisible();
  await expect(page.getByRole('group', { name: named('Floor lamp'), exact: true })).toHaveCount(0);
});

test('a setting follows whoever changes it elsewhere', async ({
  page,
  browser,
  baseURL,
  signIn,
  text,
}) => {
  await signIn();
  const other = await openElsewhere(browser, baseURL, 'owner');
  const lockOn = (phone: Page) =>
    phone.getByRole('switch', { name: text('home.settings.panelLock') });
  for (const phone of [page, other]) {
    await openFromMenu(phone, text, text('home.deviceSettings'));
    await expect(lockOn(phone)).toBeEnabled();
  }
  await lockOn(other).click();
  await expect(lockOn(page)).toBeChecked();
  await lockOn(page).click();
  await expect(lockOn(other)).not.toBeChecked();
  await expect(lockOn(page)).not.toBeChecked();
  await other.close();
});

test('a reload of the home leaves what somebody types alone, a lost right ends it', async ({
  page,
  signIn,
  elsewhere,
  cloud,
  text,
}) => {
  const edit = async (name: string) => {
    await page.goto('/ZoneDetail?zonePK=3');
    await chooseFromMenu(page, text, text('home.deviceEdit'), name);
  };
  await signIn('member');
  await edit('Bedroom heating');
  const name = page.getByRole('textbox').first();
  await name.fill('بخاری');
  const release = await cloud.rule({ path: 'family/deep/*', hold: true });
  await cloud.closeSockets(1012);
  await expect.poll(async () => (await cloud.journal()).entries.at(-1)?.path).toMatch(/deep/);
  await expect(name).toHaveValue('بخاری');
  await save(page, text).click();
  await expect(save(page, text)).toHaveAttribute('aria-busy', 'true');
  // Nobody can tell whether that is still allowed.
  await expect(page.getByRole('alert')).toHaveText(text('error.homeUnread'), { timeout: 10_000 });
  await expect(name).toHaveValue('بخاری');
  await release();
  await save(page, text).click();
  await expect(name).toHaveCount(0);

  await edit('Wardrobe curtain');
  await name.fill('پرده');
  const rooms = await elsewhere('owner', 'GET', 'access/list/1001');
  const bedroom = Array.isArray(rooms) && rooms.find(({ zone }) => zone.pk === 3);
  await elsewhere('owner', 'PUT', `access/${bedroom.pk}`, { level: 3 });
  await cloud.closeSockets(1012);
  await expect(page.getByText(text('requestState.permissionTitle'))).toBeVisible();
  await button(page, text('public.back')).click();
  await expect(page.getByRole('group', { name: 'بخاری' })).toBeVisible();

  // What somebody deleted is no question of rights.
  await page.goto('/RegistrationAbout?registrationPK=1');
  await expect(page.getByText(named('Floor lamp')).last()).toBeVisible();
  await elsewhere('owner', 'DELETE', 'registration/1');
  await cloud.closeSockets(1012);
  await expect(page.getByText(text('error.gone'))).toBeVisible();
});
