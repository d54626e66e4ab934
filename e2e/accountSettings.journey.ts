import type { Page } from '@playwright/test';
import type { Translate } from '../src/i18n/i18n.ts';
import { button } from './button.ts';
import { expect, test } from './journey.ts';

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

async function open(page: Page, text: Translate, entry: string) {
  await page.getByRole('tab', { name: text('app.account') }).click();
  await button(page, entry).click();
}

test('a profile is changed, and what was cleared is gone', async ({
  page,
  signIn,
  language,
  text,
  picture,
}) => {
  const birthYear = language === 'fa' ? '۱۳۶۳' : '1984';
  const birthDate = page.getByRole('button', { name: text('form.birthDate') });
  await signIn();
  await page.getByRole('tab', { name: text('app.account') }).click();
  await page.getByRole('button', { name: /Demo Owner/ }).click();
  await field(page, text('form.firstName')).fill('سارا');
  await field(page, text('form.city')).fill('یزد');
  await birthDate.click();
  await page.getByRole('button', { name: text('calendar.chooseMonthYear') }).click();
  const year = field(page, text('calendar.year'));
  await year.fill(birthYear.slice(2));
  await expect(button(page, text('public.apply'))).toBeDisabled();
  await picture('birth-year');
  await year.fill(birthYear);
  await button(page, text('public.apply')).click();
  await picture('profile');
  await button(page, text('public.save')).click();
  await page.getByRole('button', { name: /سارا/ }).click();
  await field(page, text('form.city')).fill('');
  await button(page, text('public.save')).click();
  await page.getByRole('button', { name: /سارا/ }).click();
  await expect(field(page, text('form.city'))).toHaveValue('');
  await expect(birthDate).toContainText(birthYear);
  await page.getByRole('button', { name: /^Google/ }).click();
  await expect(page.getByText(text('account.googleNotSetUp'))).toBeVisible();
});

test('password and phone number change, while the brand gets new colours, and the new ones count', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const old = { brand_en: 'Old', logo_square: '/', logo_complete: '/', welcome_poster: '/' };
  const body = { ...old, primary_color: '#800000' };
  await cloud.rule({ path: 'company/detail/*', status: 200, body, times: 1 });
  await signIn();
  await expect(page.getByRole('listitem', { name: /Kitchen/ })).toBeVisible();
  const tellColours = await cloud.rule({ path: 'company/detail/*', hold: true });
  await page.reload();
  await open(page, text, text('account.changePassword'));
  const save = button(page, text('public.save'));
  // In light and in dark.
  const red = /rgb\((128, 0, 0|222, 68, 68)\)/;
  await expect(save).toHaveCSS('background-color', red);
  await field(page, text('form.currentPassword')).fill('wrong-pass');
  await field(page, text('form.newPassword')).fill('new-pass');
  await tellColours();
  await expect(save).not.toHaveCSS('background-color', red);
  await button(page, text('public.save')).click();
  await expect(page.getByRole('alert')).toBeVisible();
  await field(page, text('form.currentPassword')).fill('owner-pass');
  await picture('password-change');
  // The password is changed, but the answer gets lost.
  await cloud.rule({ path: 'user/password/change', apply: true, drop: true, times: 1 });
  await button(page, text('public.save')).click();
  await open(page, text, text('account.changePhoneNumber'));
  const number = field(page, text('form.phoneNumber'));
  await number.fill('7700900102');
  await button(page, text('auth.continueAction')).click();
  const taken = page.getByText(/already has an account|قبلاً حساب/);
  await expect(taken).toBeVisible();
  await number.fill('+44 (0) 7700 900333');
  await expect(taken).toHaveCount(0);
  await expect(number).toHaveValue('7700900333');
  await picture('phone-change');
  await button(page, text('auth.continueAction')).click();
  await expect(field(page, text('auth.verifyTitle'))).toBeVisible();
  await page.goBack();
  await expect(number).toHaveValue('7700900333');
  await button(page, text('auth.continueAction')).click();
  const answer = await cloud.rule({ path: 'user/phone_number/change', hold: true });
  const asked = page.waitForRequest(/phone_number\/change/);
  await field(page, text('auth.verifyTitle')).pressSequentially('123456');
  await asked;
  await page.goBack();
  await number.fill('7700900334');
  await answer();
  await expect(page.getByText(/شمارهٔ شما تغییر کرد|Your number has been changed/)).toBeVisible();
  await expect(number).toHaveValue('7700900334');
  await page.goBack();
  await expect(page.getByText('7700900333')).toBeVisible();

  await button(page, text('account.logout')).click();
  await button(page, text('public.accept')).click();
  await button(page, text('auth.signIn')).click();
  await field(page, text('form.phoneNumber')).fill('7700900333');
  await field(page, text('form.password')).fill('new-pass');
  await button(page, text('auth.signIn')).click();
  await expect(button(page, text('intro.next'))).toBeVisible();
});

test('an old session is ended, the present one cannot be', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await open(page, text, text('account.sessionManagement'));
  const deletions = page.getByRole('button', { name: new RegExp(`^${text('public.delete')}`) });
  await expect(deletions).toHaveCount(3);
  await picture('sessions');
  await expect(page.locator('[role=button][disabled]')).toHaveCount(1);
  await deletions.and(page.locator(':enabled')).first().click();
  await button(page, text('public.accept')).click();
  await expect(deletions).toHaveCount(2);
});

test('the code of the account, and how to reach the maker', async ({
  page,
  signIn,
  text,
  picture,
}) => {
  await signIn();
  await open(page, text, text('account.qrCode'));
  await expect(page.getByRole('img', { name: text('account.qrCode') })).toBeVisible();
  await picture('account-code');
  await button(page, text('account.qrCodeShare')).click();
  await expect(page.getByText(text('account.qrCodeShareError'))).toBeVisible();
  await button(page, text('public.back')).click();
  await open(page, text, text('account.supportContact'));
  await expect(page.getByRole('link').first()).toBeVisible();
  await picture('support');
});

test('a chosen theme has its colours before any code of the app is there', async ({
  page,
  signIn,
  text,
}) => {
  await signIn();
  await page.getByRole('tab', { name: text('app.account') }).click();
  await page.getByRole('radio', { name: text('account.themeDark') }).click();
  await page.route('**/*.js', (route) => route.abort());
  await page.reload();
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(11, 15, 20)');
});

test('one signs out without a network, and without having seen who one is', async ({
  page,
  context,
  signIn,
  cloud,
  text,
}) => {
  await cloud.rule({ path: 'user/info', status: 500 });
  await signIn();
  await page.getByRole('tab', { name: text('app.account') }).click();
  await expect(page.getByText(text('requestState.errorTitle'))).toBeVisible();
  await context.setOffline(true);
  await button(page, text('account.logout')).click();
  await button(page, text('public.accept')).click();
  await expect(button(page, text('auth.signIn'))).toBeVisible();
  await context.setOffline(false);
  await page.reload();
  await expect(button(page, text('auth.signIn'))).toBeVisible();
});
