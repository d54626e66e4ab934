import type { Page } from '@playwright/test';
import encodeQR from 'qr';
import { button } from './button.ts';
import { expect, test } from './journey.ts';
import { named } from './names.ts';
import { openElsewhere } from './otherPhone.ts';
import { settingsRow } from './settingsRow.ts';

test.use({ ownHomes: true });

const MEMBER = 2;

/** The row of the member, which holds their name. */
const memberOf = (page: Page) => button(page, new RegExp(named('Member')));

const pictureOf = (text: string) => ({
  name: 'code.gif',
  mimeType: 'image/gif',
  buffer: Buffer.from(encodeQR(text, 'gif', { scale: 8 })),
});

async function openSettings(page: Page, text: (key: 'home.familySetting') => string, home: string) {
  await button(page, named('Lake House')).click();
  await page.getByRole('radio', { name: named(home) }).click();
  await button(page, text('home.familySetting')).click();
}

async function codeOf(user: Promise<unknown>): Promise<string> {
  const info = await user;
  return typeof info === 'object' && info && 'user_id' in info ? String(info.user_id) : '';
}

/** Stands in for the camera of the phone: it shows that picture. */
async function lookAt(page: Page, code: string) {
  await page.addInitScript((address) => {
    navigator.mediaDevices.getUserMedia = async () => {
      const canvas = document.createElement('canvas');
      Object.assign(canvas, { width: 640, height: 480 });
      const image = new Image();
      image.src = address;
      await image.decode();
      const draw = () => {
        const context = canvas.getContext('2d');
        context?.fillRect(0, 0, 640, 480);
        context?.drawImage(image, 160, 80, 320, 320);
      };
      setInterval(draw, 50);
      return canvas.captureStream(20);
    };
  }, code);
}

/** The picture that somebody sends of the code in their account. */
async function sharedCode(phone: Page, label: string): Promise<Buffer> {
  // Stands in for the sheet of the system that asks where to.
  await phone.addInitScript(() => {
    navigator.canShare = () => true;
    navigator.share = async ({ files }: ShareData = {}) => {
      const bytes = new Uint8Array((await files?.[0]?.arrayBuffer()) ?? []);
      document.title = `shared ${btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))}`;
    };
  });
  await phone.goto('/QrCode');
  await button(phone, label).click();
  await expect(phone).toHaveTitle(/^shared .{100}/);
  return Buffer.from((await phone.title()).slice('shared '.length), 'base64');
}

test('a person joins by the code that the camera sees', async ({
  page,
  elsewhere,
  signIn,
  text,
  picture,
}) => {
  const code = encodeQR(await codeOf(elsewhere('member', 'GET', 'user/info')), 'gif', { scale: 8 });
  await lookAt(page, `data:image/gif;base64,${Buffer.from(code).toString('base64')}`);
  await signIn();
  await openSettings(page, text, 'Workshop');
  await settingsRow(page, text('home.familyMemberAdd')).click();
  await expect(memberOf(page)).toBeVisible();
  await picture('home-members');
});

test('a picture of a code adds a person, and says why when it cannot', async ({
  page,
  browser,
  baseURL,
  signIn,
  elsewhere,
  cloud,
  text,
  picture,
}) => {
  const other = await openElsewhere(browser, baseURL, 'member');
  const code = await sharedCode(other, text('account.qrCodeShare'));
  await other.close();
  await signIn();
  await openSettings(page, text, 'Workshop');
  await settingsRow(page, text('home.familyMemberAdd')).click();
  const choose = async (buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, text('home.member.qrCodeUpload')).click();
    await (await chooser).setFiles({ name: 'code', mimeType: 'image/png', buffer });
  };
  await choose(pictureOf(await codeOf(elsewhere('owner', 'GET', 'user/info'))).buffer);
  await expect(page.getByRole('alert')).toHaveText(/already in the home|از پیش عضو خانه/);
  await picture('member-scanner');
  const remove = await cloud.rule({ method: 'POST', path: 'member/2', drop: true });
  await choose(code);
  await expect(page.getByText(text('error.serverLoss'))).toBeVisible();
  await remove();
  await choose(code);
  await expect(button(page, text('home.member.qrCodeUpload'))).toHaveCount(0);
  await expect(memberOf(page)).toBeVisible();
});

test('the owner says what a member may do, and the member’s app follows', async ({
  page,
  browser,
  baseURL,
  signIn,
  cloud,
  text,
  picture,
}) => {
  const other = await openElsewhere(browser, baseURL, 'member');
  await other.getByRole('tab', { name: text('home.viewDevices'), exact: true }).click();
  const kettle = other
    .getByRole('group', { name: named('Kettle plug'), exact: true })
    .getByRole('switch');
  await expect(kettle).toBeDisabled();
  await signIn();
  await button(page, text('home.familySetting')).click();
  await memberOf(page).click();
  const kitchen = page.getByRole('radiogroup', {
    name: text('access.zoneLabel', { name: named('Kitchen') }),
  });
  await expect(kitchen.getByRole('radio', { name: text('access.view') })).toBeChecked();
  await picture('member-access');
  await kitchen.getByRole('radio', { name: text('access.use') }).click();
  await expect(kitchen.getByRole('radio', { name: text('access.use') })).toBeChecked();
  // After a cut the home is read again.
  await cloud.closeSockets(1012, MEMBER);
  await expect(kettle).toBeEnabled();
  await other.close();

  const admin = page.getByRole('switch', { name: text('home.familyAdmin') });
  const stop = await cloud.rule({ method: 'GET', path: 'member/*', status: 500 });
  await admin.click();
  await button(page, text('public.accept')).click();
  await expect(page.getByText(text('home.memberRoleCheckTitle'))).toBeVisible();
  await expect(admin).not.toBeChecked();
  await expect(admin).toBeDisabled();
  await picture('member-role-unverified');
  await stop();
  await button(page, text('home.memberRoleCheckAction')).click();
  await expect(admin).toBeChecked();
  await expect(kitchen).toHaveCount(0);
  await admin.click();
  await button(page, text('public.accept')).click();
  await expect(admin).not.toBeChecked();
  await expect(kitchen.getByRole('radio', { name: text('access.use') })).toBeChecked();

  await button(page, text('accessibility.moreOptions')).click();
  await page.getByRole('menuitem', { name: text('home.removeFromFamily') }).click();
  await button(page, text('public.accept')).click();
  await expect(page.getByText(text('home.membersSubtitle'))).toBeVisible();
  await expect(memberOf(page)).toHaveCount(0);
});

test('what a person asked for goes on when they leave, and a refusal reaches them', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await button(page, text('home.familySetting')).click();
  await memberOf(page).click();
  const accessTo = (room: string) =>
    page.getByRole('radiogroup', { name: text('access.zoneLabel', { name: named(room) }) });
  const lock = async (room: string) => {
    await accessTo(room)
      .getByRole('radio', { name: text('access.lock') })
      .click();
    await button(page, text('public.back')).click();
  };
  const answer = await cloud.rule({ method: 'PUT', path: 'access/*', hold: true });
  await lock('Kitchen');
  await answer();
  await memberOf(page).click();
  const locked = accessTo('Kitchen').getByRole('radio', { name: text('access.lock') });
  await expect(locked).toBeChecked();

  const refuse = await cloud.rule({ method: 'PUT', path: 'access/*', hold: true, status: 400 });
  await lock('Living room');
  await button(page, text('public.back')).click();
  await refuse();
  const what = text('access.zoneLabel', { name: named('Living room') });
  await expect(page.getByText(text('error.notDone', { what }))).toBeVisible();
  await picture('not-done');
});

test('what a member may do shows by itself after a line that died right behind the change', async ({
  page,
  signIn,
  cloud,
  text,
  picture,
}) => {
  await signIn();
  await button(page, text('home.familySetting')).click();
  await memberOf(page).click();
  const cut = async (change: string, reading: string) => {
    const ends = [
      await cloud.rule({ method: 'PUT', path: change, apply: true, drop: true }),
      await cloud.rule({ method: 'GET', path: reading, drop: true }),
    ];
    return () => Promise.all(ends.map((end) => end()));
  };

  const lock = page.getByRole('radio', { name: text('access.lock') }).first();
  await expect(lock).toBeEnabled();
  const mendRooms = await cut('access/*', 'access/list/*');
  await lock.click();
  await expect(page.getByText(text('error.serverLoss')).first()).toBeVisible();
  await expect(lock).not.toBeChecked();
  await mendRooms();
  await expect(lock).toBeChecked();

  const admin = page.getByRole('switch', { name: text('home.familyAdmin') });
  const mendRole = await cut('member/*', 'member/*');
  await admin.click();
  await button(page, text('public.accept')).click();
  await expect(page.getByText(text('requestState.refreshFailed'))).toBeVisible();
  await picture('member-role-unknown');
  await mendRole();
  await expect(admin).toBeChecked();
  await expect(page.getByText(text('error.serverLoss'))).toHaveCount(0);
});

test('a new account makes its first home and room, and lets someone in to look', async ({
  page,
  browser,
  baseURL,
  elsewhere,
  cloud,
  text,
}) => {
  test.slow();
  const other = await openElsewhere(browser, baseURL, 'member');
  await cloud.rule({ path: 'introduction/list', status: 200, body: [] });
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await page.goto('/sign-up');
  await field(text('form.phoneNumber')).fill('7700900200');
  await page.getByRole('checkbox').press(' ');
  await button(page, text('auth.continueAction')).click();
  await field(text('auth.verifyTitle')).fill('123456');
  await field(text('form.firstName')).fill('سارا');
  await field(text('form.lastName')).fill('احمدی');
  await field(text('form.password')).fill('sara-pass');
  await button(page, text('auth.createAccountAction')).click();

  await button(page, text('home.noFamiliesCTA')).click();
  await page.getByRole('textbox').fill('خانهٔ سارا');
  await button(page, text('public.save')).click();
  await button(page, text('home.noZonesCTA')).click();
  await page.getByRole('textbox').fill('اتاق کار');
  await button(page, text('public.save')).click();
  await expect(page.getByRole('listitem', { name: /اتاق کار/ })).toBeVisible();

  await button(page, text('home.familySetting')).click();
  await settingsRow(page, text('home.familyMemberAdd')).click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, text('home.member.qrCodeUpload')).click();
  const code = await codeOf(elsewhere('member', 'GET', 'user/info'));
  await (await chooser).setFiles(pictureOf(code));
  await memberOf(page).click();
  const look = page.getByRole('radio', { name: text('access.view') });
  await look.click();
  await expect(look).toBeChecked();

  await other.reload();
  await button(other, named('Lake House')).click();
  await other.getByRole('radio', { name: 'خانهٔ سارا' }).click();
  await expect(other.getByRole('listitem', { name: /اتاق کار/ })).toBeVisible();
  await other.close();
});
