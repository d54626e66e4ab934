import type { Translate } from '../src/i18n/i18n.ts';
import { moveToWorkshop } from './homeSteps.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { keepSecrets, people } from './session.ts';

test.use({ ownHomes: true });

/** What the line says before the time. */
const asOf = (text: Translate) => text('home.shownAsOf', { time: '' }).trim();

test('the first start leads from the welcome screen through the introduction to a home', async ({
  page,
  language,
  text,
  picture,
}) => {
  await page.goto('/');
  await picture('welcome');
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await page
    .getByRole('textbox', { name: text('form.phoneNumber') })
    .fill(people.owner.phone_number);
  await page.getByRole('textbox', { name: text('form.password') }).fill(people.owner.password);
  await page.getByRole('button', { name: text('auth.signIn') }).click();

  await expect(page.getByRole('heading')).toBeInViewport({ ratio: 1 });
  await picture('introduction');
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(page.getByRole('heading')).toBeInViewport({ ratio: 1 });
  // A swipe: in Persian the next slide comes from the left.
  await page.mouse.move(400, 150);
  await page.mouse.wheel(language === 'fa' ? -844 : 844, 0);
  await page.getByRole('button', { name: text('intro.previous') }).click();
  await page.getByRole('button', { name: text('intro.next') }).click();
  await page.getByRole('button', { name: text('intro.done') }).click();
  await expect(page.getByRole('listitem', { name: named('Kitchen') })).toBeVisible();
});

test('a stored session opens on the home', async ({ page, signIn }) => {
  await signIn();
  await expect(page.getByRole('listitem', { name: named('Living room') })).toBeVisible();
});

test('the home is there as it was until the service has answered, and a press waits for that', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const lamp = page.getByRole('group', { name: named('Floor lamp') }).getByRole('switch');
  await expect(lamp).toBeVisible();
  const release = await cloud.rule({ path: 'family/deep/*', hold: true });
  await page.reload();
  const mark = page.getByRole('status').filter({ hasText: asOf(text) });
  await expect(mark).toBeVisible();
  await picture('home-as-it-was');
  await lamp.click();
  await release();
  await expect(lamp).toBeChecked();
  await expect(mark).toHaveCount(0);
});

test('a session that ends elsewhere leads back to the sign-in', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  await signIn();
  await expect(page.getByRole('listitem', { name: named('Kitchen') })).toBeVisible();
  await cloud.endSessions();
  await expect(page.getByRole('alert')).toContainText(text('auth.session.expired'));
  await expect(page.getByRole('button', { name: text('auth.signIn') })).toBeVisible();
});

test('a session that ended while the app was closed is noticed at the start', async ({
  page,
  signIn,
  cloud,
  text,
}) => {
  const release = await cloud.rule({ path: 'company/detail/*', hold: true });
  await signIn();
  await cloud.endSessions();
  await release();
  await expect(page.getByRole('alert')).toContainText(text('auth.session.expired'));
});

test('without a network the app says so, and "Try again" does so at once', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  const restore = await cloud.rule({ path: 'company/detail/*', drop: true });
  await page.goto('/');
  const problem = page.getByRole('alert');
  await expect(problem).toContainText(text('startup.networkErrorTitle'));
  await picture('start-offline');
  const release = await cloud.rule({ path: 'company/detail/*', hold: true });
  await restore();
  // What the app tries by itself leaves the message where it is.
  await page.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(problem).toBeHidden();
  await release();
  await expect(page.getByRole('button', { name: text('auth.signIn') })).toBeVisible();
});

test('a brand that the service does not know is named as the trouble', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  await cloud.rule({ path: 'company/detail/*', status: 404, body: { error: 'No such company.' } });
  await page.goto('/');
  await expect(page.getByRole('alert')).toContainText(text('startup.companyErrorTitle'));
  await picture('start-no-brand');
});

test('a newer version is announced and does not keep anyone out', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const body = { version: 5.8, description: 'New scenes.' };
  const newer = { path: 'application/latest/*', status: 200, body };
  await cloud.rule(newer);
  await signIn();
  await expect(page.getByRole('alert')).toContainText('New scenes.');
  await picture('start-update');
  await page.getByRole('button', { name: text('public.continue') }).click();
  await expect(page.getByRole('listitem', { name: named('Kitchen') })).toBeVisible();

  // On a slow line somebody has begun to type before it is announced.
  const announce = await cloud.rule({ ...newer, hold: true });
  await page.reload();
  await page.getByRole('button', { name: text('home.zoneCreate') }).click();
  await page.getByRole('textbox').fill('Attic');
  await announce();
  await expect(page.getByRole('alert')).toContainText('New scenes.');
  await page.goBack();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await expect(page.getByRole('textbox')).toHaveValue('Attic');
});

test('after a change of language the same home is on the screen', async ({
  page,
  signIn,
  service,
  text,
}) => {
  await signIn();
  await moveToWorkshop(page);
  await expect(page.getByRole('listitem', { name: named('Plant room') })).toBeVisible();
  await expect(page.getByText(text('home.connectionConnected'))).toBeVisible();

  await keepSecrets(page, service.url, { language: 'en' });
  await page.goto('/');
  await expect(page.getByText('Connected')).toBeVisible();
  await expect(page.getByRole('listitem', { name: named('Plant room') })).toBeVisible();
});
