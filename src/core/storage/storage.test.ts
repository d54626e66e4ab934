import { beforeEach, describe, expect, it, vi } from 'vitest';
import * as dataStore from '../../platform/dataStore';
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
});
