import type { ResourceId } from '../../core/model/types';
import type { createPanelRuntime } from '../../core/panel/panelRuntime';
import { featureAllowed, sceneAllowed } from '../../core/panel/policy';
import { createRetry } from '../../core/shapes/retry';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import type { Scene } from '../../scenes/model/scene';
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
  records: Pick<typeof sceneRecords, 'take'>;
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

  function show(homeID: ResourceId, scenes: readonly Scene[]) {
    records.take(scenes);
    const { config } = runtime.getSnapshot();
    const pks = scenes.map(({ pk }) => pk);
    runtime.publish({ availableSceneIDs: pks.map(String), sceneError: false });
    store.publish({ state: 'ready', pks: pks.filter((pk) => sceneAllowed(config, pk, homeID)) });
  }

  async function load(homeID: ResourceId): Promise<void> {
    retry.stop();
    reading.abort();
    const { signal } = (reading = new AbortController());
    const owner = runtime.capture();
    const isCurrent = () => !signal.aborted && runtime.owns(owner);
    const reply = await readScenes(homeID, signal, isCurrent);
    if (!isCurrent()) return;
    if (reply.ok) return show(homeID, reply.data);
    const isRefused = reply.status === 403;
    if (!isRefused) retry.later();
    if (!isRefused && store.getSnapshot().state === 'ready') return;
    runtime.publish({ availableSceneIDs: [], sceneError: true });
    store.publish({ state: isRefused ? 'permission' : 'error' });
  }

  /** A tab can stay open for weeks. The cards stay usable while those of today are read. */
  function readOnWaking(): () => void {
    let wasAsleep = runtime.getSnapshot().sleeping;
    return runtime.subscribe(({ sleeping }) => {
      const wakes = wasAsleep && !sleeping;
      wasAsleep = sleeping;
      if (wakes) again();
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
      unfollow = readOnWaking();
      retry.reset();
      askedHome = homeID;
      store.publish({ state: 'loading' });
      await load(homeID);
    },
  };
}
