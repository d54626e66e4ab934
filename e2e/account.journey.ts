import type { Page } from '@playwright/test';
import { localizeDigits } from '../src/i18n/digits.ts';
import type { Translate } from '../src/i18n/i18n.ts';
import { expect, test } from './journey.ts';

const MINUTE = 60_000;

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

async function askForCode(page: Page, text: Translate, phoneNumber: string) {
  await field(page, text('form.phoneNumber')).fill(phoneNumber);
  await page.getByRole('button', { name: text('auth.continueAction') }).click();
}

test('a new person signs up, after correcting the number, and leaves before the late answer', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  await page.goto('/');
  const create = page.getByRole('button', { name: text('auth.createAccount') });
  expect((await create.boundingBox())?.height).toBeGreaterThanOrEqual(44);
  await picture('welcome');
  await create.click({ position: { x: 4, y: 4 } });

  const agreement = page.getByRole('checkbox');
  await askForCode(page, text, '7700900200');
  await expect(page.getByText(text('error.agreementRequired'))).toBeVisible();
  await picture('sign-up-number');
  const rules = page
    .context()
    .waitForEvent('request', (asked) => asked.url().endsWith('/policies'));
  await page.getByRole('link', { name: text('auth.rules') }).click();
  await rules;
  // Behind the tab of the rules the page would draw once a second.
  await page.bringToFront();
  await page.getByRole('link', { name: text('auth.privacy') }).click();
  await expect(page.getByText(text('auth.privacyDesc'))).toBeVisible();
  await picture('privacy');
  await page.getByRole('button', { name: text('public.back') }).click();
  await expect(agreement).not.toBeChecked();
  await agreement.press(' ');
  await expect(field(page, text('form.phoneNumber'))).toHaveValue('7700900200');
  await page.getByRole('button', { name: text('auth.continueAction') }).click();

  const code = field(page, text('auth.verifyTitle'));
  await code.pressSequentially('111111');
  await expect(page.getByRole('alert')).toHaveText(text('error.codeIncorrect'));
  await code.fill('۱۲۳۴۵۶');
  await expect(field(page, text('form.firstName'))).toBeFocused();

  // One way back is in the header, the other under the form.
  const back = page.getByRole('button', { name: text('public.back') });
  await back.first().click();
  await expect(code).toHaveValue('123456');
  await page.getByRole('button', { name: text('auth.verifyAction') }).click();
  await back.last().click();
  await expect(code).toHaveValue('123456');
  await page.getByRole('button', { name: text('auth.verifyChangeNumber') }).click();
  await expect(agreement).not.toBeChecked();
  await agreement.press(' ');
  await askForCode(page, text, '7700900201');
  await expect(code).toHaveValue('');
  await expect(page.getByText('+44 7700900201')).toBeVisible();
  await picture('sign-up-code');
  await code.fill('123456');

  await field(page, text('form.firstName')).fill('سارا');
  await field(page, text('form.lastName')).fill('احمدی');
  const password = field(page, text('form.password'));
  await password.fill('sara-۱۲۳۴');
  await expect(password).toHaveValue('sara-1234');
  await picture('sign-up-profile');
  // The phone's own button goes back as the arrow does, and nothing is lost.
  await page.goBack();
  await expect(code).toHaveValue('123456');
  await page.getByRole('button', { name: text('auth.verifyAction') }).click();
  await expect(field(page, text('form.lastName'))).toHaveValue('احمدی');
  await expect(password).toHaveValue('sara-1234');
  const release = await cloud.rule({ path: 'user/signup', hold: true });
  await page.getByRole('button', { name: text('auth.createAccountAction') }).click();
  await back.first().click();
  await page.getByRole('button', { name: text('auth.verifyChangeNumber') }).click();
  await page.getByRole('link', { name: text('auth.signIn') }).click();
  await field(page, text('form.phoneNumber')).fill('7700900201');
  await release();
  await expect(page.getByText(text('auth.accountCreated'))).toBeVisible();
  await picture('sign-up-left');
  await expect
    .poll(async () => (await cloud.journal()).entries.map(({ path }) => path))
    .toContain('user/logout');

  await expect(field(page, text('form.phoneNumber'))).toHaveValue('7700900201');
  await password.fill('sara-۱۲۳۴');
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await page.getByRole('button', { name: text('intro.skip') }).click();
  await page.getByRole('button', { name: text('intro.done') }).click();

  // A home is missing for everything else.
  await page.getByRole('tab', { name: text('app.scenes'), exact: true }).click();
  await expect(page.getByText(text('home.noFamiliesHint'))).toBeVisible();
  await picture('scenes-before-home');
  await page.goto('/ProductDetail?productPK=2');
  await expect(page.getByText(text('home.noFamiliesHint'))).toBeVisible();
  await picture('product-before-home');
});

test('who forgot the password sets another one and signs in with it', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  await page.goto('/login');
  await field(page, text('form.password')).fill('forgotten');
  await page.getByRole('link', { name: text('auth.forgotPassword') }).click();
  await askForCode(page, text, '7700900101');
  const code = field(page, text('auth.verifyTitle'));
  await code.fill('123456');
  await expect(field(page, text('form.newPassword'))).toBeFocused();
  await field(page, text('form.newPassword')).fill('better-pass');
  await page.goBack();
  await expect(code).toHaveValue('123456');
  await page.getByRole('button', { name: text('auth.verifyAction') }).click();
  await expect(field(page, text('form.newPassword'))).toHaveValue('better-pass');
  await picture('recover-password');
  // The password is set, but the answer gets lost, and no code counts twice.
  await cloud.rule({ path: 'user/password/recover', apply: true, drop: true, times: 1 });
  await page.getByRole('button', { name: text('public.save') }).click();
  await expect(page.getByText(text('account.passwordRecovered'))).toBeVisible();

  await expect(field(page, text('form.password'))).toHaveValue('');
  await field(page, text('form.phoneNumber')).fill('7700900101');
  await field(page, text('form.password')).fill('better-pass');
  await page.getByRole('button', { name: text('auth.signIn') }).click();
  await expect(page.getByRole('button', { name: text('intro.next') })).toBeVisible();
});

test('a code that could not be sent again can be asked for at once', async ({
  page,
  cloud,
  text,
  picture,
}) => {
  await page.clock.install();
  await page.goto('/recover-password');
  await askForCode(page, text, '7700900101');
  const code = field(page, text('auth.verifyTitle'));
  await code.fill('12');
  const someTime = localizeDigits('[0-9]:[0-9][0-9]');
  const wait = new RegExp(text('auth.verifyResendIn', { time: someTime }));
  await expect(page.getByText(wait)).toBeVisible();
  // The phone sleeps while the SMS is on its way: no timer runs, and Android ends the app.
  await page.clock.fastForward(3 * MINUTE);
  await page.goto('/recover-password');
  await expect(page.getByText('+44 7700900101')).toBeVisible();
  await page.clock.fastForward(2 * MINUTE);
  await code.fill('12');

  const resend = page.getByRole('button', { name: text('auth.verifyResendAction') });
  await cloud.rule({ path: 'v1/code/send/*', status: 429, body: {}, times: 1 });
  await resend.click();
  await expect(page.getByRole('alert')).toHaveText(text('error.tooManyRequests'));
  await picture('resend-failed');
  await expect(code).toHaveValue('12');
  await resend.click();
  await expect(resend).toBeHidden();
  await expect(code).toHaveValue('');

  // The next SMS is there before the answer of the service.
  await page.clock.fastForward(5 * MINUTE);
  const answer = await cloud.rule({ path: 'v1/code/send/*', hold: true });
  await resend.click();
  await expect(resend).toHaveAttribute('aria-busy', 'true');
  await code.fill('1234');
  await answer();
  await expect(resend).toBeHidden();
  await expect(code).toHaveValue('1234');

  // What was said of the code is not said of the number.
  await page.clock.fastForward(5 * MINUTE);
  await cloud.rule({ path: 'v1/code/send/*', status: 429, body: {}, times: 1 });
  await resend.click();
  await expect(page.getByRole('alert')).toHaveText(text('error.tooManyRequests'));
  await page.goBack();
  await expect(field(page, text('form.phoneNumber'))).toHaveValue('7700900101');
  await expect(page.getByRole('alert')).toHaveCount(0);
});
