import { errorText } from '../api/errorText';
import { isAccessRefused } from '../api/http';
import type { ApiRequestOptions, ApiResponse } from '../api/response';
import type { LiveHome } from '../family/liveHome';
import { tellLostHome } from '../family/lostHome';
import type { Family, ResourceId } from '../model/types';
import type { Generation } from '../shapes/generation';
import {
  FAMILY_SELECTION_STATUS,
  type FamilyReference,
  type FamilySelection,
  isValidFamily,
  referenceTo,
} from './selection';

/** Where homes come from. */
export interface HomeSources {
  loadDeep: (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse<Family>>;
  /** Where the choice outlives the app. A wall panel never asks it. */
  storage: {
    get: () => Promise<unknown>;
    store: (value: FamilyReference) => Promise<unknown>;
    remove: () => Promise<unknown>;
  };
}

interface Restore extends HomeSources {
  home: Pick<LiveHome, 'moment' | 'takeHome'>;
  /** The chosen home, when it is on the screen as the last run left it. */
  shown: FamilyReference | null;
  /** Ends the restore silently: something newer has begun. */
  signal: AbortSignal;
  change: (fields: Partial<FamilySelection>) => void;
  generations: Generation;
}

/** Loads the home that was chosen in an earlier run. */
export async function restoreChoice({
  loadDeep,
  storage,
  home,
  signal,
  shown,
  change,
  generations,
}: Restore): Promise<void> {
  const { EMPTY, READY, ERROR } = FAMILY_SELECTION_STATUS;
  try {
    const stored = shown ?? (await storage.get());
    if (signal.aborted) return;
    if (!isValidFamily(stored)) {
      change({ preferredFamily: null, status: EMPTY, initialized: true });
      return;
    }
    change({ preferredFamily: stored });
    const askedAt = home.moment();
    const response = await loadDeep(stored.pk, { signal });
    if (signal.aborted) return;
    if (response.ok) {
      home.takeHome(response.data, askedAt);
      const family = referenceTo(response.data);
      const homes = { selectedFamily: family, preferredFamily: family };
      const generation = generations.next();
      change({ ...homes, status: READY, error: null, generation, initialized: true });
      return;
    }
    const isLost = isAccessRefused(response);
    if (isLost) {
      tellLostHome(stored);
      // The lost home leaves the screen at once, without waiting for the storage.
      change({ selectedFamily: null, preferredFamily: null });
      await storage.remove();
    }
    if (signal.aborted) return;
    const error = errorText(response) ?? true;
    const status = shown && !isLost ? READY : ERROR;
    change({ status, error, initialized: true });
  } catch (error) {
    const status = shown ? READY : ERROR;
    if (!signal.aborted) change({ status, error: messageOf(error), initialized: true });
  }
}

export function messageOf(error: unknown): string | true {
  return (error instanceof Error && error.message) || true;
}
