import { i18n } from '../../i18n/i18n';
import { isPlainRecord } from '../model/records';
import type { PlainRecord } from '../model/types';
import { createGeneration } from '../shapes/generation';
import { createStore } from '../shapes/store';
import { errorText } from './errorText';
import { CANCELLED } from './http';
import type { ApiFailure, ApiRequestOptions, ApiResponse, ApiSuccess } from './response';

/** Every endpoint takes its options last. */
export type Endpoint<Args extends readonly unknown[]> = (
  ...args: [...Args, ApiRequestOptions]
) => Promise<ApiResponse>;

/** A failure that people are told of. Its body holds the text for them. */
export interface FailedReply extends ApiFailure {
  cancelled?: false;
  data: PlainRecord & { error: string };
}

/** The screen closed, asked anew, or the session changed: nothing to apply and nothing to show. */
export interface CancelledReply extends ApiFailure {
  cancelled: true;
}

export type ApiReply<T = unknown> = ApiSuccess<T> | FailedReply | CancelledReply;

export interface ApiBindingState {
  /** The body of the last reply; after a failure it holds the text `error`. */
  data: unknown;
  error: boolean;
  errorMessage: string | null;
  loading: boolean;
}

const INITIAL: ApiBindingState = { data: [], error: false, errorMessage: null, loading: false };

const CONNECTION_PROBLEMS: readonly unknown[] = [
  'NETWORK_ERROR',
  'CONNECTION_ERROR',
  'TIMEOUT_ERROR',
];

function failureText(failure: ApiFailure): string {
  const { status, problem } = failure;
  if (status === 429) return i18n.t('error.tooManyRequests');
  const own = errorText(failure);
  if (own) return own;
  if (status === 403) return i18n.t('requestState.permissionMessage');
  if (status === 404) return i18n.t('error.gone');
  if (CONNECTION_PROBLEMS.includes(problem)) return i18n.t('error.serverLoss');
  return i18n.t('error.badRequest');
}

export function describeFailure(response: ApiFailure): FailedReply {
  const body = isPlainRecord(response.data) ? response.data : {};
  return { ...response, cancelled: false, data: { ...body, error: failureText(response) } };
}

/** A method, so that any endpoint fits: `retry` keeps the arguments of a call as a plain list. */
interface Asked {
  ask(...args: readonly unknown[]): Promise<ApiResponse>;
}

/** Holds one endpoint for one screen: the latest call wins, and every failure carries a text. */
export function createApiBinding<Args extends readonly unknown[]>(endpoint: Endpoint<Args>) {
  const store = createStore(INITIAL);
  const calls = createGeneration();
  let asked: Asked = { ask: endpoint };
  let inFlight: AbortController | null = null;
  let isShown = true;

  const change = (fields: Partial<ApiBindingState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  async function send(args: Args | [], signal: AbortSignal): Promise<ApiResponse> {
    try {
      return await asked.ask(...args, { signal });
    } catch (exception) {
      const problem = signal.aborted ? 'CANCEL_ERROR' : 'CLIENT_ERROR';
      return { ok: false, status: null, problem, exception, data: {} };
    }
  }

  async function request(...args: Args | []): Promise<ApiReply> {
    if (!isShown) return CANCELLED;
    const call = calls.next();
    inFlight?.abort();
    const { signal } = (inFlight = new AbortController());
    change({ loading: true, error: false, errorMessage: null });
    const response = await send(args, signal);
    const isLatest = calls.isCurrent(call);
    if (isLatest) inFlight = null;
    if (!isLatest || signal.aborted || response.cancelled || response.stale) {
      if (isLatest) change({ loading: false });
      const problem = response.problem ?? 'CANCEL_ERROR';
      return { ...response, ok: false, cancelled: true, stale: true, problem };
    }
    const reply = response.ok ? response : describeFailure(response);
    const errorMessage = reply.ok ? null : reply.data.error;
    change({ data: reply.data, error: !reply.ok, errorMessage, loading: false });
    return reply;
  }

  function cancel(): void {
    calls.next();
    inFlight?.abort();
    inFlight = null;
    if (store.getSnapshot().loading) change({ loading: false });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    request,
    cancel,

    reset: () => {
      cancel();
      store.publish(INITIAL);
    },

    /** The next request goes to this endpoint. */
    configure(latest: Endpoint<Args>): void {
      asked = { ask: latest };
    },

    /** Called while the screen is shown. Returns the function that ends it. */
    attach(): () => void {
      isShown = true;
      return () => {
        isShown = false;
        cancel();
      };
    },
  };
}
