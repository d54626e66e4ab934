import { beforeEach, expect, test, vi } from 'vitest';
import { nextRun, writeTime } from './calendar.ts';
import { OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';
import type { Line } from './testClient.ts';

const cloud = await openCloud();
let token: string;
let line: Line;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  token = await signIn(cloud, OWNER);
  line = await openLine(cloud, token);
});

const MINUTE = 60_000;
const advance = (advanceMs: number) => control(cloud, 'POST', '/clock', { advanceMs });
const handle = (pk: number, data: object) =>
  control(cloud, 'PATCH', `/devices/${pk}`, { data: { 0: data } });

async function valueOf(pk: number, key = 'value') {
  const { body } = await ask(cloud, 'GET', `registration/${pk}`, { token });
  return part(body, 'device', 'channels', 0, 'data', key);
}

const floorLamp = { channel: 100, registration: 1 };
/** No scene of the seed that is on touches them, whatever the hour. */
const wallLights = { channel: 300, registration: 3 };
const readingLamp = { channel: 700, registration: 7 };
const on = (key: string, val: unknown) => ({ key, op: '==', val });

async function create(family: number, parts: object) {
  const plain = { list_index: 0, active: true, moments: [], conditions: [], actions: [] };
  const json = { family, name: 'Test', description: '', ...plain, ...parts };
  const { status, body } = await ask(cloud, 'POST', 'v1/scene/create', { token, json });
  if (status !== 200) throw new Error(String(part(body, 'error')));
  return Number(part(body, 'pk'));
}

test.each([
  ['once', 1, '2026-01-31T12:30:00+03:30', '2026-01-31T08:59:59Z', '2026-01-31T09:00:00.000Z'],
  ['once, missed', 1, '2026-01-31T09:00:00+00:00', '2026-01-31T09:00:00Z', null],
  ['daily', 2, '2026-01-01T09:00:00+03:30', '2026-03-05T05:30:00Z', '2026-03-06T05:30:00.000Z'],
  ['weekly', 3, '2026-01-01T09:00:00-02:00', '2026-01-09T00:00:00Z', '2026-01-15T11:00:00.000Z'],
  [
    'a short month',
    4,
    '2026-01-31T09:00:00+00:00',
    '2026-02-01T00:00:00Z',
    '2026-02-28T09:00:00.000Z',
  ],
  [
    'and on from there',
    4,
    '2026-01-31T07:00:00-02:00',
    '2026-03-01T00:00:00Z',
    '2026-03-28T09:00:00.000Z',
  ],
  [
    'a leap day',
    5,
    '2024-02-29T09:00:00+00:00',
    '2027-12-01T00:00:00Z',
    '2028-02-28T09:00:00.000Z',
  ],
] as const)('next run: %s', (_what, repeat, time, now, expected) => {
  const run = nextRun({ pk: 1, time, repeat }, Date.parse(now));
  expect(run === null ? null : new Date(run).toISOString()).toBe(expected);
});

test.each([
  ['UTC', '2026-07-01T12:00:00+00:00'],
  ['Asia/Tehran', '2026-07-01T15:30:00+03:30'],
  ['America/St_Johns', '2026-07-01T09:30:00-02:30'],
])('in the time zone %s a time is written as %s', (zone, written) => {
  vi.stubEnv('TZ', zone);
  expect(writeTime(new Date('2026-07-01T12:00:00Z'))).toBe(written);
  vi.unstubAllEnvs();
});

test('runs at its time, every day, while it is on', async () => {
  const time = writeTime(new Date(Date.now() + 10 * MINUTE));
  const pk = await create(1, {
    moments: [{ time, repeat: 2, active: true }],
    actions: [{ ...wallLights, value: 1, data: {} }],
  });
  await advance(9 * MINUTE);
  expect(await valueOf(3)).toBe(0);
  await advance(MINUTE);
  expect(await valueOf(3)).toBe(1);

  await handle(3, { value: 0 });
  await advance(24 * 60 * MINUTE);
  expect(await valueOf(3)).toBe(1);

  await handle(3, { value: 0 });
  await ask(cloud, 'POST', `v1/scene/${pk}/toggle`, { token, json: { active: false } });
  expect(await line.next('update_scene')).toEqual({ command: 'update_scene', pk, state: 2 });
  await advance(24 * 60 * MINUTE);
  expect(await valueOf(3)).toBe(0);
});

test('a device trigger runs at the step from false to true only, and while it is on', async () => {
  const pk = await create(1, {
    conditions: [{ channel: 1400, condition: { key: 'temp', op: '>=', val: 30 }, active: true }],
    actions: [{ ...floorLamp, value: 1, data: {} }],
  });
  await handle(14, { temp: 30 });
  expect(await valueOf(1)).toBe(1);
  await handle(1, { value: 0 });
  await handle(14, { temp: 31 });
  expect(await valueOf(1)).toBe(0);
  await ask(cloud, 'POST', `v1/scene/${pk}/toggle`, { token, json: { active: false } });
  await handle(14, { temp: 20 });
  await handle(14, { temp: 30 });
  expect(await valueOf(1)).toBe(0);
});

test.each([
  ['a ring', on('ring_event', true), 100],
  ['a visitor at the door', on('mode_event', 'trigger'), 100],
  ['a visitor further off', on('mode_event', 'welcome'), 1000],
])('the doorbell starts a scene by %s', async (_what, condition, distance) => {
  await create(2, {
    conditions: [{ channel: 2900, condition, active: true }],
    actions: [{ channel: 3100, registration: 31, value: 0, data: { switch_ch1: 1 } }],
  });
  await handle(29, { distance_mm: distance });
  expect(await valueOf(31, 'switch_ch1')).toBe(1);
});

test('a datapoint starts a scene only while it is the same, and good', async () => {
  const id = '3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a10';
  const condition = { key: 'value', op: '>', val: 60, datapoint_id: id, revision: 1 };
  await create(2, {
    conditions: [{ channel: 3400, condition, active: true }],
    actions: [{ channel: 3100, registration: 31, value: 0, data: { switch_ch1: 1 } }],
  });
  await handle(34, { value: 70, quality: 2 });
  expect(await valueOf(31, 'switch_ch1')).toBe(0);
  await handle(34, { quality: 1 });
  expect(await valueOf(31, 'switch_ch1')).toBe(1);

  await handle(31, { switch_ch1: 0 });
  await handle(34, { value: 20, title: 'Return temperature' });
  await handle(34, { value: 70 });
  expect(await valueOf(31, 'switch_ch1')).toBe(0);
});

test('scenes set each other off, but none starts again through its own effects', async () => {
  // Each switches the other's lamp over; the curtain comes to rest by itself half a minute later.
  const lit = (channel: number, val: number) => ({
    channel,
    condition: on('value', val),
    active: true,
  });
  await create(1, { conditions: [lit(100, 1)], actions: [{ ...readingLamp, value: 1, data: {} }] });
  await create(1, { conditions: [lit(700, 1)], actions: [{ ...floorLamp, value: 0, data: {} }] });
  await create(1, {
    conditions: [lit(500, 0)],
    actions: [{ channel: 500, registration: 5, value: 1, data: {} }],
  });
  await handle(1, { value: 1 });
  expect([await valueOf(1), await valueOf(7)]).toEqual([0, 1]);

  await handle(5, { value: 1 });
  await handle(5, { value: 0 });
  expect(await valueOf(5)).toBe(1);
  await advance(31_000);
  expect(await valueOf(5)).toBe(0);
  await advance(31_000);
  expect(await valueOf(5)).toBe(0);
});

test('a launch runs every kind of stored action, also of a scene that is off', async () => {
  const { body } = await ask(cloud, 'GET', 'v1/scene/list/2?page=1', { token });
  expect(part(body, 'next')).toBeNull();
  for (const pk of [13, 14, 15, 16, 17]) line.send({ command: 'launch_scene', pk });
  line.send({ command: 'get_state', pk: 28 });
  await expect.poll(() => valueOf(29, 'ringing')).toBe(true);
  expect(await valueOf(31, 'switch_ch1')).toBe(1);
  const reports = line.unread().map((frame) => part(frame, 'registration', 'pk'));
  expect(reports).toEqual([25, 31, 28, 29, 34, 28]);
});

test('offline devices and those that need an update are skipped', async () => {
  const pk = await create(1, {
    active: false,
    actions: [
      { channel: 1300, registration: 13, value: 1, data: {} },
      { ...readingLamp, value: 1, data: { brightness: 5 } },
      { ...floorLamp, value: 1, data: {} },
    ],
  });
  await control(cloud, 'PATCH', '/devices/7', { online: false });
  line.send({ command: 'launch_scene', pk });
  await expect.poll(() => valueOf(1)).toBe(1);
  expect([await valueOf(13), await valueOf(7)]).toEqual([0, 0]);
});

test('the list has two pages of ten and two', async () => {
  const page = async (number: number) => {
    const { body } = await ask(cloud, 'GET', `v1/scene/list/1?page=${number}`, { token });
    const results = part(body, 'results');
    return [Array.isArray(results) && results.length, part(body, 'next')];
  };
  expect(await page(1)).toEqual([10, expect.stringMatching(/\?page=2$/)]);
  expect(await page(2)).toEqual([2, null]);
  expect((await ask(cloud, 'GET', 'v1/scene/list/1?page=0', { token })).status).toBe(400);
  for (const pk of [11, 12]) await ask(cloud, 'DELETE', `scene/${pk}`, { token });
  expect(await page(1)).toEqual([10, null]);
});

test('an update is applied whole or not at all', async () => {
  const read = async () => {
    const { body } = await ask(cloud, 'GET', 'v1/scene/list/1?page=1', { token });
    return part(body, 'results', 0);
  };
  const before = await read();
  const nothing = { delete_moments: [], delete_conditions: [], delete_actions: [] };
  const update = (parts: object) =>
    ask(cloud, 'PUT', 'v1/scene/1/update', {
      token,
      json: { name: 'New', description: '', active: true, ...nothing, ...parts },
    });
  const moment = { time: '2030-01-01T00:00:00+00:00', repeat: 1, active: true };
  const fine = { add_moments: [moment], add_conditions: [], add_actions: [] };
  const refused = [
    { ...fine, add_moments: [moment, moment, moment] },
    { ...fine, add_moments: [{ ...moment, time: '2030-02-30T00:00:00+00:00' }] },
    {
      ...fine,
      add_actions: Array.from({ length: 98 }, () => ({ ...floorLamp, value: 1, data: {} })),
    },
    { ...fine, delete_actions: [999] },
    { ...fine, add_actions: [{ channel: 2500, registration: 25, data: {} }] },
    ...[
      { channel: 1200, condition: on('value', 1) },
      { channel: 1400, condition: on('temp', { above: 1 }) },
      { channel: 1400, condition: { ...on('temp', 1), op: '~' } },
      { channel: 3400, condition: on('value', 1) },
    ].map((condition) => ({ ...fine, add_conditions: [{ ...condition, active: true }] })),
  ];
  for (const parts of refused) expect((await update(parts)).status).toBe(400);
  expect(await read()).toEqual(before);

  const { body } = await update({
    ...fine,
    add_moments: [moment, moment],
    add_actions: Array.from({ length: 100 }, () => ({ ...floorLamp, value: 1, data: {} })),
    delete_actions: [10, 11, 12],
  });
  expect(body).toMatchObject({ name: 'New', moments: [{ pk: 1 }, moment, moment] });
  expect(part(body, 'actions')).toHaveLength(100);
  expect((await update({ ...fine, add_moments: [], active: false })).body).toMatchObject({
    state: 2,
    moments: [{ active: false }, { active: false }, { active: false }],
  });
});

test('a removed scene runs no more', async () => {
  await ask(cloud, 'DELETE', 'scene/9', { token });
  await advance(2 * 24 * 60 * MINUTE);
  expect(await valueOf(8, 'brightness')).toBe(60);
  const { body } = await ask(cloud, 'GET', 'v1/scene/list/1?page=1', { token });
  expect(part(body, 'results', 8, 'pk')).toBe(10);
});

test('a removed device leaves its scenes', async () => {
  await ask(cloud, 'DELETE', 'registration/14', { token });
  const { body } = await ask(cloud, 'GET', 'v1/scene/list/1?page=1', { token });
  expect(part(body, 'results', 3)).toMatchObject({ pk: 4, conditions: [], actions: [] });
});
