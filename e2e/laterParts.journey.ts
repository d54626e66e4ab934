import { expect, test } from './journey.ts';
import { pass } from './passTime.ts';
import { keepSecrets } from './session.ts';

const SCRIPTS = '**/_expo/static/js/web/';

test('what got lost on its way comes by itself: the microphone, and the language', async ({
  page,
  signIn,
  service,
}) => {
  for (const name of ['VoiceAssistantControl', 'en']) {
    await page.route(`${SCRIPTS}${name}-*.js`, (route) => route.abort(), { times: 1 });
  }
  await keepSecrets(page, service.url, { language: 'en' });
  await signIn();
  await expect(page.getByRole('tab', { name: 'Products', exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Start voice recording' })).toBeVisible();
});

test('a language that comes late takes nothing from whoever types', async ({ page, service }) => {
  await page.clock.install();
  await keepSecrets(page, service.url, { language: 'en' });
  const texts = `${SCRIPTS}en-*.js`;
  await page.route(texts, (route) => route.abort());
  await page.goto('/Login');
  const password = page.locator('input[type=password]');
  await password.fill('owner-pass');
  await page.unroute(texts);
  const arrival = page.waitForResponse(texts);
  await pass(page, 60);
  await arrival;
  await pass(page, 60);
  await expect(password).toHaveValue('owner-pass');
  await password.fill('');
  await pass(page, 60);
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
});

for (const [answer, gone] of [
  ['nothing', { status: 404 }],
  ['the first page', { contentType: 'text/html', body: '<!doctype html>' }],
] as const) {
  test(`a page that the server has replaced offers the new one, where lost scripts get ${answer}`, async ({
    page,
    signIn,
    text,
    picture,
  }) => {
    await page.clock.install();
    const old = `${SCRIPTS}ProductList-*.js`;
    await page.route(old, (route) => route.fulfill(gone));
    // Another part is on its way meanwhile, with which the page was not served either.
    const slow = `${SCRIPTS}HomeDevicesView-*.js`;
    await page.route(slow, () => {});
    const isOnItsWay = page.waitForRequest(slow);
    await signIn();
    await isOnItsWay;
    await page.getByRole('tab', { name: text('app.products'), exact: true }).click();
    const category = page.getByRole('button', {
      name: text('accessibility.openCategory', { name: 'Lighting' }),
    });
    await category.click();
    await expect(page.getByRole('button', { name: text('public.tryAgain') })).toBeVisible();

    const isFirstPage = ({ pathname }: URL) => pathname === '/';
    await page.route(isFirstPage, (route) => route.fulfill({ body: '<script src="/new.js">' }));
    // It tries again by itself.
    await pass(page, 6);
    await expect(page.getByText(text('requestState.outdatedTitle'))).toBeVisible();
    await picture('new-version');
    await page.unroute(old);
    await page.unroute(isFirstPage);
    await page.getByRole('button', { name: text('requestState.reloadPage') }).click();
    await expect(page.getByRole('heading', { name: 'Lighting' })).toBeVisible();
  });
}
