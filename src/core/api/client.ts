import { isConnected } from '../../platform/network';
import { appConfig } from '../config/appConfig';
import { liveHome } from '../family/liveHome';
import { sessionStore } from '../session/sessionStore';
import { createTurns } from '../shapes/queue';
import { createTransport, isAccessRefused, type Method, type Send } from './http';
import { type GuardedApi, installPanelBoundary } from './panelBoundary';
import { isInHome, thingOf } from './path';
import type { ApiRequestOptions, ApiResponse } from './response';
import { installSessionBoundary } from './sessionBoundary';

/** Milliseconds. People wait for what is read; what is written must not be given up early. */
const READ_TIMEOUT = 10_000;
const TIMEOUT = 30_000;

const transport = createTransport({
  baseUrl: appConfig.serverHttpBaseUrl,
  timeout: TIMEOUT,
  isConnected,
});
const guarded = installPanelBoundary(installSessionBoundary(transport, sessionStore));

/** What others deleted or took away must not stay on the screen: the home is read anew. */
const send: Send = async (method, path, body, { isPartOfHome = false, ...options } = {}) => {
  const reply = await guarded.send(method, path, body, options);
  if (isAccessRefused(reply) && isInHome(path) && !isPartOfHome) liveHome.doubt();
  return reply;
};

const forReading = (options: ApiRequestOptions = {}): ApiRequestOptions => ({
  ...options,
  timeout: options.timeout ?? READ_TIMEOUT,
});

type Call = (path: string, body?: unknown, options?: ApiRequestOptions) => Promise<ApiResponse>;

/**
 * Calls resolve to a result and never reject. The second argument is the body, or the query of get,
 * delete and head.
 */
type Api = Readonly<Record<Method, Call>>;

/** Calls that go out at once. */
const callsOf = (sessionGeneration?: number): Api => {
  const bound = (options?: ApiRequestOptions) =>
    sessionGeneration === undefined ? options : { sessionGeneration, ...options };
  return {
    get: (path, query, options) => send('get', path, query, forReading(bound(options))),
    head: (path, query, options) => send('head', path, query, bound(options)),
    post: (path, body, options) => send('post', path, body, bound(options)),
    put: (path, body, options) => send('put', path, body, bound(options)),
    patch: (path, body, options) => send('patch', path, body, bound(options)),
    delete: (path, query, options) => send('delete', path, query, bound(options)),
  };
};

const turns = createTurns();

/**
 * Changes of one thing go to the service one after another, in the order in which people made them.
 * `task` gets calls of its own: those of `api` would wait for the very turn that it has.
 */
export function inTurn(
  path: string,
  task: (calls: Api) => Promise<ApiResponse>,
): Promise<ApiResponse> {
  // What waits belongs to the session in which it was asked for.
  const calls = callsOf(sessionStore.getSnapshot().generation);
  return turns.run(thingOf(path), () => task(calls));
}

/** For what need not wait until an earlier call has come to its end. */
export const direct = callsOf();

/** Every REST call of the app goes through here. */
export const api: Api = {
  get: direct.get,
  head: direct.head,
  post: (...call) => inTurn(call[0], ({ post }) => post(...call)),
  put: (...call) => inTurn(call[0], ({ put }) => put(...call)),
  patch: (...call) => inTurn(call[0], ({ patch }) => patch(...call)),
  delete: (...call) => inTurn(call[0], (calls) => calls.delete(...call)),
};

export const loadHome: GuardedApi['loadHome'] = (path, options, complete) =>
  guarded.loadHome(path, forReading(options), complete);
