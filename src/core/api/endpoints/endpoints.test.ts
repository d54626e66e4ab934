import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { applyCompanyDetail } from '../../config/runtimeConfig';
import { liveHome } from '../../family/liveHome';
import type { Registration } from '../../model/types';
import { appIdStore } from '../../session/appIdStore';
import { sessionStore } from '../../session/sessionStore';
import { codeApi } from './codeApi';
import { familyApi } from './familyApi';
import { productApi } from './productApi';
import { registrationApi } from './registrationApi';
import { sceneApi } from './sceneApi';
import { userApi } from './userApi';
import { zoneApi } from './zoneApi';
import type { ApiResponse } from '../response';
import { voiceAssistantApi } from './voiceAssistantApi';

vi.mock('../../../platform/buildSettings');
vi.mock('../../../platform/dataStore');
vi.mock('../../../platform/network');
vi.mock('../../../platform/randomId');
vi.mock('../../../platform/secureStore');

const API = 'http://service.test/backend/main_app/api/';

type Answer = [status: number, body: unknown] | 'lost' | 'never';

/** The service as a table of answers, by path or by method and path; everything else is an empty success. */
const answers = new Map<string, Answer>();

const service = vi.fn(async (address: string, request: RequestInit) => {
  const path = address.slice(API.length);
  const answer = answers.get(`${request.method} ${path}`) ?? answers.get(path) ?? [200, {}];
  if (answer === 'lost') throw new TypeError('Failed to fetch');
  if (answer !== 'never') return new Response(JSON.stringify(answer[1]), { status: answer[0] });
  return new Promise<Response>((_, reject) => {
    request.signal?.addEventListener('abort', () => reject(new Error('aborted')));
  });
});

const requests = () =>
  service.mock.calls.map(([address, { method }]) => `${method} ${address.slice(API.length)}`);

beforeEach(async () => {
  vi.stubGlobal('fetch', service);
  await sessionStore.signIn('secret', sessionStore.getSnapshot().generation);
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
  service.mockClear();
  answers.clear();
});

it('builds the addresses that differ from the rest', async () => {
  const options = {};
  await sceneApi.getSceneList(7, options);
  await sceneApi.getSceneList(7, 3, options);
  await sceneApi.deleteScene(5);
  await productApi.getProductList(4);
  const brand = { brand_en: 'a', logo_square: 'b', logo_complete: 'c', welcome_poster: 'd' };
  applyCompanyDetail({ ...brand, primary_color: '#fff', app_name: 'A/B' });
  await codeApi.sendCode({ phone_number: '9', country: 1, reason: 1 });
  await registrationApi.deleteRegistration('../member/3?x=1#');
  expect(requests()).toEqual([
    'GET v1/scene/list/7?page=1',
    'GET v1/scene/list/7?page=3',
    'DELETE scene/5',
    'GET product/list/ORIVAN/4',
    'POST v1/code/send/A%2FB',
    'DELETE registration/..%2Fmember%2F3%3Fx%3D1%23',
  ]);
  expect(() => registrationApi.deleteRegistration('..')).toThrow('INVALID_ID');
});

it.each([
  ['GET', 10_000, () => userApi.getUserInfo()],
  ['GET', 60_000, () => userApi.getUserInfo({ timeout: 60_000 })],
  ['PUT', 30_000, () => sceneApi.updateScene(5, {})],
  ['POST', 60_000, () => voiceAssistantApi.sendVoiceCommand(new FormData(), { timeout: 5 })],
])('%s gives up after %d ms', async (_method, wait, ask) => {
  vi.useFakeTimers();
  ['user/info', 'v1/scene/5/update', 'v1/assistant/command/'].forEach((path) =>
    answers.set(path, 'never'),
  );
  const settled = vi.fn();
  const reply = ask().then(settled);
  await vi.advanceTimersByTimeAsync(wait - 1);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await reply;
  expect(settled.mock.lastCall?.[0]).toMatchObject({ ok: false, problem: 'TIMEOUT_ERROR' });
});

describe('the check of the session', () => {
  const body = { token: 'secret', device_name: 'Phone', app_version: '5.7.6' };

  it('tells the service who asks', async () => {
    expect(await userApi.status(body)).toMatchObject({ ok: true });
    const app_id = await appIdStore.getAppId();
    const sent = JSON.stringify({ ...body, app_version: 5.76, app_id });
    expect(service.mock.lastCall?.[1].body).toBe(sent);
  });

  it('is not sent when the session changes before or while the id is read', async () => {
    const { generation } = sessionStore.getSnapshot();
    const reading = userApi.status(body);
    await sessionStore.signOut();
    const replies = [await reading, await userApi.status(body, { sessionGeneration: generation })];
    for (const reply of replies) {
      expect(reply).toMatchObject({ ok: false, cancelled: true, sessionGeneration: generation });
    }
    expect(service).not.toHaveBeenCalled();
  });

  it('rejects a version that the service does not know', async () => {
    await expect(userApi.status({ ...body, app_version: 'next' })).rejects.toThrow(
      'UNSUPPORTED_BACKEND_APP_VERSION',
    );
  });
});

describe('a home', () => {
  const registration = (pk: number) => ({ pk, name: 'Lamp', device: { channels: [] } });
  const home = {
    pk: 7,
    name: 'Home',
    zones: [
      { pk: 1, name: 'Hall', permission: { level: 1 }, registrations: [registration(11)] },
      { pk: 2, name: 'Safe', permission: { level: 1 }, registrations: [registration(12)] },
      { pk: 3, name: 'Attic', registrations: [] },
    ],
  };
  const zones = [
    { pk: '1', permission: { level: 2 } },
    { pk: 2, permission: { level: 4 } },
  ];

  const load = (deep: Answer, list: Answer) => {
    answers.set('family/deep/7', deep).set('zone/list/7', list);
    return familyApi.getFamilyDeep(7);
  };

  it('holds the rooms that the user may see, with their rights', async () => {
    const reply = await load([200, home], [200, zones]);
    expect(reply).toMatchObject({
      ok: true,
      data: { pk: 7, zones: [{ pk: 1, permission: { level: 2 } }] },
    });
  });

  it.each<[string, Answer, Answer, object]>([
    ['refused', [404, {}], [200, zones], { status: 404, accessUnavailable: true }],
    [
      'refused in its rooms',
      [200, home],
      [403, {}],
      { status: 403, accessUnavailable: true, permissionReadFailed: true },
    ],
    [
      'unusable',
      [200, { ...home, zones: null }],
      [200, zones],
      { problem: 'INVALID_RESPONSE', accessUnavailable: false },
    ],
    [
      'without clear rights',
      [200, home],
      [200, [...zones, zones[0]]],
      { problem: 'INVALID_RESPONSE', accessUnavailable: false },
    ],
    ['cut off', 'lost', 'lost', { problem: 'CONNECTION_ERROR', accessUnavailable: false }],
    [
      'cut off in its rooms',
      [200, home],
      'lost',
      { accessUnavailable: false, permissionReadFailed: true },
    ],
    ['broken', [502, {}], [200, zones], { status: 502, accessUnavailable: false }],
  ])('that is %s says whether access is lost', async (_case, deep, list, reply) => {
    expect(await load(deep, list)).toMatchObject({ ok: false, ...reply });
  });

  it('of an ended session is dropped', async () => {
    const reply = load('never', [200, zones]);
    await sessionStore.signOut();
    expect(await reply).toMatchObject({ ok: false, cancelled: true, data: null });
  });
});

it('sends the changes of one thing one after another, and none of an ended session', async () => {
  answers.set('scene/5', 'never');
  const first = sceneApi.deleteScene(5);
  const second = sceneApi.toggleScene(5, false);
  const other = sceneApi.toggleScene(6, true);
  expect(await other).toMatchObject({ ok: true });
  expect(requests()).toEqual(['DELETE scene/5', 'POST v1/scene/6/toggle']);
  await sessionStore.signOut();
  await sessionStore.signIn('another', sessionStore.getSnapshot().generation);
  expect(await Promise.all([first, second])).toMatchObject([
    { cancelled: true },
    { cancelled: true },
  ]);
  expect(requests()).toHaveLength(2);
});

it('puts a change of a device over what others made of it', async () => {
  const lamp = { pk: 3, name: 'Lamp', zone: { pk: 10 }, device: { channels: [] } };
  answers.set('registration/3', [200, { ...lamp, name: 'Floor lamp' }]);
  const move = { over: ({ name }: Registration) => ({ name, zone_pk: 11 }), isIn: () => false };
  expect(await registrationApi.updateRegistration(3, move)).toMatchObject({ ok: true });
  expect(service.mock.lastCall?.[1].body).toBe('{"name":"Floor lamp","zone_pk":11}');
});

const newDevice = { module_info: {}, family_pk: 1, reg_id: 'a' };
const number = { phone_number: '77', country: 1, reason: 2, code: '1' } as const;

it.each<[string, () => Promise<ApiResponse>, Record<string, Answer>, boolean]>([
  [
    'a name that arrived',
    () => zoneApi.updateZone(4, 'Attic'),
    { 'PUT zone/4': 'lost', 'GET zone/4': [200, { name: 'Attic' }] },
    true,
  ],
  [
    'a name that did not',
    () => zoneApi.updateZone(4, 'Attic'),
    { 'PUT zone/4': 'lost', 'GET zone/4': [200, { name: 'Hall' }] },
    false,
  ],
  [
    'a deletion that arrived',
    () => zoneApi.deleteZone(4),
    { 'DELETE zone/4': 'lost', 'GET zone/4': [404, {}] },
    true,
  ],
  ['a deletion that nobody can tell of', () => zoneApi.deleteZone(4), { 'zone/4': 'lost' }, false],
  [
    'one’s own new number',
    () => userApi.phoneNumberChange(number),
    { 'user/phone_number/change': [400, {}], 'user/info': [200, { phone_number: '77' }] },
    true,
  ],
  [
    'the number of somebody else',
    () => userApi.phoneNumberChange(number),
    { 'user/phone_number/change': [400, {}], 'user/info': [200, { phone_number: '55' }] },
    false,
  ],
])('reads the service before it calls a change refused: %s', async (_, change, table, ok) => {
  Object.entries(table).forEach(([path, answer]) => answers.set(path, answer));
  expect(await change()).toMatchObject({ ok });
});

describe('a room that was made on a line that died right after', () => {
  const attic = { pk: 4, name: 'Attic' };
  const makeInVain = async () => {
    service.mockResolvedValueOnce(new Response('[{"pk":3,"name":"Hall"}]'));
    const lost = new TypeError('Failed to fetch');
    service.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
    expect(await zoneApi.createZone(7, 'Attic')).toMatchObject({ ok: false });
    expect(requests()).toEqual(['GET zone/list/7', 'POST zone/7', 'GET zone/list/7']);
    service.mockClear();
  };

  it.each([
    ['is found by the next try, also that of another form', 'Attic', undefined],
    ['gets the name that its form holds by then', 'Loft', 'Attic'],
  ])('%s', async (_, name, firstName) => {
    await makeInVain();
    answers.set('zone/list/7', [200, [{ pk: 3, name: 'Hall' }, attic]]);
    answers.set('PUT zone/4', [200, { ...attic, name }]);
    expect(await zoneApi.createZone(7, name, firstName)).toMatchObject({ data: { pk: 4, name } });
    expect(requests()).toEqual(['GET zone/list/7', 'PUT zone/4']);
  });

  it('is no longer looked for when somebody else may have made a room of that name', async () => {
    await makeInVain();
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * 60_000 });
    answers.set('zone/list/7', [200, [{ pk: 3, name: 'Hall' }, attic]]);
    answers.set('POST zone/7', [200, { pk: 5, name: 'Loft' }]);
    await zoneApi.createZone(7, 'Loft', 'Attic');
    vi.useRealTimers();
    expect(requests()).toEqual(['GET zone/list/7', 'POST zone/7']);
  });

  it('is left alone by a form for another room, and by the next one of its name', async () => {
    await makeInVain();
    answers.set('zone/list/7', [200, [attic]]).set('POST zone/7', [200, {}]);
    await zoneApi.createZone(7, 'Loft');
    await zoneApi.createZone(7, 'Attic');
    await zoneApi.createZone(7, 'Attic');
    const changes = requests().filter((request) => !request.startsWith('GET'));
    expect(changes).toEqual(['POST zone/7', 'PUT zone/4', 'POST zone/7']);
  });
});

it('tells the live home whatever the service answers about a device', async () => {
  const lamp = { pk: 3, name: 'Lamp', device: { pk: 30, device_id: 'a', channels: [] } };
  const room = { pk: 10, name: 'Hall', permission: { level: 1 }, registrations: [lamp] };
  liveHome.takeHome({ pk: 1, name: 'Home', zones: [room] }, liveHome.moment());
  liveHome.show({ isShown: true, isConfirmed: true });
  answers.set('registration/3', [200, { ...lamp, name: 'Floor lamp' }]);
  await registrationApi.getRegistration(3);
  expect(liveHome.device(3)?.name).toBe('Floor lamp');
  answers.set('registration/3', [404, {}]);
  // Whoever was removed from the home finds nothing either, though it still exists.
  answers.set('zone/list/1', [404, {}]);
  expect(await registrationApi.deleteRegistration(3)).toMatchObject({ ok: false, status: 404 });
  expect(liveHome.device(3)).not.toBeNull();
  // The browser repeated a request whose reply was lost: the device had gone with the first one.
  answers.delete('zone/list/1');
  expect(await registrationApi.deleteRegistration(3)).toMatchObject({ ok: true });
  expect(liveHome.device(3)).toBeNull();
});

it.each<[string, number, () => Promise<ApiResponse>, doubts: number]>([
  ['a device that is gone', 404, () => registrationApi.getRegistration(3), 1],
  ['a scene that is not the user’s any more', 403, () => sceneApi.toggleScene(5, true), 1],
  ['a scene that a removed user deletes', 404, () => sceneApi.deleteScene(5), 1],
  ['the scenes', 403, () => sceneApi.getSceneList(1), 1],
  ['a new room, since the home is gone', 404, () => zoneApi.createZone(1, 'Attic'), 1],
  ['the home itself', 404, () => familyApi.getFamilyDeep(1), 0],
  ['a new device', 403, () => registrationApi.createRegistration(newDevice), 0],
  ['a device, for the moment', 500, () => registrationApi.getRegistration(3), 0],
])('has the home read anew when the service refuses %s', async (_, status, ask, doubts) => {
  const registrations = ['registration/3', 'registration/0'];
  const scenes = ['v1/scene/5/toggle', 'scene/5', 'v1/scene/list/1?page=1'];
  for (const path of [...registrations, ...scenes, 'family/deep/1', 'zone/list/1'])
    answers.set(path, [status, {}]);
  liveHome.clear();
  const doubted = vi.fn();
  const stop = liveHome.whenDoubted(doubted);
  expect(await ask()).toMatchObject({ ok: false });
  stop();
  expect(doubted).toHaveBeenCalledTimes(doubts);
});
