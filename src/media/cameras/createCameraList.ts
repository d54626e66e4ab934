import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { createGeneration } from '../../core/shapes/generation';
import { createStore } from '../../core/shapes/store';
import type { ListedCamera } from './createCameraRepository';
import { panelCameraRepository } from './panelCameraRepository';

interface CameraListState {
  /** Null until the first reading has ended. */
  cameras: readonly ListedCamera[] | null;
  /** Whose picture is shown. */
  selected: ListedCamera | null;
  failed: boolean;
}

/** The cameras of the home on the panel, and which of them is watched. */
export function createCameraList() {
  const store = createStore<CameraListState>({ cameras: null, selected: null, failed: false });
  const readings = createGeneration();
  const change = (fields: Partial<CameraListState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    select: (selected: ListedCamera) => change({ selected }),

    /** A reading under way ends silently. */
    cancel: () => void readings.next(),

    async load(homeID: ResourceId): Promise<void> {
      const reading = readings.next();
      const owner = panelRuntime.capture();
      const isWanted = () => readings.isCurrent(reading) && panelRuntime.owns(owner);
      if (store.getSnapshot().failed) change({ failed: false, cameras: null });
      try {
        const cameras = await panelCameraRepository.list(homeID, owner);
        if (!isWanted()) return;
        const { selected } = store.getSnapshot();
        const kept = cameras.find(({ id }) => sameID(id, selected?.id));
        change({ cameras, selected: kept ?? null });
      } catch {
        if (isWanted()) change({ failed: true });
      }
    },
  };
}
