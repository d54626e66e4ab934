import { normalizePath } from '../model/normalizePath';
import type { SessionController } from '../session/createSessionController';
import { CANCELLED, type Method, type Send } from './http';
import type { ApiRequestOptions, ApiResponse } from './response';

/** Sent without a token. They belong to no session: they never end one, and go on when one ends. */
const PUBLIC_PATHS: readonly string[] = [
  'user/login',
  'user/signup',
  'user/password/recover',
  'country/list',
  'code/verify',
];
const PUBLIC_PREFIXES: readonly string[] = [
  'company/detail/',
  'application/latest/',
  'v1/code/send/',
];

/** Ends the session at the service while it ends here: it brings its own token and is never aborted. */
const SIGN_OUT = 'user/logout';

type CurrentSession = Pick<SessionController, 'getSnapshot' | 'isCurrent' | 'subscribe' | 'expire'>;

function isPublic(path: string): boolean {
  return PUBLIC_PATHS.includes(path) || PUBLIC_PREFIXES.some((prefix) => path.startsWith(prefix));
}

interface SessionAnswer {
  method: Method;
  data: unknown;
  headers: Readonly<Record<string, string>> | undefined;
}

/** Whether a reply says that the service no longer accepts the token. */
export function rejectsSession(
  status: number | null | undefined,
  path: string,
  { method, data, headers = {} }: SessionAnswer,
): boolean {
  if (status === 403) return path === 'user/status';
  if (status !== 401) return false;
  // A device that is refused gets a bare 401: it is about the device, not about the user.
  const isAboutDevice =
    path === 'registration/0' &&
    method === 'post' &&
    (data ?? '') === '' &&
    !Object.keys(headers).some((name) => name.toLowerCase() === 'www-authenticate');
  return !isAboutDevice;
}

function authorize(headers: ApiRequestOptions['headers'], token: string | null) {
  const others = Object.entries(headers ?? {}).filter(
    ([name]) => name.toLowerCase() !== 'authorization',
  );
  return { ...Object.fromEntries(others), ...(token && { Authorization: `Token ${token}` }) };
}

/** Binds calls to the session in force when they start; a newer session aborts them at once. */
export function installSessionBoundary(send: Send, store: CurrentSession): Send {
  return async (method, path, body, options = {}) => {
    const name = normalizePath(path);
    if (name === SIGN_OUT) return send(method, path, body, options);

    const { generation, token } = store.getSnapshot();
    const stamp = { sessionGeneration: generation };
    const needsToken = !isPublic(name);
    const isOwned = (options.sessionGeneration ?? generation) === generation;
    if (options.signal?.aborted || (needsToken && !(token && isOwned))) {
      return { ...CANCELLED, status: null, ...stamp };
    }

    const sessionEnd = new AbortController();
    const unsubscribe = store.subscribe((session) => {
      if (needsToken && session.generation !== generation) sessionEnd.abort();
    });
    const signals = [sessionEnd.signal, ...(options.signal ? [options.signal] : [])];
    const signal = AbortSignal.any(signals);
    const headers = authorize(options.headers, needsToken ? token : null);
    const reply = await send(method, path, body, { ...options, signal, headers }).finally(
      unsubscribe,
    );

    const isDropped = signal.aborted || (needsToken && !store.isCurrent(generation));
    if (!isDropped && needsToken && isRejected(reply, name, method)) {
      void store.expire(generation);
      return { ...reply, ...CANCELLED, ...stamp, sessionExpired: true };
    }
    return isDropped ? { ...reply, ...CANCELLED, ...stamp } : { ...reply, ...stamp };
  };
}

const isRejected = ({ status, data, headers }: ApiResponse, path: string, method: Method) =>
  rejectsSession(status, path, { method, data, headers });
