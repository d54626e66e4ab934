import type { ApiFailure, ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { keepSame } from '../../core/shapes/keepSame';
import { createStore } from '../../core/shapes/store';
import type { sceneRecords } from '../sceneRecords';
import type { Scene } from '../model/scene';
import { parseScenePage, type ScenePage } from './scenePage';

export interface ScenePaginationSnapshot {
  /** The scenes loaded so far, in the order of the service; null when nothing is loaded. */
  readonly data: readonly ResourceId[] | null;
  readonly status:
    'idle' | 'loading' | 'refreshing' | 'loadingMore' | 'content' | 'error' | 'permission';
  readonly nextPage: number | null;
  /** The failure of the last first page. */
  readonly errorResponse: ApiFailure | null;
  /** The failure of the last further page, which is asked for again only by hand. */
  readonly moreError: ApiFailure | null;
}

interface Ports {
  requestPage: (page: number, options: ApiRequestOptions) => Promise<ApiResponse>;
  /** Whether the list is in front of someone who may see it. Without that it neither asks nor takes. */
  isInFront: () => boolean;
  records: Pick<typeof sceneRecords, 'getSnapshot' | 'take' | 'remove'>;
  /** Removes what this phone keeps about a scene beside the service. */
  tidyUp: (pk: ResourceId) => Promise<void>;
}

interface Load {
  /** Above 1 for a further page; else all pages that are shown are read anew. */
  readonly from: number;
  readonly to: number;
  readonly flight: AbortController;
  /** What was known when the pages were asked for. */
  readonly known: ReturnType<Ports['records']['getSnapshot']>;
  done: Promise<void>;
}

const EMPTY: ScenePaginationSnapshot = {
  data: null,
  status: 'idle',
  nextPage: null,
  errorResponse: null,
  moreError: null,
};

/** The scenes of one home, page by page. */
export function createScenePaginationController({
  requestPage,
  isInFront,
  records,
  tidyUp,
}: Ports) {
  const store = createStore(EMPTY);
  let running: Load | null = null;
  /** How many pages are shown, and how many scenes the first of them had. */
  let shown = { pages: 1, first: 0 };

  const change = (fields: Partial<ScenePaginationSnapshot>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const settled = (without: 'idle' | 'error') => (store.getSnapshot().data ? 'content' : without);

  function start(from: number, to: number): Promise<void> {
    const flight = new AbortController();
    const load: Load = { from, to, flight, known: records.getSnapshot(), done: Promise.resolve() };
    running = load;
    const first = store.getSnapshot().data ? 'refreshing' : 'loading';
    change({ status: from > 1 ? 'loadingMore' : first, errorResponse: null, moreError: null });
    load.done = deliver(load);
    return load.done;
  }

  /** Null when the load ends here. */
  async function read(load: Load, page: number): Promise<ScenePage | null> {
    const response = await requestPage(page, { signal: load.flight.signal });
    if (running !== load) return null;
    const found = response.ok ? parseScenePage(response.data, page) : null;
    if (found && isInFront()) return found;
    if (!isInFront()) cancel();
    else if (response.ok) fail(load, { ok: false, problem: 'INVALID_RESPONSE', data: null });
    else if (response.cancelled || response.stale) cancel();
    else fail(load, response);
    return null;
  }

  async function deliver(load: Load): Promise<void> {
    const scenes: Scene[] = [];
    let { pages, first } = shown;
    let next: number | null = load.from;
    while (next !== null && next <= load.to) {
      pages = next;
      const found = await read(load, pages);
      if (!found) return;
      if (pages === 1) first = found.items.length;
      else {
        // Scenes that were deleted since the page before was read have moved later ones up to it.
        const before = await read(load, pages - 1);
        if (!before) return;
        scenes.push(...before.items);
      }
      scenes.push(...found.items);
      next = found.nextPage;
    }
    shown = { pages, first };
    take(load, scenes, next);
  }

  function take(load: Load, scenes: readonly Scene[], nextPage: number | null): void {
    running = null;
    // What was learned of a scene while the pages were on their way is newer than they are.
    records.take(scenes.filter(({ pk }) => records.getSnapshot()[pk] === load.known[pk]));
    const earlier = load.from > 1 ? (store.getSnapshot().data ?? []) : [];
    const pks = new Map([...earlier, ...scenes.map(({ pk }) => pk)].map((pk) => [`${pk}`, pk]));
    // A scene that was deleted meanwhile has no record any more.
    const listed = [...pks.values()].filter((pk) => records.getSnapshot()[pk]);
    const data = keepSame(store.getSnapshot().data, listed);
    store.publish({ ...EMPTY, data, status: 'content', nextPage });
  }

  function fail({ from }: Load, failure: ApiFailure): void {
    running = null;
    if (failure.status === 403) {
      shown = { pages: 1, first: 0 };
      store.publish({ ...EMPTY, status: 'permission', errorResponse: failure });
    } else {
      const error = from > 1 ? { moreError: failure } : { errorResponse: failure };
      change({ status: settled('error'), ...error });
    }
  }

  function cancel(): void {
    if (!running) return;
    running.flight.abort();
    running = null;
    change({ status: settled('idle') });
  }

  async function refresh(): Promise<void> {
    if (!isInFront()) return;
    if (running?.from === 1) return running.done;
    cancel();
    await start(1, shown.pages);
  }

  async function more(isRetry: boolean): Promise<void> {
    if (!isInFront()) return;
    if (running) return running.done;
    const { nextPage, moreError } = store.getSnapshot();
    if (nextPage !== null && (isRetry || !moreError)) await start(nextPage, nextPage);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    /** Reads all pages anew that are shown. Ends a further one that is on its way. */
    refresh,
    loadMore: () => more(false),
    retryMore: () => more(true),
    cancel,

    /** Shows the first page alone, as to someone who has just come. */
    startOver(this: void): void {
      cancel();
      const { data } = store.getSnapshot();
      if (!data || shown.pages === 1) return;
      shown = { ...shown, pages: 1 };
      change({ data: data.slice(0, shown.first), nextPage: 2, moreError: null });
    },

    /** The service has deleted a scene. A page that was asked for earlier may still hold it. */
    async remove(this: void, pk: ResourceId): Promise<void> {
      cancel();
      records.remove(pk);
      // Looks of datapoints that stay behind on this phone harm nobody.
      tidyUp(pk).catch(() => undefined);
      const { data } = store.getSnapshot();
      if (data) change({ data: data.filter((listed) => !sameID(listed, pk)) });
      await refresh();
    },
  };
}
