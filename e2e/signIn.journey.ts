import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { expect, test } from './journey.ts';

/** The sign-in form, filled in and not yet sent. */
async function fillIn(page: Page, text: Translate, phoneNumber: string, password: string) {
  await page.goto('/login');
  await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill(phoneNumber);
  await page.getByRole('textbox', { name: text('form.password') }).fill(password);
  return page.getByRole('button', { name: text('auth.signIn') });
}

test('a number in Persian digits and a double press sign in once', async ({
  page,
  cloud,
  text,
}) => {
  const send = await fillIn(page, text, '۰۷۷۰۰۹۰۰۱۰۱', 'owner-pass');
  await send.dblclick();
  await expect(page.getByRole('button', { name: text('intro.next') })).toBeVisible();

  const { entries } = await cloud.journal();
  const logins = entries.filter(({ kind, path }) => kind === 'request' && path === 'user/login');
  expect(logins).toMatchObject([{ body: { phone_number: '7700900101', country: 1 } }]);
});

test('a wrong password is told and can be mended', async ({ page, text, picture }) => {
  const send = await fillIn(page, text, '7700900101', 'wrong-pass');
  const before = await send.boundingBox();
  await send.click();
  await expect(page.getByRole('alert')).toHaveText(text('error.phoneNumberOrPasswordIncorrect'));
  expect(await send.boundingBox()).toEqual(before);
  await picture('sign-in-refused');

  await page.getByRole('textbox', { name: text('form.password') }).fill('owner-pass');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: text('intro.next') })).toBeVisible();
});

test('after a wrong code the right one is typed at once', async ({ page, text }) => {
  await page.goto('/recover-password');
  await page.getByRole('textbox', { name: text('form.phoneNumber') }).fill('7700900101');
  await page.getByRole('button', { name: text('auth.continueAction') }).click();
  const code = page.getByRole('textbox', { name: text('auth.verifyTitle') });
  await code.pressSequentially('111111');
  const alerts = page.getByRole('alert');
  await expect(alerts).toHaveCount(1);
  await expect(code).toHaveValue('111111');

  await code.press('1');
  await expect(code).toHaveValue('1');
  await expect(alerts).toHaveCount(0);
  await code.press('Backspace');
  await expect(alerts).toHaveCount(0);
  await code.pressSequentially('123456');
  await expect(
    page.getByRole('heading', { name: text('auth.recoverPasswordTitle') }),
  ).toBeVisible();
});

test('who tries too often is asked to wait', async ({ page, cloud, text }) => {
  await cloud.rule({ path: 'user/login', status: 429, body: {}, times: 1 });
  const send = await fillIn(page, text, '7700900101', 'owner-pass');
  await send.click();
  await expect(page.getByRole('alert')).toHaveText(text('error.tooManyRequests'));
  await send.click();
  await expect(page.getByRole('button', { name: text('intro.next') })).toBeVisible();
});

test('an answer without a token is told above the form', async ({ page, cloud, text }) => {
  await cloud.rule({ path: 'user/login', status: 200, body: {} });
  const send = await fillIn(page, text, '7700900101', 'owner-pass');
  await send.click();
  await expect(page.getByRole('alert')).toHaveText(text('auth.session.invalidLogin'));
  await expect(send).toBeEnabled();
});

for (const address of ['login', 'sign-up', 'recover-password']) {
  test(`countries that are refused can be asked for again: ${address}`, async ({
    page,
    cloud,
    text,
    picture,
  }) => {
    await cloud.rule({ path: 'country/list', status: 403, body: {}, times: 1 });
    await page.goto(`/${address}`);
    await expect(page.getByText(text('requestState.permissionTitle'))).toBeVisible();
    await picture(`countries-refused-${address}`);
    await page.getByRole('button', { name: text('public.tryAgain') }).click();
    await expect(page.getByRole('textbox', { name: text('form.phoneNumber') })).toBeVisible();
  });
}

test('an introduction that makes no sense keeps nobody from the home, and one odd slide only itself', async ({
  page,
  cloud,
  text,
}) => {
  const mend = await cloud.rule({ path: 'introduction/list', status: 200, body: {} });
  const send = await fillIn(page, text, '7700900101', 'owner-pass');
  await send.click();
  await expect(page.getByText(text('requestState.invalidMessage'))).toBeVisible();
  await expect(page.getByRole('button', { name: text('intro.skip') })).toBeVisible();
  const body = [{ title: { en: 'Odd' } }, { title: 'Even' }];
  await cloud.rule({ path: 'introduction/list', status: 200, body });
  await mend();
  await page.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(page.getByRole('heading')).toHaveText('Even');
  await page.getByRole('button', { name: text('intro.done') }).click();
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
});

test('one odd country closes the way in for nobody, and only odd ones can be asked for again', async ({
  page,
  cloud,
  text,
}) => {
  const odd = [{ pk: 2, name: 'Iran', code: 98 }, null];
  const mend = await cloud.rule({ path: 'country/list', status: 200, body: odd });
  await page.goto('/login');
  await expect(page.getByText(text('requestState.countriesEmpty'))).toBeVisible();
  const body = [...odd, { pk: 1, name: 'United Kingdom', code: '+44' }];
  await cloud.rule({ path: 'country/list', status: 200, body });
  await mend();
  await page.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(page.getByRole('textbox', { name: text('form.phoneNumber') })).toBeVisible();
  await expect(page.getByText('+44')).toBeVisible();
});

test('an ended session is explained', async ({ page, signIn, cloud, text, picture }) => {
  await signIn();
  await cloud.endSessions();
  await expect(page.getByRole('alert')).toHaveText(text('auth.session.expired'));
  await picture('session-expired');
});

test('what is left of a session can be removed while a form loads', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  // A device without free space cannot note that the session is over.
  await page.addInitScript(`
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (window.isFull && key === 'auth_session_revoked') throw new Error('No space');
      setItem.call(this, key, value);
    };
  `);
  await signIn();
  await page.evaluate('window.isFull = true');
  await cloud.endSessions();
  const notice = page.getByRole('alert');
  await expect(notice).toContainText(text('auth.session.cleanupFailed'));

  const release = await cloud.rule({ path: 'country/list', hold: true });
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await expect(page.getByText(text('requestState.loadingTitle'))).toBeVisible();
  await picture('session-cleanup');
  await page.evaluate('window.isFull = false');
  await notice.getByRole('button', { name: text('public.tryAgain') }).click();
  await expect(notice).toBeHidden();
  await release();
  await expect(page.getByRole('textbox', { name: text('form.phoneNumber') })).toBeVisible();
});

test('the form speaks up once it was sent, and then follows the typing', async ({ page, text }) => {
  const send = await fillIn(page, text, '12', '1234');
  await page.getByRole('textbox', { name: text('form.phoneNumber') }).focus();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await send.click();
  const alerts = page.getByRole('alert');
  await expect(alerts).toHaveText([text('error.phoneNumberValid'), text('error.passwordLenght')]);
  await expect(
    page.getByRole('textbox', { name: text('form.phoneNumber') }),
  ).toHaveAccessibleDescription(text('error.phoneNumberValid'));

  const password = page.getByRole('textbox', { name: text('form.password') });
  await expect(password).toHaveAttribute('type', 'password');
  await page.getByRole('button', { name: text('accessibility.showPassword') }).click();
  await expect(password).not.toHaveAttribute('type', 'password');
  await password.fill('12345');
  await expect(alerts).toHaveText([text('error.phoneNumberValid')]);
});

test('a number of another country signs in there', async ({ page, cloud, text, picture }) => {
  const send = await fillIn(page, text, '9123456789', 'some-pass');
  await page.getByRole('button', { name: text('auth.selectCountry') }).click();
  const iran = page.getByRole('radio', { name: 'Iran' });
  await expect(iran).toBeInViewport({ ratio: 1 });
  await picture('countries');
  await iran.click();
  await expect(iran).toBeHidden();
  await send.click();
  await expect(page.getByRole('alert')).toBeVisible();
  const { entries } = await cloud.journal();
  const login = entries.find(({ kind, path }) => kind === 'request' && path === 'user/login');
  expect(login?.body).toMatchObject({ phone_number: '9123456789', country: 2 });
});

const LANGUAGES = {
  fa: { name: 'فارسی', createAccount: 'ساخت حساب' },
  en: { name: 'English', createAccount: 'Create account' },
};

test('the language changes from the welcome screen', async ({ page, language, text, picture }) => {
  const [own, next] =
    language === 'fa' ? [LANGUAGES.fa, LANGUAGES.en] : [LANGUAGES.en, LANGUAGES.fa];
  // A device without free space keeps the language that it has.
  await page.addInitScript(`
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...entry) {
      if (window.isFull) throw new Error('No space');
      return put.apply(this, entry);
    };
  `);
  await page.goto('/');
  const open = page.getByRole('button', { name: text('auth.selectLanguage') });
  const other = page.getByRole('radio', { name: next.name });
  await open.click();
  await expect(other).toBeInViewport({ ratio: 1 });
  await picture('language');

  // Choosing the current one restarts nothing, which would lose the mark.
  await page.evaluate('window.isFull = true');
  await page.getByRole('radio', { name: own.name }).click();
  await expect(other).toBeHidden();
  await open.click();
  // A press beside the sheet closes it.
  await page.mouse.click(20, 200);
  await expect(other).toBeHidden();
  await open.click();
  await other.click();
  await expect(page.getByText(text('general.languageChangeFailed'))).toBeVisible();
  await page.getByRole('button', { name: text('public.accept') }).click();

  await page.evaluate('window.isFull = false');
  await open.click();
  await other.click();
  await expect(page.getByRole('button', { name: next.createAccount })).toBeVisible();
});

test('the colours follow the device while the app runs', async ({ page }) => {
  await page.goto('/login');
  const screen = page.getByRole('main');
  await expect(screen).toHaveCSS('background-color', 'rgb(247, 247, 247)');
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect(screen).toHaveCSS('background-color', 'rgb(11, 15, 20)');
});

test('what the service has to say shows over the app until it was read or put away', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  const [first, second] = [
    'سرویس از ساعت ۲ تا ۴ بامداد در دسترس نیست. کلیدهای روی دیوار همچنان کار می‌کنند.',
    'پکیج به سرویس نیاز دارد.',
  ];
  const say = (message: string) =>
    cloud.send({ command: 'notification', message, description: null, type: 'warning' });
  // The message only arrives once the app is connected.
  await expect(async () => {
    await say(first);
    await expect(page.getByText(first)).toBeInViewport({ timeout: 1000 });
  }).toPass();
  // It waits for its turn.
  await say(second);
  await picture('notices');
  await page.getByRole('button', { name: text('public.close') }).click();
  await expect(page.getByText(second)).toBeInViewport();
  await expect(page.getByText(first)).toBeHidden();
  await expect(page.getByText(second)).toBeHidden();
});
