import { expect, test } from 'vitest';
import { DEVICE_KINDS } from './devices/kinds.ts';
import { OWNER, ask, openCloud, part, signIn } from './testClient.ts';

const cloud = await openCloud();
const token = await signIn(cloud, OWNER);
const read = async (path: string) => {
  const { status, body } = await ask(cloud, 'GET', path, { token });
  return status === 200 ? body : status;
};

const written = (replies: unknown) =>
  JSON.stringify(replies, (_, value: unknown) =>
    typeof value === 'bigint' ? String(value) : value,
  );

test('sells six products in three categories, one of them empty', async () => {
  const products = [];
  for (const category of [1, 2, 3]) products.push(await read(`product/list/ORIVAN/${category}`));
  expect(products.map((list) => Array.isArray(list) && list.length)).toEqual([3, 3, 0]);
  expect(await read('category/list/ORIVAN')).toHaveLength(3);
  expect(await read('product/list/ORIVAN/4')).toBe(404);
  expect(await read('product/detail/7')).toBe(404);
});

test('has a device of every kind in the homes to try', async () => {
  const homes = written([await read('family/deep/1'), await read('family/deep/2')]);
  const missing = Object.keys(DEVICE_KINDS).filter(
    (uiType) => !homes.includes(`"ui_type":${uiType},`),
  );
  expect(missing).toEqual([]);
});

test('every picture that it names is there', async () => {
  const replies = await Promise.all([
    read('company/detail/ORIVAN'),
    read('country/list'),
    read('category/list/ORIVAN'),
    read('family/list'),
    read('family/deep/1'),
    read('family/deep/2'),
    ...[1, 2, 3, 4, 5, 6].map((pk) => read(`product/detail/${pk}`)),
  ]);
  const pictures = new Set(written(replies).match(/http[^"]+\/media\/[^"]+/g));
  expect(pictures.size).toBeGreaterThan(15);
  for (const picture of pictures) expect((await fetch(picture)).status, picture).toBe(200);
});

test.each(['company/detail', 'category/list'])('%s knows only its own brand', async (path) => {
  expect(await read(`${path}/OTHER`)).toBe(404);
  expect(part(await read('company/detail/ORIVAN'), 'app_name')).toBe('ORIVAN');
});
