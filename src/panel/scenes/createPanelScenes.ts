import type { ResourceId } from '../../core/model/types';
import type { createPanelRuntime } from '../../core/panel/panelRuntime';
import { featureAllowed, sceneAllowed } from '../../core/panel/policy';
import { keepSame } from '../../core/shapes/keepSame';
import { createRetry } from '../../core/shapes/retry';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import type { sceneRecords } from '../../scenes/sceneRecords';
import type { HomeScenes } from '../policy/readHomeScenes';

export type PanelScenesState =
  | { state: 'loading' | 'error' | 'permission' }
  /** Those that the panel's rules allow, in the order of the service. */
  | { state: 'ready'; pks: readonly ResourceId[] };

interface Needs {
  runtime: ReturnType<typeof createPanelRuntime>;
  readScenes: (
    homeID: ResourceId,
    signal: AbortSignal,
    isCurrent: () => boolean,
  ) => Promise<HomeScenes>;
  records: Pick<typeof sceneRecords, 'take' | 'get'>;
}

export interface PanelScenes extends ReadableStore<PanelScenesState> {
  /** Reads them anew, until it succeeds; nothing that was known before is shown meanwhile. */
  read: (homeID: ResourceId) => Promise<void>;
  cancel: () => void;
}

/** The scenes that a wall panel offers. Which ones exist is also what it may send. */
export function createPanelScenes({ runtime, readScenes, records }: Needs): PanelScenes {
  const store = createStore<PanelScenesState>({ state: 'loading' });
  let reading = new AbortController();
  let askedHome: ResourceId | null = null;
  let unfollow = () => {};
  const again = () => askedHome !== null && void load(askedHome);
  const retry = createRetry(again);

  function show(homeID: ResourceId): void {
    const { availableSceneIDs, config } = runtime.getSnapshot();
    const pks = availableSceneIDs
      .filter((id) => sceneAllowed(config, id, homeID))
      .flatMap((id) => records.get(id)?.pk ?? []);
    const held = store.getSnapshot();
    const next = keepSame(held, { state: 'ready', pks } as const);
    if (next !== held) store.publish(next);
  }

  async function load(homeID: ResourceId): Promise<void> {
    retry.stop();
    reading.abort();
    const { signal } = (reading = new AbortController());
    const owner = runtime.capture();
    const isCurrent = () => !signal.aborted && runtime.owns(owner);
    const reply = await readScenes(homeID, signal, isCurrent);
    if (!isCurrent()) return;
    if (reply.ok) {
      records.take(reply.data);
      const availableSceneIDs = reply.data.map(({ pk }) => String(pk));
      runtime.publish({ availableSceneIDs, sceneError: false });
      return show(homeID);
    }
    const isRefused = reply.status === 403;
    if (!isRefused) retry.later();
    if (!isRefused && store.getSnapshot().state === 'ready') return;
    runtime.publish({ availableSceneIDs: [], sceneError: true });
    store.publish({ state: isRefused ? 'permission' : 'error' });
  }

  /** A tab can stay open for weeks: it shows what the panel learns whenever it reads its home. */
  function followPanel(homeID: ResourceId): () => void {
    let known = runtime.getSnapshot().availableSceneIDs;
    return runtime.subscribe(({ availableSceneIDs, status, sceneError, scenePermission }) => {
      if (availableSceneIDs === known) return;
      known = availableSceneIDs;
      if (status !== 'ready') return;
      if (!sceneError) show(homeID);
      else if (scenePermission) store.publish({ state: 'permission' });
    });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    cancel() {
      unfollow();
      retry.stop();
      reading.abort();
    },
    async read(homeID) {
      if (!featureAllowed(runtime.getSnapshot().config, 'scenes')) return;
      unfollow();
      unfollow = followPanel(homeID);
      retry.reset();
      askedHome = homeID;
      store.publish({ state: 'loading' });
      await load(homeID);
    },
  };
}
