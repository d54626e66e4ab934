import { beforeEach, describe, expect, test } from 'vitest';
import { writeJson } from './json.ts';
import { startCloud } from './server.ts';
import { MEMBER, OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';

const cloud = await openCloud();
let token: string;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  token = await signIn(cloud, OWNER);
});

const info = () => ask(cloud, 'GET', 'user/info', { token });
const rule = (fields: object) => control(cloud, 'POST', '/rules', fields);

describe('rules', () => {
  test('answer in place of the service, as often as they say, the newest first', async () => {
    await rule({ path: 'user/*', status: 503 });
    await rule({
      method: 'GET',
      path: 'user/info/',
      times: 1,
      status: 429,
      body: { error: 'Slow' },
    });
    expect(await info()).toMatchObject({ status: 429, body: { error: 'Slow' } });
    expect((await info()).status).toBe(503);
    await control(cloud, 'DELETE', '/rules');
    expect((await info()).status).toBe(200);
  });

  test('an empty 401 is a refused device, a usual one an ended session', async () => {
    await rule({ path: 'user/info', status: 401 });
    expect((await info()).headers.get('www-authenticate')).toBe('Token');
    await rule({ path: 'user/info', status: 401, body: null });
    const refused = await info();
    expect([refused.headers.get('www-authenticate'), refused.body]).toEqual([null, '']);
  });

  test('hold a request until they go', async () => {
    const held = await rule({ path: 'family/list', hold: true });
    const list = ask(cloud, 'GET', 'family/list', { token });
    const first = await Promise.race([list, info()]);
    expect(part(first.body, 'phone_number')).toBe(OWNER.phone_number);
    await control(cloud, 'DELETE', `/rules/${Number(part(held, 'id'))}`);
    expect((await list).status).toBe(200);
  });

  test('drop a held request whose client has gone', async () => {
    const held = await rule({ method: 'DELETE', path: 'registration/1', hold: true });
    const leaving = new AbortController();
    const removal = fetch(`${cloud.url}/backend/main_app/api/registration/1`, {
      method: 'DELETE',
      headers: { Authorization: `Token ${token}` },
      signal: leaving.signal,
    });
    const arrived = async () =>
      writeJson(await control(cloud, 'GET', '/journal')).includes('registration/1');
    await expect.poll(arrived).toBe(true);
    leaving.abort();
    await expect(removal).rejects.toThrow();
    await control(cloud, 'DELETE', `/rules/${Number(part(held, 'id'))}`);
    expect((await ask(cloud, 'GET', 'registration/1', { token })).status).toBe(200);
  });

  test('lose the answer of a request that was carried out', async () => {
    await rule({ method: 'PUT', path: 'family/1', apply: true, drop: true });
    const renaming = ask(cloud, 'PUT', 'family/1', { token, form: { name: 'Renamed' } });
    await expect(renaming).rejects.toThrow();
    const { body } = await ask(cloud, 'GET', 'family/list', { token });
    expect(part(body, 0, 'name')).toBe('Renamed');
  });

  test('reach access points, and say when they are misspelt', async () => {
    await rule({ path: 'ap/*/api/registration/status', status: 500 });
    expect((await ask(cloud, 'GET', '/ap/2/api/registration/status')).status).toBe(500);
    await expect(rule({ path: 'ap/2/registration/status' })).rejects.toThrow('api');
    await expect(rule({ path: 'user/info', state: 500 })).rejects.toThrow('state');
  });
});

describe('devices', () => {
  test('can be offline, silent and slow', async () => {
    const line = await openLine(cloud, token);
    const lamp = { command: 'update_state', pk: 1, index: 0, data: { value: 1 } };
    await control(cloud, 'PATCH', '/devices/1', { online: false });
    const gone = await line.next('new_state');
    expect(part(gone, 'registration', 'device', 'is_online')).toBe(false);

    await control(cloud, 'PATCH', '/devices/1', { online: true, silent: 'commands' });
    await line.next('new_state');
    line.send(lamp);
    line.send({ command: 'get_state', pk: 1 });
    const answer = await line.next('new_state');
    expect(part(answer, 'registration', 'device', 'channels', 0)).toMatchObject({ version: 1 });

    await control(cloud, 'PATCH', '/devices/1', { silent: false, replyMs: 700 });
    line.send(lamp);
    line.send({ command: 'get_state', pk: 2 });
    expect(part(await line.next('new_state'), 'registration', 'pk')).toBe(2);
    await control(cloud, 'POST', '/clock', { advanceMs: 700 });
    const late = await line.next('new_state');
    expect(part(late, 'registration', 'device', 'channels', 0, 'data', 'value')).toBe(1);
  });

  test('send reports that are not true, and keep what is', async () => {
    const line = await openLine(cloud, token);
    await control(cloud, 'POST', '/devices/2/report', {
      channels: [{ index: 1, versionBy: -1, data: { value: 1 } }],
      device: { device_id: 'another' },
      permission: null,
    });
    expect(part(await line.next('new_state'), 'registration')).toMatchObject({
      permission: null,
      device: {
        device_id: 'another',
        channels: [{ index: 1, version: 9007199254740992n, data: { value: 1 } }],
      },
    });
    const { body } = await ask(cloud, 'GET', 'registration/2', { token });
    expect(part(body, 'device', 'channels', 1)).toMatchObject({
      version: 9007199254740993n,
      data: { value: 0 },
    });
  });
});

describe('sockets and sessions', () => {
  test.each([4001, 4003, 4403, 1006])('can be closed with %i', async (code) => {
    const line = await openLine(cloud, token);
    const member = await openLine(cloud, await signIn(cloud, MEMBER));
    await control(cloud, 'POST', '/sockets/close', { user: 1, code });
    expect(await line.closed).toBe(code);
    member.send({ command: 'get_state', pk: 1 });
    await member.next('new_state');
  });

  test('can be turned away, and welcomed again', async () => {
    await control(cloud, 'PUT', '/sockets/accept', { code: 4403 });
    expect(await (await openLine(cloud, token)).closed).toBe(4403);
    await control(cloud, 'PUT', '/sockets/accept', { refuse: true });
    await expect(openLine(cloud, token)).rejects.toThrow('503');
    await control(cloud, 'PUT', '/sockets/accept', {});
    const line = await openLine(cloud, token);
    await control(cloud, 'POST', '/sockets/send', { frame: { command: 'refresh' } });
    expect(await line.next('refresh')).toEqual({ command: 'refresh' });
  });

  test('can die without a word, while new ones work', async () => {
    const dead = await openLine(cloud, token);
    await control(cloud, 'POST', '/sockets/mute', {});
    const line = await openLine(cloud, token);
    dead.send({ command: 'update_state', pk: 1, index: 0, data: { value: 1 } });
    await control(cloud, 'PATCH', '/devices/2', { online: false });
    expect(part(await line.next('new_state'), 'registration', 'pk')).toBe(2);
    expect(dead.unread()).toEqual([]);
    const { body } = await ask(cloud, 'GET', 'registration/1', { token });
    expect(part(body, 'device', 'channels', 0, 'data', 'value')).toBe(0);
  });

  test('end for one user, or with a reset for all', async () => {
    const line = await openLine(cloud, token);
    const member = await signIn(cloud, MEMBER);
    const other = await openLine(cloud, member);
    await control(cloud, 'POST', '/sessions/end', { user: 1 });
    expect(await line.closed).toBe(4401);
    expect((await info()).status).toBe(401);
    expect((await ask(cloud, 'GET', 'user/info', { token: member })).status).toBe(200);
    await control(cloud, 'POST', '/reset', { devices: 12 });
    expect(await other.closed).toBe(1001);
    const { body } = await ask(cloud, 'GET', 'family/deep/2', {
      token: await signIn(cloud, OWNER),
    });
    expect(writeJson(body).match(/"Switch \d+"/g)?.length).toBeGreaterThanOrEqual(12);
  });
});

test('the journal tells what happened, and no secret', async () => {
  const line = await openLine(cloud, token);
  line.send({ command: 'update_state', pk: 1, index: 0, data: { value: 9 } });
  line.send({ command: 'get_state', pk: 1 });
  await line.next('new_state');
  const passwords = { password_old: OWNER.password, password_new: 'another-pass' };
  await ask(cloud, 'POST', 'user/password/change', { token, json: passwords });
  const journal = await control(cloud, 'GET', '/journal?after=0');
  const entries = part(journal, 'entries');
  expect(entries).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ kind: 'open', user: 1 }),
      expect.objectContaining({ kind: 'received', ignored: 'value out of range' }),
      expect.objectContaining({
        kind: 'sent',
        body: expect.objectContaining({ command: 'new_state' }),
      }),
      expect.objectContaining({ kind: 'request', path: 'user/password/change', status: 200 }),
    ]),
  );
  const text = writeJson(journal);
  for (const secret of [token, OWNER.password, 'another-pass']) expect(text).not.toContain(secret);
  const last = Number(part(journal, 'last'));
  expect(part(await control(cloud, 'GET', `/journal?after=${last}`), 'entries')).toEqual([]);
});

test('no web page reaches the controls', async () => {
  const reset = (headers: Record<string, string>) =>
    fetch(`${cloud.control}/reset`, { method: 'POST', headers });
  expect((await reset({ Origin: cloud.url })).status).toBe(403);
  expect((await info()).status).toBe(200);
});

test('without being asked for there are none', async () => {
  const plain = await startCloud();
  expect(plain.control).toBeNull();
  await plain.close();
});
