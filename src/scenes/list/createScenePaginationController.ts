import type { ApiFailure, ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { keepSame } from '../../core/shapes/keepSame';
import { createStore } from '../../core/shapes/store';
import type { sceneRecords } from '../sceneRecords';
import { parseScenePage } from './scenePage';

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
  isOwner: () => boolean;
  records: Pick<typeof sceneRecords, 'getSnapshot' | 'take' | 'remove'>;
  /** Removes what this phone keeps about a scene beside the service. */
  tidyUp: (pk: ResourceId) => Promise<void>;
}

interface Load {
  readonly page: number;
  readonly flight: AbortController;
  /** What was known when the page was asked for. */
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
export function createScenePaginationController({ requestPage, isOwner, records, tidyUp }: Ports) {
  const store = createStore(EMPTY);
  let running: Load | null = null;

  const change = (fields: Partial<ScenePaginationSnapshot>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  const settled = (without: 'idle' | 'error') => (store.getSnapshot().data ? 'content' : without);

  function start(page: number): Promise<void> {
    const flight = new AbortController();
    const load: Load = { page, flight, known: records.getSnapshot(), done: Promise.resolve() };
    running = load;
    const first = store.getSnapshot().data ? 'refreshing' : 'loading';
    const status = page === 1 ? first : 'loadingMore';
    change({ status, errorResponse: null, moreError: null });
    load.done = deliver(load);
    return load.done;
  }

  async function deliver(load: Load): Promise<void> {
    const response = await requestPage(load.page, { signal: load.flight.signal });
    if (running !== load) return;
    if (!isOwner()) return cancel();
    running = null;
    if (response.ok) take(load, response.data);
    else if (response.cancelled || response.stale) change({ status: settled('idle') });
    else fail(load, response);
  }

  function take(load: Load, body: unknown): void {
    const page = parseScenePage(body, load.page);
    if (!page) return fail(load, { ok: false, problem: 'INVALID_RESPONSE', data: null });
    // What was learned of a scene while the page was on its way is newer than the page.
    records.take(page.items.filter(({ pk }) => records.getSnapshot()[pk] === load.known[pk]));
    const earlier = load.page === 1 ? [] : (store.getSnapshot().data ?? []);
    const pks = new Map([...earlier, ...page.items.map(({ pk }) => pk)].map((pk) => [`${pk}`, pk]));
    // A scene that was deleted meanwhile has no record any more.
    const listed = [...pks.values()].filter((pk) => records.getSnapshot()[pk]);
    const data = keepSame(store.getSnapshot().data, listed);
    store.publish({ ...EMPTY, data, status: 'content', nextPage: page.nextPage });
  }

  function fail({ page }: Load, failure: ApiFailure): void {
    if (failure.status === 403) {
      store.publish({ ...EMPTY, status: 'permission', errorResponse: failure });
    } else {
      const error = page === 1 ? { errorResponse: failure } : { moreError: failure };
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
    if (!isOwner()) return;
    if (running?.page === 1) return running.done;
    cancel();
    await start(1);
  }

  async function more(isRetry: boolean): Promise<void> {
    if (!isOwner()) return;
    if (running) return running.done;
    const { nextPage, moreError } = store.getSnapshot();
    if (nextPage !== null && (isRetry || !moreError)) await start(nextPage);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    /** Loads the first page anew. Ends a further page that is on its way. */
    refresh,
    loadMore: () => more(false),
    retryMore: () => more(true),
    cancel,

    /** The service has deleted a scene. A page that was asked for earlier may still hold it. */
    async remove(this: void, pk: ResourceId): Promise<void> {
      cancel();
      records.remove(pk);
      // What stays behind harms nobody.
      tidyUp(pk).catch(() => undefined);
      const { data } = store.getSnapshot();
      if (data) change({ data: data.filter((listed) => !sameID(listed, pk)) });
      await refresh();
    },
  };
}
