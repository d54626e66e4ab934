import { i18n } from '../../i18n/i18n';
import { liveHome } from '../family/liveHome';
import { showNotice } from '../notices';
import { createStore } from '../shapes/store';
import { type ApiReply, describeFailure } from './apiBinding';
import { FORBIDDEN } from './http';
import type { ApiFailure, ApiResponse } from './response';

export interface WriteTerms {
  /** What people are told that was not done: "Delete zone". */
  action: string;
  /** The name of the thing that it was to be done with. */
  name?: string;
  /** For what needs a right in the home on the screen. It is asked once the rights are known. */
  isAllowed?: () => boolean;
}

export interface WriteState {
  loading: boolean;
  /** Why the last one failed. */
  errorMessage: string | null;
}

const IDLE: WriteState = { loading: false, errorMessage: null };

/** Tells of a change that was not made to someone who has left the screen where it was asked for. */
export function tellNotDone({ action, name }: WriteTerms, failure: ApiFailure): void {
  const what = name ? i18n.t('error.actionOn', { action, name }) : action;
  // Without an answer the service may have done it all the same.
  const isAnswered = typeof failure.status === 'number';
  showNotice({
    type: 'danger',
    message: i18n.t(isAnswered ? 'error.notDone' : 'error.perhapsNotDone', { what }),
    description: describeFailure(failure).data.error,
  });
}

/** Null when the change may be asked for. Nothing is sent while the rights in the home are unknown. */
async function refusalOf({ isAllowed }: WriteTerms): Promise<ApiFailure | null> {
  if (!isAllowed) return null;
  if (!(await liveHome.confirmed())) {
    return { ...FORBIDDEN, data: { error: i18n.t('error.homeUnread') } };
  }
  return isAllowed() ? null : FORBIDDEN;
}

/**
 * One change that a screen offers. Once asked for, it goes on when the person has left. A failure is
 * told once: by the screen while it is looked at, else by a notice wherever the person is.
 */
export function createWrite<Args extends readonly unknown[]>(
  endpoint: (...args: Args) => Promise<ApiResponse>,
  terms: WriteTerms,
) {
  const store = createStore(IDLE);
  let latest = { endpoint, terms };
  let running = 0;
  let watching = 0;

  async function attempt(args: Args): Promise<ApiResponse> {
    const { endpoint: ask, terms: asked } = latest;
    try {
      return (await refusalOf(asked)) ?? (await ask(...args));
    } catch (exception) {
      return { ok: false, status: null, problem: 'CLIENT_ERROR', exception, data: null };
    }
  }

  async function request(...args: Args): Promise<ApiReply> {
    const { terms: asked } = latest;
    running += 1;
    store.publish({ loading: true, errorMessage: null });
    const reply = await attempt(args);
    running -= 1;
    const loading = running > 0;
    if (reply.ok || reply.cancelled || reply.stale) {
      store.publish({ ...store.getSnapshot(), loading });
      return reply.ok ? reply : { ...reply, cancelled: true };
    }
    const failure = describeFailure(reply);
    if (watching > 0) {
      store.publish({ loading, errorMessage: failure.data.error });
    } else {
      store.publish({ ...store.getSnapshot(), loading });
      tellNotDone(asked, reply);
    }
    return failure;
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    request,

    /** Whether the person is still where the change was asked for. */
    isWatched: () => watching > 0,

    /** The failure was seen. */
    reset: () => store.publish({ ...store.getSnapshot(), errorMessage: null }),

    /** The next request follows these. */
    configure(nextEndpoint: typeof endpoint, nextTerms: WriteTerms): void {
      latest = { endpoint: nextEndpoint, terms: nextTerms };
    },

    /** Called while the screen is looked at. Returns the function that ends it. */
    watch(): () => void {
      watching += 1;
      return () => {
        watching -= 1;
      };
    },
  };
}
