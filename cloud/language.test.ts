import { expect, test } from 'vitest';
import { OWNER, ask, control, openCloud, signIn } from './testClient.ts';

const cloud = await openCloud();

const PATHS = [
  'country/list',
  'family/list',
  'family/deep/1',
  'family/deep/2',
  'member/list/1',
  'v1/scene/list/1?page=1',
  'v1/scene/list/1?page=2',
  'v1/scene/list/2?page=1',
  'category/list/ORIVAN',
  ...[1, 2].map((category) => `product/list/ORIVAN/${category}`),
  ...[1, 2, 3, 4, 5, 6].map((product) => `product/detail/${product}`),
  'firmware/update/13',
];

/** What people named or read, by its place; the rest of the records without it. */
const TEXTS =
  /(^|_)((?<!icon_)name|title|description|label|group|notes|warnings|changes|error|text_\d)$/;

async function readAll(language: 'en' | 'fa') {
  await control(cloud, 'POST', '/reset', { language });
  const token = await signIn(cloud, OWNER);
  const texts: string[] = [];
  const rest: unknown[] = [];
  const answers = [
    await ask(cloud, 'POST', 'introduction/list', { token, json: { version: 5.76 } }),
  ];
  for (const path of PATHS) answers.push(await ask(cloud, 'GET', path, { token }));
  for (const { status, body } of answers) {
    expect(status).toBe(200);
    JSON.stringify(body, (key, value) => {
      if (typeof value === 'bigint') return String(value);
      if (typeof value === 'string' && TEXTS.test(key)) texts.push(value);
      else if (typeof value !== 'object') rest.push([key, value]);
      return value;
    });
  }
  return { texts, rest };
}

test('the Persian home is the English one by other names', async () => {
  const english = await readAll('en');
  const persian = await readAll('fa');
  expect(persian.rest).toEqual(english.rest);
  expect(persian.texts).toHaveLength(english.texts.length);
  const latin = persian.texts.filter((text) => text && !/[آ-ی]/.test(text));
  expect([...new Set(latin)].sort()).toEqual([
    'Baby Monitor',
    'Lobby',
    'Movie Time',
    'Reading Lamp',
  ]);
});
