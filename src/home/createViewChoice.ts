import { createGeneration } from '../core/shapes/generation';
import { createStore } from '../core/shapes/store';
import type { JsonStore } from '../core/storage/storage';
import { HOME_VIEWS, type HomeView, VIEW_ZONES } from './homeViews';

interface ViewChoice {
  familyID: string | null;
  /** Null while the stored choice is being read: no other view flashes up before it. */
  view: HomeView | null;
}

/** Each home opens in the view in which it was left. */
export function createViewChoice(
  storage: Pick<JsonStore, 'get' | 'set'>,
  keyOf: (familyID: string) => string,
) {
  const store = createStore<ViewChoice>({ familyID: null, view: null });
  const reads = createGeneration();

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    async load(familyID: string | null): Promise<void> {
      const read = reads.next();
      store.publish({ familyID, view: null });
      if (familyID === null) return;
      const stored = await storage.get(keyOf(familyID)).catch(() => null);
      if (!reads.isCurrent(read)) return;
      store.publish({ familyID, view: HOME_VIEWS.find((view) => view === stored) ?? VIEW_ZONES });
    },

    change(familyID: string, view: HomeView): void {
      reads.next();
      store.publish({ familyID, view });
      // Without a stored choice the home opens with its rooms.
      storage.set(keyOf(familyID), view).catch(() => undefined);
    },
  };
}
