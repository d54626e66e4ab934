import { expect, it, vi } from 'vitest';
import { storage } from '../../core/storage/storage';
import { purgeRemovedOfflineData } from './offlineData';

vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

it('removes what earlier versions left behind, and nothing that is still read', async () => {
  const kept = ['home_view_1', 'selected_family'];
  const removed = ['cache_1', 'registration_7', 'scene_list', 'zone_3'];
  for (const key of [...kept, ...removed]) await storage.data.set(key, 1);
  await purgeRemovedOfflineData();
  expect(await storage.data.keys()).toEqual(kept);
});
