import { CANCELLED, createTransport } from '../../../core/api/http';
import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import { isConnected } from '../../../platform/network';
import { PROVISIONING_TIMING } from './provisioningState';

/**
 * The device itself, on its own network. It must not learn the session's token, so it has a client of
 * its own, made anew for each call: every product has its address.
 */
const createRegistrationClient = (localUrl: string) =>
  createTransport({
    baseUrl: `${localUrl.replace(/\/+$/, '')}/api`,
    timeout: PROVISIONING_TIMING.LOCAL_REQUEST_TIMEOUT_MS,
    isConnected,
  });

/** Marks the result of a call that was taken back through its signal. */
export async function requestWithCancellation(
  options: ApiRequestOptions,
  send: (options: ApiRequestOptions) => Promise<ApiResponse>,
): Promise<ApiResponse> {
  const { signal } = options;
  const response = await send({ ...options });
  return signal?.aborted ? { ...response, ...CANCELLED } : response;
}

const get = (localUrl: string, path: string, query?: object, options: ApiRequestOptions = {}) =>
  requestWithCancellation(options, (bound) =>
    createRegistrationClient(localUrl)('get', path, query, bound),
  );

export const localRegistrationApi = {
  getModuleInfo: (localUrl: string, options?: ApiRequestOptions) =>
    get(localUrl, 'registration/info', undefined, options),

  /** Older firmware answers 404. */
  getStatus: (localUrl: string, options?: ApiRequestOptions) =>
    get(localUrl, 'registration/status', undefined, options),

  /** `refresh` may be left out, with the options in its place. */
  getNetworks(
    localUrl: string,
    refresh?: boolean | ApiRequestOptions,
    options?: ApiRequestOptions,
  ) {
    const [isFresh, rest] =
      typeof refresh === 'boolean' ? [refresh, options] : [false, refresh ?? options];
    return get(localUrl, 'registration/networks', isFresh ? { refresh: 1 } : undefined, rest);
  },

  postCredentials(
    localUrl: string,
    ssid: string,
    password: string,
    regId: string,
    options: ApiRequestOptions = {},
  ) {
    const form = new FormData();
    form.append('ssid', ssid);
    form.append('password', password);
    form.append('reg_id', regId);
    return requestWithCancellation(options, (bound) =>
      createRegistrationClient(localUrl)('post', 'registration/credentials', form, bound),
    );
  },
};
