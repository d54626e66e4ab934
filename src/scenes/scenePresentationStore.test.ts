import { beforeEach, expect, it, vi } from 'vitest';
import { storage } from '../core/storage/storage';
import { EMPTY_DRAFT, type SceneAction } from './model/sceneDraft';
import { scenePresentationStore } from './scenePresentationStore';

vi.mock('../platform/dataStore');
vi.mock('../platform/secureStore');

const datapointID = (place: number) => `3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a0${place}`;
const KEY = 'modbus_gateway_scene_presentation:12';
const looks = {
  datapoint_id: datapointID(1),
  revision: 3,
  title: 'Pump',
  widget: 'number',
  group: '',
  icon: '',
  color: '',
  unit: '°C',
  decimals: 1,
} as const;
const action = (place: number, presentation?: SceneAction['presentation']): SceneAction => ({
  id: 'a',
  channelPk: 57,
  value: 1,
  data: { action: 'trigger', datapoint_id: datapointID(place) },
  presentation,
});
const attached = async (...actions: SceneAction[]) => {
  const draft = await scenePresentationStore.attach(12, { ...EMPTY_DRAFT, actions });
  return draft.actions.map(({ presentation }) => presentation);
};

beforeEach(() => storage.data.remove(KEY));

it('gives each action back the look of its own datapoint, until a scene is saved without any', async () => {
  await scenePresentationStore.replace(12, [action(1, looks), action(2)]);
  expect(await attached(action(1), action(2))).toEqual([looks, undefined]);
  await scenePresentationStore.replace(12, [action(1)]);
  expect(await storage.data.get(KEY)).toBeNull();
});

it.each<[what: string, stored: unknown, read: unknown]>([
  [
    'an older record',
    { datapoint_id: datapointID(1), revision: 0, title: '' },
    { widget: 'indicator' },
  ],
  ['strange looks', { ...looks, widget: 7, decimals: 2.5 }, { widget: 'indicator', decimals: 0 }],
  ['a revision out of range', { ...looks, revision: 2 ** 32 }, undefined],
  ['a revision as text', { ...looks, revision: '3' }, undefined],
  ['a malformed id', { ...looks, datapoint_id: '3f2b8c1e' }, undefined],
  ['a text', 'looks', undefined],
])('reads %s', async (_what, stored, read) => {
  await storage.data.set(KEY, { [`57:${datapointID(1)}`]: stored });
  const [presentation] = await attached(action(1));
  if (read) expect(presentation).toMatchObject(Object(read));
  else expect(presentation).toBeUndefined();
});

it('takes a broken record for none', async () => {
  await storage.data.set(KEY, [looks]);
  expect(await attached(action(1))).toEqual([undefined]);
});
