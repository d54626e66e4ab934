import { i18n } from '../../i18n/i18n';
import { isPlainRecord } from '../model/records';
import { parsePreciseJson } from '../model/preciseJson';
import type { ApiFailure, ApiProblem, ApiRequestOptions, ApiResponse } from './response';

export type Method = 'get' | 'post' | 'put' | 'patch' | 'delete' | 'head';

/** One REST call. The boundaries are functions around it that are called the same way. */
export type Send = (
  method: Method,
  path: string,
  /** A record goes out as JSON, a form as multipart. For get, head and delete it is the query. */
  body?: unknown,
  options?: ApiRequestOptions,
) => Promise<ApiResponse>;

interface TransportSettings {
  baseUrl: string;
  /** Milliseconds, for calls that name none. */
  timeout: number;
  /** Tells "no network" from "service not reachable"; fetch reports both alike. */
  isConnected: () => boolean;
}

const WITHOUT_BODY: readonly Method[] = ['get', 'head', 'delete'];
const READINGS: readonly Method[] = ['get', 'head'];

export const CANCELLED = {
  ok: false,
  cancelled: true,
  stale: true,
  problem: 'CANCEL_ERROR',
  data: null,
} as const satisfies ApiFailure;

/** The answer to what the app itself knows not to be allowed. */
export const FORBIDDEN = {
  ok: false,
  status: 403,
  problem: 'CLIENT_ERROR',
  data: null,
} as const satisfies ApiFailure;

/** The answer to a request about something that the service has no longer. */
export const GONE = { ...FORBIDDEN, status: 404 } as const satisfies ApiFailure;

/** The service says that the caller may not, or may no longer, see something. */
export const isAccessRefused = ({ status }: Pick<ApiResponse, 'status'>): boolean =>
  status === 403 || status === 404;

export function createTransport(settings: TransportSettings): Send {
  return async (method, path, body, options = {}) => {
    const { signal, timeout = settings.timeout } = options;
    const timer = new AbortController();
    const timeoutId = setTimeout(() => timer.abort(), timeout);
    const ending = AbortSignal.any(signal ? [signal, timer.signal] : [timer.signal]);
    try {
      const response = await fetch(addressOf(settings.baseUrl, method, path, body), {
        method: method.toUpperCase(),
        // The service words its errors for people, in the language of the app and not of the device.
        ...encodeBody(method, body, { 'Accept-Language': i18n.locale, ...options.headers }),
        signal: ending,
        // Android would keep cookies and send them with every call.
        credentials: 'omit',
      });
      // The timer runs on until the body is here: it can stall too.
      const text = await response.text();
      const reply = readReply(response, text);
      // On Android a text that breaks off is handed over as if it were whole.
      if (ending.aborted || (READINGS.includes(method) && isCut(reply, text))) {
        throw new Error('The reply broke off');
      }
      return reply;
    } catch (exception) {
      const problem = signal?.aborted
        ? 'CANCEL_ERROR'
        : timer.signal.aborted
          ? 'TIMEOUT_ERROR'
          : settings.isConnected()
            ? 'CONNECTION_ERROR'
            : 'NETWORK_ERROR';
      return { ok: false, status: null, problem, data: null, exception };
    } finally {
      clearTimeout(timeoutId);
    }
  };
}

function addressOf(baseUrl: string, method: Method, path: string, query: unknown): string {
  const address = `${baseUrl}/${path.replace(/^\/+/, '')}`;
  if (!WITHOUT_BODY.includes(method) || !isPlainRecord(query)) return address;
  const pairs = Object.entries(query).map(([name, value]) => [name, String(value)]);
  return pairs.length ? `${address}?${new URLSearchParams(pairs)}` : address;
}

function encodeBody(
  method: Method,
  body: unknown,
  headers: ApiRequestOptions['headers'],
): { body?: string | FormData; headers: Record<string, string> } {
  if (WITHOUT_BODY.includes(method) || body === undefined) return { headers: { ...headers } };
  // The platform writes the Content-Type of a form, with its boundary.
  if (body instanceof FormData) return { body, headers: { ...headers } };
  return {
    body: JSON.stringify(body),
    headers: { 'Content-Type': 'application/json', ...headers },
  };
}

function readReply(response: Response, text: string): ApiResponse {
  const reply = {
    status: response.status,
    headers: Object.fromEntries(response.headers.entries()),
    data: readBody(text),
  };
  if (response.ok) return { ...reply, ok: true, problem: null };
  const problem: ApiProblem = response.status >= 500 ? 'SERVER_ERROR' : 'CLIENT_ERROR';
  return { ...reply, ok: false, problem };
}

/** Whether the service began to answer in JSON and did not come to its end. */
const isCut = ({ ok, data }: ApiResponse, text: string): boolean =>
  ok && typeof data === 'string' && /^\s*[{[]/.test(text);

function readBody(text: string): unknown {
  try {
    return parsePreciseJson(text);
  } catch {
    return text;
  }
}
