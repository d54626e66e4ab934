import { beforeEach, expect, it, vi } from 'vitest';
import { storage } from '../../core/storage/storage';
import { entries, writeEntry } from '../../platform/__mocks__/dataStore';
import { secrets } from '../../platform/__mocks__/secureStore';
import { legacyCameraStore } from './legacyCameraStore';

vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

const HOUR = 3_600_000;
const door = { name: 'Door', url: 'rtsp://admin:secret@door' };

beforeEach(() => {
  entries.clear();
  secrets.clear();
});

it('never lets a new camera replace another', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  await Promise.all([
    legacyCameraStore.add(door),
    legacyCameraStore.add({ ...door, name: 'Garden' }),
  ]);
  vi.restoreAllMocks();
  const names = (await legacyCameraStore.getList())?.map(({ name }) => name);
  expect(names).toEqual(['Door', 'Garden']);
});

it('keeps the address in the secure store alone, also of a record that had it beside the name', async () => {
  await storage.data.set('ip-camera7', { value: { id: 7, ...door } });
  expect(await legacyCameraStore.get(7)).toMatchObject({ id: 7, ...door });
  await legacyCameraStore.store(7, { ...door, name: 'Front door' });
  expect([...entries.values()].join()).not.toContain('secret');
  expect(await legacyCameraStore.get(7)).toMatchObject({ ...door, name: 'Front door' });
  await legacyCameraStore.remove(7);
  expect(entries.size + secrets.size).toBe(0);
});

it('leaves no address behind, and loses none, when a record cannot be written', async () => {
  writeEntry.mockRejectedValueOnce(new Error('full'));
  await expect(legacyCameraStore.add(door)).rejects.toThrow('full');
  expect(secrets.size).toBe(0);

  await legacyCameraStore.store(7, door);
  writeEntry.mockRejectedValueOnce(new Error('full'));
  await expect(legacyCameraStore.store(7, { name: 'Door', url: 'http://new' })).rejects.toThrow();
  expect(await legacyCameraStore.get(7)).toMatchObject(door);
});

it('drops a camera when it is asked for after more than 50 years', async () => {
  const value = { id: 1, name: 'Old' };
  await storage.data.set('ip-camera1', { value, timestamp: Date.now() - 438_000.5 * HOUR });
  await storage.data.set('ip-camera2', { value, timestamp: Date.now() - 438_001.5 * HOUR });
  await storage.secure.set('ip-camera2', 'http://old');
  expect(await legacyCameraStore.getList()).toHaveLength(2);
  expect(await legacyCameraStore.get(1)).not.toBeNull();
  expect(await legacyCameraStore.get(2)).toBeNull();
  expect([entries.has('ip-camera2'), secrets.size]).toEqual([false, 0]);
});
