import { storage } from '../../core/storage/storage';

const REMOVED_PREFIXES = ['cache', 'registration', 'zone'];

/** Earlier versions kept copies of homes and scenes, which nobody reads any more. */
export async function purgeRemovedOfflineData(): Promise<void> {
  try {
    const keys = await storage.data.keys();
    await storage.data.removeMany(keys.filter(isRemoved));
  } catch (error) {
    console.warn('Unable to remove obsolete offline data', error);
  }
}

function isRemoved(key: string): boolean {
  return key === 'scene_list' || REMOVED_PREFIXES.some((prefix) => key.startsWith(prefix));
}
