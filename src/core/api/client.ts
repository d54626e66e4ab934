import { isConnected } from '../../platform/network';
import { appConfig } from '../config/appConfig';
import { sessionStore } from '../session/sessionStore';
import { createTransport, type Method } from './http';
import { type GuardedApi, installPanelBoundary } from './panelBoundary';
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

const forReading = (options: ApiRequestOptions = {}): ApiRequestOptions => ({
  ...options,
  timeout: options.timeout ?? READ_TIMEOUT,
});

type Call = (path: string, body?: unknown, options?: ApiRequestOptions) => Promise<ApiResponse>;

/**
 * Every REST call of the app goes through here. Calls resolve to a result and never reject. The
 * second argument is the body, or the query of get, delete and head.
 */
export const api: Readonly<Record<Method, Call>> = {
  get: (path, query, options) => guarded.send('get', path, query, forReading(options)),
  post: (path, body, options) => guarded.send('post', path, body, options),
  put: (path, body, options) => guarded.send('put', path, body, options),
  patch: (path, body, options) => guarded.send('patch', path, body, options),
  delete: async (path, query, options) => {
    const reply = await guarded.send('delete', path, query, options);
    // A browser repeats by itself a request whose reply was lost. What is gone is deleted.
    return reply.status === 404 ? { ok: true, status: 404, problem: null, data: {} } : reply;
  },
  head: (path, query, options) => guarded.send('head', path, query, options),
};

export const loadHome: GuardedApi['loadHome'] = (path, options, complete) =>
  guarded.loadHome(path, forReading(options), complete);
