import { mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { MEMBER, OWNER, ask, openCloud, openLine, part, signIn, signUp } from './testClient.ts';

// Whatever comes in, the service answers as it promised and goes on.

const outside = mkdtempSync(join(tmpdir(), 'cloud-'));
const app = mkdtempSync(join(outside, 'app-'));
writeFileSync(join(outside, 'secret.txt'), 'secret');
writeFileSync(join(app, 'index.html'), '<title>App</title>');
writeFileSync(join(app, 'main.js'), 'run()');
symlinkSync(join(outside, 'secret.txt'), join(app, 'link.txt'));

const cloud = await openCloud({ app });
const token = await signIn(cloud, OWNER);
afterAll(() => rmSync(outside, { recursive: true }));

/** Sends bytes that no client library would, and answers what comes back. */
function sendRaw(text: string): Promise<string> {
  const { hostname, port } = new URL(cloud.url);
  return new Promise((resolve) => {
    let answer = '';
    const socket = connect(Number(port), hostname, () => socket.write(text));
    socket.on('data', (data) => (answer += data.toString()));
    socket.on('error', () => resolve(answer));
    socket.on('close', () => resolve(answer));
  });
}

const json = { 'Content-Type': 'application/json' };

async function post(path: string, body: BodyInit, headers: Record<string, string> = json) {
  const response = await fetch(`${cloud.url}/backend/main_app/api/${path}`, {
    method: 'POST',
    headers: { Authorization: `Token ${token}`, ...headers },
    body,
  });
  return { status: response.status, body: await response.json() };
}

test.each([
  ['broken JSON', '{"item": 0'],
  ['a list', '[]'],
  ['no UTF-8', Buffer.from('{"item": 0, "index": 1, "note": "\xff"}', 'latin1')],
  ['wrong types', '{"item": "0", "index": [1]}'],
  ['positions that are not there', '{"item": 0, "index": 5}'],
  ['nothing', ''],
])('a body with %s gets 400 and a text', async (_what, body) => {
  const answer = await post('zone/order/1', body);
  expect(answer).toEqual({ status: 400, body: { error: expect.any(String) } });
});

test('a form is no JSON, and a damaged one no form', async () => {
  const boundary = { 'Content-Type': 'multipart/form-data; boundary=x' };
  const order = '{"item": 0, "index": 1}';
  expect((await post('zone/order/1', order, { 'Content-Type': 'text/plain' })).status).toBe(400);
  expect((await post('zone/1', '{"name": "Attic"}')).status).toBe(400);
  expect((await post('zone/1', '--x\r\nContent-Disposition: form-data', boundary)).status).toBe(
    400,
  );
  const form = '--x\r\ncontent-disposition: form-data; name="name"\r\n\r\nAttic\r\n--x--\r\n';
  expect((await post('zone/1', form, boundary)).status).toBe(200);
});

test('more than 10 MB is refused with an answer', async () => {
  const order = JSON.stringify({ item: 0, index: 1, note: 'x'.repeat(11 * 1024 * 1024) });
  const answer = await post('zone/order/1', order);
  expect(answer).toEqual({ status: 400, body: { error: expect.any(String) } });
});

test('64 KB must do until the token is known', async () => {
  const order = JSON.stringify({ item: 0, index: 1, note: 'x'.repeat(64 * 1024) });
  const verify = (headers: object) => post('code/verify', order, { ...json, ...headers });
  const tooLarge = { error: 'This is too large to send.' };
  expect((await verify({ Authorization: 'Token unknown' })).body).toEqual(tooLarge);
  expect((await verify({})).body).not.toEqual(tooLarge);
  const unknown = { ...json, Authorization: 'Token unknown' };
  expect((await post('zone/order/1', order, unknown)).status).toBe(401);
});

test('a picture must be one, and is shown as it was sent', async () => {
  const name = { first_name: 'A', last_name: 'B', city: '', birth_date: '2000-02-29' };
  const send = (bytes: string) =>
    ask(cloud, 'PUT', 'user/profile', {
      token,
      form: { ...name, profile_pic: new Blob([Buffer.from(bytes, 'latin1')]) },
    });
  expect((await send('<script>alert(1)</script>')).status).toBe(400);
  const { body } = await send('\x89PNG\r\n\x1a\n and more');
  const picture = await fetch(String(part(body, 'profile_pic')));
  expect(picture.headers.get('content-type')).toBe('image/png');
  expect(Buffer.from(await picture.arrayBuffer()).toString('latin1')).toBe(
    '\x89PNG\r\n\x1a\n and more',
  );
});

test.each([
  ['GET', '/', 200, '<title>App</title>'],
  ['GET', '/rooms/living', 200, '<title>App</title>'],
  ['GET', '/main.js', 200, 'run()'],
  ['GET', '/missing.js', 404, { error: expect.any(String) }],
  ['GET', '/..%2fsecret.txt', 404, { error: expect.any(String) }],
  ['GET', '/media/..%2f..%2fmain.ts', 404, { error: expect.any(String) }],
  ['GET', '/media/%00', 404, { error: expect.any(String) }],
  ['GET', '/%E0%A4%A', 200, '<title>App</title>'],
  ['GET', '/link.txt', 404, { error: expect.any(String) }],
  ['GET', '/backend/main_app/other', 404, { error: expect.any(String) }],
  ['GET', '/backend/main_app/api/nowhere', 404, { error: expect.any(String) }],
  ['GET', '/backend/main_app/api/country/list/1', 404, { error: expect.any(String) }],
  ['GET', '/backend/main_app/api/family/deep/1.0', 404, { error: expect.any(String) }],
  ['GET', '/health', 200, {}],
  ['GET', '/backend/main_app/api/country/list/', 200, expect.any(Array)],
  ['OPTIONS', '/backend/main_app/api/family/0', 204, ''],
])('%s %s answers %i', async (method, path, status, body) => {
  const answer = await ask(cloud, method, path, { token });
  expect([answer.status, answer.body]).toEqual([status, body]);
  const headers = ['access-control-allow-origin', 'access-control-expose-headers', 'cache-control'];
  expect(headers.map((name) => answer.headers.get(name))).toEqual([
    '*',
    'WWW-Authenticate',
    'no-store',
  ]);
});

test('paths and headers that no browser sends lead nowhere', async () => {
  const get = (path: string, host = 'x') =>
    sendRaw(`GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: close\r\n\r\n`);
  expect(await get('/../secret.txt')).toMatch(/^HTTP\/1.1 404/);
  expect(await get('//')).toMatch(/^HTTP\/1.1 /);
  expect(await sendRaw('nonsense\r\n\r\n')).toMatch(/^HTTP\/1.1 400/);
  const list = await get('/backend/main_app/api/country/list', '"><script>');
  expect(list).not.toContain('<script>');
  expect((await ask(cloud, 'GET', '/health')).status).toBe(200);
});

test('frames without sense are ignored, and too large ones end only their own socket', async () => {
  const line = await openLine(cloud, token);
  for (const frame of [
    '{',
    '[]',
    'null',
    '{"command":"constructor"}',
    '{"command":"update_state"}',
  ]) {
    line.send(frame);
  }
  line.send({ command: 'update_state', pk: 1, index: 0, data: [1] });
  line.send({ command: 'update_state', pk: '1', index: 0, data: { value: 1 } });
  line.send({ command: 'launch_scene', pk: 999 });
  line.send({ command: 'get_state', pk: 1 });
  expect(part(await line.next('new_state'), 'registration', 'device', 'channels', 0)).toMatchObject(
    {
      version: 1,
    },
  );
  const other = await openLine(cloud, token);
  other.send('x'.repeat(2 * 1024 * 1024));
  await other.closed;
  line.send({ command: 'get_state', pk: 1 });
  await line.next('new_state');
});

test('other people’s devices and scenes are beyond reach of the socket', async () => {
  const line = await openLine(cloud, await signIn(cloud, MEMBER));
  const owner = await openLine(cloud, token);
  for (const pk of [25, 21]) {
    line.send({ command: 'get_state', pk });
    line.send({
      command: 'update_state',
      pk,
      index: 0,
      data: { value: 1, pairing: 0, channel: 1 },
    });
    line.send({ command: 'settings_update', pk, settings: { lock: 1 } });
    line.send({ command: 'firmware_update', pk });
  }
  line.send({ command: 'launch_scene', pk: 1 });
  line.send({ command: 'get_state', pk: 1 });
  expect(part(await line.next('new_state'), 'registration', 'pk')).toBe(1);
  expect([...line.unread(), ...owner.unread()]).toEqual([]);
});

test('a code counts for its number and reason, once', async () => {
  const contact = { phone_number: '7700900600', country: 1 };
  const send = (reason: number, phone = contact.phone_number) =>
    ask(cloud, 'POST', 'v1/code/send/ORIVAN', {
      json: { ...contact, phone_number: phone, reason },
    });
  const verify = (reason: number, code: string) =>
    ask(cloud, 'POST', 'code/verify', { json: { ...contact, reason, code } });

  expect((await send(1, '7700900101')).status).toBe(400);
  expect((await send(3)).status).toBe(400);
  expect((await send(1)).status).toBe(200);
  expect((await verify(1, '123456')).status).toBe(200);
  expect((await verify(1, '000000')).status).toBe(400);
  expect((await verify(2, '123456')).status).toBe(400);
  await signUp(cloud, contact.phone_number);
  expect((await verify(1, '123456')).status).toBe(400);
});

test('a session that ended is refused, and its socket is told so', async () => {
  const ending = await signIn(cloud, OWNER);
  const line = await openLine(cloud, ending);
  await ask(cloud, 'POST', 'user/logout', { json: { token: ending } });
  expect(await line.closed).toBe(4401);
  expect((await ask(cloud, 'GET', 'user/info', { token: ending })).status).toBe(401);
  expect(await (await openLine(cloud, 'unknown')).closed).toBe(4401);
  expect((await ask(cloud, 'POST', 'user/logout', { json: { token: 'unknown' } })).status).toBe(
    200,
  );
});
