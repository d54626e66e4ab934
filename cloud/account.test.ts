import { beforeEach, expect, test } from 'vitest';
import { MEMBER, OWNER, ask, control, openCloud, part, signIn, signUp } from './testClient.ts';

// Accounts: who gets in, and what people change of themselves.

const cloud = await openCloud();
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
});

const status = async (path: string, json: object, token?: string) =>
  (await ask(cloud, 'POST', path, { json, token })).status;

const maySignIn = (who: object) =>
  signIn(cloud, who).then(
    () => true,
    () => false,
  );

const sendCode = (contact: object, reason: number) =>
  status('v1/code/send/ORIVAN', { ...contact, reason });

test('a password is changed with the old one', async () => {
  const token = await signIn(cloud, OWNER);
  const change = (password_old: string, password_new: string) =>
    status('user/password/change', { password_old, password_new }, token);
  expect(await change('wrong', 'new-pass')).toBe(400);
  expect(await change(OWNER.password, 'four')).toBe(400);
  expect(await change(OWNER.password, 'new-pass')).toBe(200);
  expect(await maySignIn(OWNER)).toBe(false);
  expect(await maySignIn({ ...OWNER, password: 'new-pass' })).toBe(true);
});

test('a refusal is worded in the language of the caller', async () => {
  const refusal = async (headers = {}) => {
    const json = { ...OWNER, password: 'wrong' };
    return (await ask(cloud, 'POST', 'user/login', { json, headers })).body;
  };
  const english = { error: 'The phone number or password is incorrect.' };
  expect(await refusal()).toEqual(english);
  expect(await refusal({ 'Accept-Language': 'en-GB,fa;q=0.5' })).toEqual(english);
  expect(await refusal({ 'Accept-Language': 'fa-IR,en;q=0.9' })).toEqual({
    error: 'شمارهٔ موبایل یا رمز عبور درست نیست.',
  });
});

test('a forgotten password is replaced with a code, which serves once', async () => {
  const recovery = { ...OWNER, password: 'new-pass', code: '123456', reason: 3 };
  const recover = (change = {}) => status('user/password/recover', { ...recovery, ...change });
  expect(await recover()).toBe(400);
  expect(await sendCode(OWNER, 3)).toBe(200);
  expect(await recover({ code: '000000' })).toBe(400);
  expect(await recover({ phone_number: '7700900999' })).toBe(400);
  expect(await recover()).toBe(200);
  expect(await maySignIn({ ...OWNER, password: 'new-pass' })).toBe(true);
  expect(await recover({ password: 'third-pass' })).toBe(400);
});

test('a number is changed to a free one, with a code sent there', async () => {
  const token = await signIn(cloud, OWNER);
  const next = { phone_number: '7700900888', country: 1 };
  const change = (contact = next, reason = 2) =>
    status('user/phone_number/change', { ...contact, code: '123456', reason }, token);
  expect(await change()).toBe(400);
  await sendCode(next, 2);
  expect(await change(MEMBER)).toBe(400);
  expect(await change(next, 1)).toBe(400);
  expect(await change()).toBe(200);
  expect(await maySignIn({ ...OWNER, ...next })).toBe(true);
  expect(await maySignIn(OWNER)).toBe(false);
});

test.each([
  ['a number without a 9', { phone_number: '7700100600' }],
  ['a number that begins with 0', { phone_number: '0770090060' }],
  ['an unknown country', { country: 9 }],
  ['a number in use', { phone_number: OWNER.phone_number }],
])('%s gets no code to sign up', async (_what, change) => {
  const contact = { phone_number: '7700900600', country: 1 };
  expect(await sendCode({ ...contact, ...change }, 1)).toBe(400);
  expect(await sendCode(contact, 1)).toBe(200);
  expect(await status('v1/code/send/OTHER', { ...contact, reason: 1 })).toBe(404);
});

test.each([
  ['a short password', { password: 'four' }],
  ['the code of another reason', { reason: 3 }],
  ['no name', { first_name: ' ' }],
  ['a version that is none', { app_version: '5.7.6' }],
])('%s does not sign up', async (_what, change) => {
  const contact = { phone_number: '7700900600', country: 1 };
  await sendCode(contact, 1);
  const person = { password: 'fresh', first_name: 'New', last_name: 'Person' };
  const app = { app_id: 'a', device_name: 'b', app_version: 5.76, platform: 'android' };
  const json = { ...contact, ...person, ...app, code: '123456', reason: 1 };
  expect(await status('user/signup', { ...json, ...change })).toBe(400);
  expect(await status('user/signup', json)).toBe(200);
});

test('a profile keeps what was written, and may be emptied again', async () => {
  const token = await signUp(cloud);
  const write = async (form: Record<string, string>) => {
    const name = { first_name: 'Sara', last_name: 'Novak' };
    const reply = await ask(cloud, 'PUT', 'user/profile', { token, form: { ...name, ...form } });
    return reply.status === 200 ? reply.body : reply.status;
  };
  const filled = { city: 'Leeds', birth_date: '2000-02-29' };
  const stored = { first_name: 'Sara', last_name: 'Novak', profile_pic: null };
  expect(await write({ ...filled, birth_date: '2001-02-29' })).toBe(400);
  expect(await write(filled)).toEqual({ ...stored, ...filled });
  expect(await write({ city: '', birth_date: '' })).toEqual({
    ...stored,
    city: '',
    birth_date: '',
  });
  expect((await ask(cloud, 'GET', 'user/info', { token })).body).toMatchObject({
    first_name: 'Sara',
    phone_number: '7700900500',
  });
});

test('an account is linked, and a session tells of its new build', async () => {
  const token = await signIn(cloud, MEMBER);
  const google = async () => (await ask(cloud, 'GET', 'user/google_account', { token })).body;
  expect(await google()).toBeNull();
  await status('user/google_account', { access_token: 'x' }, token);
  expect(await google()).toEqual({ email: 'user2@example.com', picture: null });

  const build = { app_id: 'a', device_name: 'Hall tablet', app_version: 5.8 };
  expect(await status('user/status', { ...build, token }, token)).toBe(200);
  const { body } = await ask(cloud, 'GET', 'session/list', { token });
  expect(part(body, 0)).toMatchObject({ device_name: 'Hall tablet', app_version: '5.8' });
});
