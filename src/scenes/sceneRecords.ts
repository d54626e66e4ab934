import type { ResourceId } from '../core/model/types';
import { keepSame } from '../core/shapes/keepSame';
import { createStore } from '../core/shapes/store';
import { useStore } from '../core/shapes/useStore';
import { type Scene, withActive } from './model/scene';

type Records = Readonly<Partial<Record<string, Scene>>>;

/**
 * Every scene as it is known now, once: cards show these records, and the builder begins with them.
 * They follow whatever the service has confirmed or told since the list was read.
 */
export function createSceneRecords() {
  const store = createStore<Records>({});
  const change = (next: Records) => {
    const kept = keepSame(store.getSnapshot(), next);
    if (kept !== store.getSnapshot()) store.publish(kept);
  };
  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    get: (pk: ResourceId): Scene | null => store.getSnapshot()[pk] ?? null,

    /** Scenes from a reply of the service. */
    take(scenes: readonly Scene[]): void {
      const told = Object.fromEntries(scenes.map((scene) => [scene.pk, scene]));
      change({ ...store.getSnapshot(), ...told });
    },

    /** The automatic run was switched: here, once the service has confirmed it, or by someone else. */
    setActive(pk: ResourceId, isActive: boolean): void {
      const scene = store.getSnapshot()[pk];
      if (scene) change({ ...store.getSnapshot(), [pk]: withActive(scene, isActive) });
    },

    remove(pk: ResourceId): void {
      const { [pk]: _, ...rest } = store.getSnapshot();
      change(rest);
    },
  };
}

export const sceneRecords = createSceneRecords();

/** Null for a scene that was not listed since the app started. */
export const useScene = (pk: ResourceId): Scene | null =>
  useStore(sceneRecords, (records) => records[pk] ?? null);
