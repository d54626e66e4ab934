import { beforeEach, expect, test } from 'vitest';
import { MEMBER, OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';

// The road of a new device: its access point, the household's Wi-Fi, and the home.

const cloud = await openCloud();
let token: string;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  token = await signIn(cloud, OWNER);
});

const advance = (advanceMs: number) => control(cloud, 'POST', '/clock', { advanceMs });

/** Product 2 is a switch, 1 the plug with older firmware. */
async function accessPoint(product: number) {
  const { body } = await ask(cloud, 'GET', `product/detail/${product}`, { token });
  const path = `${new URL(String(part(body, 'firmware', 'local_url'))).pathname}/api/registration`;
  return {
    info: async () => (await ask(cloud, 'GET', `${path}/info`)).body,
    status: async () => part((await ask(cloud, 'GET', `${path}/status`)).body, 'status'),
    networks: (query = '') => ask(cloud, 'GET', `${path}/networks${query}`),
    credentials: (ssid: string, password: string, regId = 'one') =>
      ask(cloud, 'POST', `${path}/credentials`, { form: { ssid, password, reg_id: regId } }),
  };
}

const register = (moduleInfo: unknown, regId = 'one', family = 1, as = token) =>
  ask(cloud, 'POST', 'registration/0', {
    token: as,
    json: { module_info: moduleInfo, family_pk: family, reg_id: regId },
  });

test('scans, refuses a wrong password, joins and registers', async () => {
  const device = await accessPoint(2);
  const info = await device.info();
  expect((await device.networks()).body).toEqual({ status: 'scanning', networks: [] });
  await advance(1000);
  expect((await device.networks()).body).toMatchObject({
    status: 'ready',
    networks: [{ ssid: 'Maple', secure: true }, { ssid: 'Maple Guest', secure: false }, {}, {}],
  });
  expect((await device.networks('?refresh=1')).body).toMatchObject({ status: 'scanning' });
  await advance(1000);
  expect((await device.networks()).body).toMatchObject({ status: 'ready' });
  expect((await device.credentials('', 'x')).status).toBe(400);

  await device.credentials('Maple', 'wrong');
  expect(await device.status()).toBe('testing');
  await advance(2000);
  expect(await device.status()).toBe('failed');
  expect((await register(info)).status).toBe(404);

  await device.credentials('Maple', 'maple-wifi');
  await advance(2000);
  expect(await device.status()).toBe('success');
  expect((await register(info, 'another')).status).toBe(404);

  const line = await openLine(cloud, token);
  const { status, body } = await register(info);
  expect(status).toBe(200);
  expect(body).toMatchObject({
    name: 'One-gang switch',
    zone: { pk: 1 },
    device: { is_online: false },
  });
  expect((await register(info)).body).toEqual(body);
  await advance(2000);
  expect(part(await line.next('new_state'), 'registration')).toMatchObject({
    pk: part(body, 'pk'),
    device: { is_online: true },
  });
  // The next device of this kind waits to be set up.
  expect(await device.info()).not.toEqual(info);
  expect(await device.status()).toBe('idle');
});

test('tries the network that was named last', async () => {
  const device = await accessPoint(2);
  const info = await device.info();
  await device.credentials('Maple', 'maple-wifi');
  await advance(1000);
  await device.credentials('Maple', 'wrong');
  await advance(1000);
  expect(await device.status()).toBe('testing');
  await advance(1000);
  expect(await device.status()).toBe('failed');
  await device.credentials('Maple', 'maple-wifi');
  await advance(2000);
  await device.credentials('Maple', 'wrong');
  expect((await register(info)).status).toBe(404);
});

test('belongs to one home at a time, and is the same device in the next', async () => {
  const device = await accessPoint(2);
  const info = await device.info();
  await device.credentials('Maple Guest', '');
  await advance(2000);
  const first = await register(info);
  const member = await signIn(cloud, MEMBER);
  expect(await register(info, 'one', 3, member)).toMatchObject({
    status: 403,
    body: { status: 0 },
  });

  await ask(cloud, 'DELETE', `registration/${Number(part(first.body, 'pk'))}`, { token });
  const next = await device.info();
  const second = await register(info);
  expect(await device.info()).toEqual(next);
  expect(part(second.body, 'pk')).not.toBe(part(first.body, 'pk'));
  for (const key of ['pk', 'device_id', 'mac_address']) {
    expect(part(second.body, 'device', key)).toBe(part(first.body, 'device', key));
  }
});

test('the access point goes away after success and comes back for whoever missed it', async () => {
  const device = await accessPoint(2);
  const info = await device.info();
  await device.credentials('Maple Guest', '');
  await advance(6900);
  expect(await device.status()).toBe('success');
  await advance(200);
  await expect(device.status()).rejects.toThrow();
  await advance(60_000);
  expect(await device.status()).toBe('idle');
  expect((await register(info)).status).toBe(404);
});

test('older firmware knows neither status nor networks, and leaves with the credentials', async () => {
  const device = await accessPoint(1);
  const info = await device.info();
  expect((await device.networks()).status).toBe(404);
  await device.credentials('Maple', 'maple-wifi');
  await expect(device.info()).rejects.toThrow();
  expect((await register(info)).status).toBe(404);
  await advance(2000);
  expect((await register(info)).status).toBe(200);
});

test('a home without a room gets one for its first device', async () => {
  const form = { name: 'Cabin', family_pic: '' };
  const home = await ask(cloud, 'POST', 'family/0', { token, form });
  const device = await accessPoint(3);
  const info = await device.info();
  await device.credentials('Maple Guest', '');
  await advance(2000);
  const { body } = await register(info, 'one', Number(part(home.body, 'pk')));
  expect(part(body, 'zone', 'name')).toBeTypeOf('string');
});
