import { familyApi } from '../api/endpoints/familyApi';
import { sessionStore } from '../session/sessionStore';
import { selectedFamilyStore } from '../storage/selectedFamilyStore';
import type { HomeSources } from './restoreChoice';

/**
 * The homes of the present session. Another try may fall due when the next session has begun and the
 * screens of this one are on their way out.
 */
export function homesOfService(): HomeSources {
  const { generation: sessionGeneration } = sessionStore.getSnapshot();
  return {
    loadDeep: (pk, options) => familyApi.getFamilyDeep(pk, { ...options, sessionGeneration }),
    storage: selectedFamilyStore,
  };
}
