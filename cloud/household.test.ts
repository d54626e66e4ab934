import { beforeEach, expect, test } from 'vitest';
import { MEMBER, OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';
import type { Sent } from './testClient.ts';

// What people change in a home shows to everyone who may see it, and what they remove is gone.

const cloud = await openCloud();
let owner: string;
let member: string;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  owner = await signIn(cloud, OWNER);
  member = await signIn(cloud, MEMBER);
});

async function read(path: string, token = owner): Promise<unknown> {
  const { status, body } = await ask(cloud, 'GET', path, { token });
  return status === 200 ? body : status;
}

async function change(method: string, path: string, sent: Sent = {}): Promise<unknown> {
  const { status, body } = await ask(cloud, method, path, { token: owner, ...sent });
  expect(status, `${method} ${path}: ${String(part(body, 'error'))}`).toBe(200);
  return body;
}

const names = (list: unknown) =>
  Array.isArray(list) ? list.map((entry) => part(entry, 'name')) : list;

test('rooms are added, renamed, put in order and removed with their devices', async () => {
  const attic = await change('POST', 'zone/1', { form: { name: ' Attic ' } });
  expect(attic).toMatchObject({ name: 'Attic', permission: { level: 1, delete: true } });
  expect(part(await read('zone/list/1', member), 5)).toMatchObject({ permission: { level: 2 } });

  await change('PUT', `zone/${Number(part(attic, 'pk'))}`, { form: { name: 'Loft' } });
  await change('POST', 'zone/order/1', { json: { item: 5, index: 1 } });
  await change('DELETE', 'zone/3');
  const rooms = ['Living room', 'Loft', 'Kitchen', 'Bathroom', 'Store room'];
  expect(names(await read('zone/list/1'))).toEqual(rooms);
  expect(names(part(await read('family/deep/1'), 'zones'))).toEqual(rooms);
  expect(await read('registration/14')).toBe(404);
  expect(await read('zone/3')).toBe(404);
  expect(await read('access/list/1001')).toHaveLength(5);
});

test('devices are renamed, moved and put in order', async () => {
  const channels = [{ index: 1, name: 'Shelf' }];
  const moved = await change('PUT', 'registration/2', {
    json: { name: 'Old light', zone_pk: 5, channels },
  });
  expect(moved).toEqual(await read('registration/2'));
  expect(moved).toMatchObject({ name: 'Old light', zone: { pk: 5, name: 'Store room' } });
  expect(names(part(moved, 'device', 'channels'))).toEqual(['Centre', 'Shelf']);

  await change('POST', 'registration/order/1', { json: { item: 0, index: 1 } });
  const zones = part(await read('family/deep/1'), 'zones');
  expect(names(part(zones, 0, 'registrations'))).toEqual([
    'Wall lights',
    'Floor lamp',
    'Terrace lights',
    'Lake curtain',
    'Shelf lighting',
    'Reading lamp',
    'Dining table lights',
  ]);
  expect(names(part(zones, 4, 'registrations'))).toEqual(['Old light']);
});

test('a device says what its reader may change, and where it stands on the plan', async () => {
  const rights = async (pk: number, token: string) =>
    Object.values(Object(part(await read(`registration/${pk}`, token), 'permission')));
  const [all, none] = [Array(4).fill(true), Array(4).fill(false)];
  expect(await rights(1, owner)).toEqual(all);
  expect(await rights(1, member)).toEqual(none);
  expect(await rights(14, member)).toEqual(all);
  const places = [await read('registration/2'), await read('registration/3')];
  expect(places).toMatchObject([
    { floor_plan_active: true, floor_plan_x: 250, floor_plan_y: 170 },
    { floor_plan_active: false },
  ]);
  expect(await read('family/deep/1')).toMatchObject({
    floor_plan_active: true,
    floor_plan_scale: 8,
  });
  expect(await read('family/deep/2')).toMatchObject({ floor_plan_active: false });
});

test('people join a home, see what they may, and leave it', async () => {
  const code = part(await read('user/info', member), 'user_id');
  const joined = await change('POST', 'member/2', { json: { user_id: code } });
  expect(joined).toMatchObject({ is_admin: false, permission: { edit: true } });
  expect(names(await read('family/list', member))).toEqual(['Lake House', 'Workshop', 'Studio']);
  expect(part(await read('family/deep/2', member), 'permission')).toEqual({
    edit: false,
    delete: false,
    leave: true,
  });

  const access = part(await read(`access/list/${Number(part(joined, 'pk'))}`), 0);
  expect(access).toMatchObject({ zone: { name: 'Hall' }, level: 2 });
  await change('PUT', `access/${Number(part(access, 'pk'))}`, { json: { level: 4 } });
  expect(await read('registration/25', member)).toBe(403);

  await change('DELETE', `member/${Number(part(joined, 'pk'))}`);
  expect(await read('family/deep/2', member)).toBe(404);
  await change('DELETE', 'family/1', { token: member });
  expect(names(await read('family/list', member))).toEqual(['Studio']);
  expect(await read('member/list/1')).toMatchObject({ owner: { is_me: true }, members: [] });
});

test('a home is made, renamed, and removed by its owner with everything in it', async () => {
  const cabin = await change('POST', 'family/0', { form: { name: 'Cabin', family_pic: '' } });
  expect(cabin).toMatchObject({
    permission: { edit: true, delete: true, leave: false },
    zones: [],
  });
  await change('PUT', `family/${Number(part(cabin, 'pk'))}`, { form: { name: 'Chalet' } });
  const line = await openLine(cloud, member);
  await change('DELETE', 'family/1');
  expect(names(await read('family/list'))).toEqual(['Workshop', 'Chalet']);
  expect(names(await read('family/list', member))).toEqual(['Studio']);
  for (const path of ['registration/1', 'zone/1', 'v1/scene/list/1', 'member/1001']) {
    expect(await read(path), path).toBe(404);
  }
  // Its scenes and its devices' timers are gone too.
  await control(cloud, 'POST', '/clock', { advanceMs: 3 * 86_400_000 });
  line.send({ command: 'get_state', pk: 33 });
  expect(part(await line.next('new_state'), 'registration', 'pk')).toBe(33);
});

test('the voice assistant switches the first light that the speaker may use', async () => {
  const say = async (home: string, audio = 'sound') => {
    const form = { family_id: home, audio: new Blob([audio]) };
    const reply = await ask(cloud, 'POST', 'v1/assistant/command/', { token: member, form });
    return reply.status === 200 ? part(reply.body, 'status') : reply.status;
  };
  const values = async () => {
    const lamps = [await read('registration/1'), await read('registration/2')];
    return lamps.map((lamp) => part(lamp, 'device', 'channels', 0, 'data', 'value'));
  };
  expect(await say('1')).toBe('SUCCESS');
  expect(await values()).toEqual([1, 0]);
  await control(cloud, 'PATCH', '/devices/1', { online: false });
  await say('1');
  expect(await values()).toEqual([1, 1]);
  await say('1');
  expect(await values()).toEqual([1, 0]);
  await control(cloud, 'PATCH', '/devices/33', { online: false });
  expect(await say('3')).toBe('NO_ACTION');
  expect(await say('1', '')).toBe(400);
});

test('a person sees the own devices that are signed in, and signs others out', async () => {
  const line = await openLine(cloud, owner);
  const other = await signIn(cloud, OWNER);
  const sessions = await read('session/list');
  expect(sessions).toEqual([
    expect.objectContaining({ pk: 1, is_online: false, device_name: 'Kitchen tablet' }),
    expect.objectContaining({ pk: 2, is_online: false, platform: 'web' }),
    expect.objectContaining({ is_online: true }),
    expect.objectContaining({ is_online: false }),
  ]);
  await change('DELETE', `session/${Number(part(sessions, 3, 'pk'))}`);
  expect(await read('user/info', other)).toBe(401);
  line.close();
  await expect.poll(async () => part(await read('session/list'), 2, 'is_online')).toBe(false);
  expect(await read('session/list')).toHaveLength(3);
});
