import { expect, test } from 'vitest';
import { ROUTES } from './rest/routes.ts';
import {
  MEMBER,
  OWNER,
  ask,
  control,
  openCloud,
  openLine,
  part,
  signIn,
  signUp,
} from './testClient.ts';
import type { Sent } from './testClient.ts';

// In the Lake House the member edits the bedroom (3), uses the living room (1), sees the
// kitchen (2) and is kept out of the bathroom (4).
const MEMBERSHIP = 1001;
const BATHROOM_ACCESS = 1003;

const scene = { name: 'Test', description: '', active: false };
const content = { moments: [], conditions: [], actions: [] };
const noChange = Object.fromEntries(
  ['moments', 'conditions', 'actions'].flatMap((part) => [
    [`delete_${part}`, []],
    [`add_${part}`, []],
  ]),
);
const device = { name: 'New name', zone_pk: 3 };
const contact = { phone_number: '7700900777', country: 1, code: '123456', reason: 2 };

/** Statuses for owner, admin, member and stranger. */
type Row = [request: string, statuses: string, sent?: Sent];

const ROWS: Row[] = [
  ['POST introduction/list', '200 200 200 200', { json: { version: 5.76 } }],
  [
    'POST user/status',
    '200 200 200 200',
    { json: { app_id: 'a', device_name: 'b', app_version: 5.76 } },
  ],
  ['GET user/info', '200 200 200 200'],
  ['GET user/profile', '200 200 200 200'],
  [
    'PUT user/profile',
    '200 200 200 200',
    { form: { first_name: 'A', last_name: 'B', city: '', birth_date: '' } },
  ],
  ['GET user/google_account', '200 200 200 200'],
  ['POST user/google_account', '200 200 200 200', { json: { access_token: 'x' } }],
  // Nothing but an unknown token may answer 401.
  [
    'POST user/password/change',
    '400 400 400 400',
    { json: { password_old: 'wrong', password_new: 'better' } },
  ],
  ['POST user/phone_number/change', '400 400 400 400', { json: contact }],
  ['GET session/list', '200 200 200 200'],
  ['DELETE session/1', '200 404 404 404'],
  ['GET family/list', '200 200 200 200'],
  ['GET family/deep/1', '200 200 200 404'],
  ['GET family/deep/99', '404 404 404 404'],
  ['POST family/0', '200 200 200 200', { form: { name: 'Mine', family_pic: '' } }],
  ['PUT family/1', '200 200 403 404', { form: { name: 'Ours' } }],
  ['DELETE family/1', '200 200 200 404'],
  ['GET zone/list/1', '200 200 200 404'],
  ['POST zone/order/1', '200 200 403 404', { json: { item: 0, index: 1 } }],
  ['GET zone/2', '200 200 200 404'],
  ['GET zone/4', '200 200 403 404'],
  ['POST zone/1', '200 200 403 404', { form: { name: 'Attic' } }],
  ['PUT zone/3', '200 200 403 404', { form: { name: 'Attic' } }],
  ['DELETE zone/3', '200 200 403 404'],
  ['GET member/list/1', '200 200 403 404'],
  [`GET member/${MEMBERSHIP}`, '200 200 403 404'],
  ['POST member/1', '400 403 403 404', { json: { user_id: 'unknown' } }],
  [`PUT member/${MEMBERSHIP}`, '200 403 403 404', { json: { is_admin: true } }],
  [`DELETE member/${MEMBERSHIP}`, '200 403 403 404'],
  [`GET access/list/${MEMBERSHIP}`, '200 403 403 404'],
  [`PUT access/${BATHROOM_ACCESS}`, '200 403 403 404', { json: { level: 1 } }],
  ['GET registration/9', '200 200 200 404'],
  ['GET registration/21', '200 200 403 404'],
  ['PUT registration/14', '200 200 200 404', { json: device }],
  ['PUT registration/1', '200 200 403 404', { json: device }],
  ['PUT registration/14', '200 200 403 404', { json: { ...device, zone_pk: 1 } }],
  ['PUT registration/14', '400 400 400 404', { json: { ...device, zone_pk: 6 } }],
  ['DELETE registration/14', '200 200 200 404'],
  ['DELETE registration/1', '200 200 403 404'],
  ['POST registration/order/3', '200 200 403 404', { json: { item: 0, index: 1 } }],
  // 404: no device has joined.
  [
    'POST registration/0',
    '404 404 403 404',
    { json: { module_info: { mac_address: 'x' }, family_pk: 1, reg_id: 'x' } },
  ],
  ['GET firmware/update/13', '200 200 403 404'],
  ['GET v1/scene/list/1', '200 200 403 404'],
  [
    'POST v1/scene/create',
    '200 200 403 404',
    { json: { family: 1, list_index: 0, ...scene, ...content } },
  ],
  ['PUT v1/scene/5/update', '200 200 403 404', { json: { ...scene, ...noChange } }],
  ['POST v1/scene/5/toggle', '200 200 403 404', { json: { active: true } }],
  ['DELETE scene/5', '200 200 403 404'],
  ['GET category/list/ORIVAN', '200 200 200 200'],
  ['GET product/list/ORIVAN/3', '200 200 200 200'],
  ['GET product/detail/1', '200 200 200 200'],
  [
    'POST v1/assistant/command/',
    '200 200 200 404',
    { form: { family_id: '1', audio: new Blob(['sound']) } },
  ],
];

const cloud = await openCloud();

const ROLES = {
  owner: () => signIn(cloud, OWNER),
  async admin() {
    const json = { is_admin: true };
    await ask(cloud, 'PUT', `member/${MEMBERSHIP}`, { json, token: await signIn(cloud, OWNER) });
    return signIn(cloud, MEMBER);
  },
  member: () => signIn(cloud, MEMBER),
  stranger: () => signUp(cloud),
};

test.each(ROWS)('%s answers %s', async (request, expected, sent = {}) => {
  const [method = '', path = ''] = request.split(' ');
  const statuses = [];
  for (const arrive of Object.values(ROLES)) {
    await control(cloud, 'POST', '/reset');
    const token = await arrive();
    statuses.push((await ask(cloud, method, path, { ...sent, token })).status);
  }
  expect(statuses.join(' ')).toBe(expected);

  const { status, headers, body } = await ask(cloud, method, path, { ...sent, token: 'ended' });
  expect([status, headers.get('www-authenticate')]).toEqual([401, 'Token']);
  expect(part(body, 'error')).toBeTypeOf('string');
});

test('the rows above cover every request that needs a token', () => {
  const pattern = (request: string) =>
    request
      .replace(/\/$/, '')
      .replace('ORIVAN', '$')
      .replace(/\b[1-9]\d*\b/g, '#');
  const covered = new Set(ROWS.map(([request]) => pattern(request)));
  const needed = ROUTES.filter(({ open }) => !open).map(({ method, path }) => `${method} ${path}`);
  expect(needed.filter((request) => !covered.has(request))).toEqual([]);
});

test('a blocked room is nowhere: not in the home, in no report and in no answer', async () => {
  await control(cloud, 'POST', '/reset');
  const token = await signIn(cloud, MEMBER);
  const home = await ask(cloud, 'GET', 'family/deep/1', { token });
  const rooms = part(home.body, 'zones');
  expect(Array.isArray(rooms) && rooms.map((room) => part(room, 'name'))).toEqual([
    'Living room',
    'Kitchen',
    'Bedroom',
    'Store room',
  ]);

  const line = await openLine(cloud, token);
  await control(cloud, 'PATCH', '/devices/21', { data: { 0: { value: 1 } } });
  await control(cloud, 'PATCH', '/devices/30', { online: true });
  line.send({ command: 'get_state', pk: 21 });
  line.send({ command: 'get_state', pk: 1 });
  expect(part(await line.next('new_state'), 'registration', 'pk')).toBe(1);
});

test('who stops being admin gets the former levels back', async () => {
  await control(cloud, 'POST', '/reset');
  const owner = await signIn(cloud, OWNER);
  const member = await signIn(cloud, MEMBER);
  const levels = async () => {
    const { body } = await ask(cloud, 'GET', 'zone/list/1', { token: member });
    return Array.isArray(body) && body.map((zone) => part(zone, 'permission', 'level'));
  };
  const make = (isAdmin: boolean) =>
    ask(cloud, 'PUT', `member/${MEMBERSHIP}`, { token: owner, json: { is_admin: isAdmin } });
  await make(true);
  expect(await levels()).toEqual([1, 1, 1, 1, 1]);
  await make(false);
  expect(await levels()).toEqual([2, 3, 1, 4, 2]);
});
