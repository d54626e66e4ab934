import { beforeEach, describe, expect, it, vi } from 'vitest';
import * as dataStore from '../../platform/dataStore';
import { readSecret } from '../../platform/secureStore';
import { selectedFamilyStore } from './selectedFamilyStore';
import { storage } from './storage';

vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

beforeEach(async () => {
  await dataStore.removeEntries(await dataStore.listKeys());
});

it('gives back what was stored, and text of other writers as it is', async () => {
  await storage.data.set('text', 'text');
  await storage.data.set('record', { on: true });
  await dataStore.writeEntry('old', '{half');
  const read = await Promise.all(['text', 'record', 'old', 'never'].map(storage.data.get));
  expect(read).toEqual(['text', { on: true }, '{half', null]);
  vi.mocked(dataStore.removeEntries).mockClear();
  await storage.data.removeMany([]);
  expect(dataStore.removeEntries).not.toHaveBeenCalled();
});

it('drops a secret that can no longer be decrypted only where it can be had anew', async () => {
  const lost = new Error('SECURE_STORE_UNREADABLE');
  await Promise.all(['pin', 'token'].map((key) => storage.secure.set(key, 'kept')));
  vi.mocked(readSecret).mockRejectedValueOnce(lost);
  await expect(storage.secure.get('pin')).rejects.toThrow(lost);
  vi.mocked(readSecret).mockRejectedValueOnce(new Error('locked'));
  await expect(storage.secure.getOrDrop('token')).rejects.toThrow('locked');
  expect(await storage.secure.getOrDrop('token')).toBe('kept');

  vi.mocked(readSecret).mockRejectedValueOnce(lost);
  expect(await storage.secure.getOrDrop('token')).toBeNull();
  expect(await Promise.all(['pin', 'token'].map(storage.secure.get))).toEqual(['kept', null]);
});

describe('the selected home', () => {
  it('is read after the changes asked for before, and a failed one stops nothing', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    vi.mocked(dataStore.writeEntry).mockRejectedValueOnce(new Error('no space'));
    const failed = selectedFamilyStore.store({ pk: 1 });
    const stored = selectedFamilyStore.store({ pk: 2 });
    const read = selectedFamilyStore.get();
    expect(await Promise.all([failed, stored, read])).toEqual([false, true, { pk: 2 }]);
    void selectedFamilyStore.store({ pk: 3 });
    void selectedFamilyStore.remove();
    expect(await selectedFamilyStore.get()).toBeNull();
  });

  it('is unknown when the storage cannot be read', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    vi.mocked(dataStore.readEntry).mockRejectedValueOnce(new Error('broken'));
    expect(await selectedFamilyStore.get()).toBeNull();
  });

  it('keeps the set-up of a device for ten minutes, and no longer than the home', async () => {
    vi.useFakeTimers();
    const setup = { productPK: 2, familyPK: 1, progress: { current: 1 } };
    void selectedFamilyStore.keepSetup(setup);
    expect(await selectedFamilyStore.getSetup()).toMatchObject(setup);
    vi.advanceTimersByTime(10 * 60_000);
    expect(await selectedFamilyStore.getSetup()).toBeNull();
    void selectedFamilyStore.keepSetup(setup);
    void selectedFamilyStore.remove();
    expect(await selectedFamilyStore.getSetup()).toBeNull();
    await dataStore.writeEntry('begun_setup', '{"productPK":2,"keptAt":0}');
    expect(await selectedFamilyStore.getSetup()).toBeNull();
    vi.useRealTimers();
  });
});
