import { normalizePath } from '../model/normalizePath';
import { sameID } from '../model/records';
import type { Family } from '../model/types';
import { isValidDeepFamily } from '../model/validate';
import { panelRuntime } from '../panel/panelRuntime';
import { policyDenied } from '../panel/policy';
import { isAccessRefused, type Method, type Send } from './http';
import type { ApiRequestOptions, ApiResponse } from './response';

export interface GuardedApi {
  send: Send;
  /**
   * Loads a home. The rights in its rooms, which `complete` adds to the reply, belong to it: a panel
   * that is refused them has lost the home as well.
   */
  loadHome: (
    path: string,
    options: ApiRequestOptions,
    complete: (reply: ApiResponse) => Promise<ApiResponse<Family>>,
  ) => Promise<ApiResponse<Family>>;
}

const HOME_LOAD = /^family\/deep\/[^/]+$/;

/**
 * On a wall panel only what the local policy allows is sent, only the one who asked gets the
 * answer, and the panel closes when it is refused its own home, whoever asked. Phones pass through.
 */
export function installPanelBoundary(send: Send): GuardedApi {
  const newestLoads = new Map<string, number>();

  /** Of several loads of one home under way, only the one asked for last may deliver. */
  function enterLoad(method: Method, name: string): () => boolean {
    if (method !== 'get' || !HOME_LOAD.test(name)) return () => true;
    const ticket = (newestLoads.get(name) ?? 0) + 1;
    newestLoads.set(name, ticket);
    return () => newestLoads.get(name) === ticket;
  }

  async function guard<T>(
    [method, path, body, options = {}]: Parameters<Send>,
    complete: (reply: ApiResponse) => ApiResponse<T> | Promise<ApiResponse<T>>,
  ): Promise<ApiResponse<T>> {
    const refusal = panelRuntime.requestCheck(method, path, body);
    if (refusal) return refusal;
    const { panelOwnerCurrent = () => true, aside = false, ...sent } = options;
    const owner = panelRuntime.capture();
    const name = normalizePath(path);
    const isNewest = aside ? () => true : enterLoad(method, name);
    if (!panelOwnerCurrent()) return policyDenied('stale-request');

    const response = await complete(await send(method, path, body, sent));
    const { enabled, config } = panelRuntime.getSnapshot();
    if (!enabled) return response;
    if (!panelRuntime.owns(owner)) return policyDenied('stale-owner');
    if (!panelOwnerCurrent() || !isNewest()) {
      return { ...policyDenied('stale-request'), stale: true, cancelled: true };
    }
    if (config?.homeID && name === `family/deep/${config.homeID}`) {
      const loss = lossOf(config.homeID, response);
      if (loss) panelRuntime.close(loss);
    }
    return response;
  }

  return {
    send: (...call) => guard(call, (reply) => reply),
    loadHome: (path, options, complete) => guard(['get', path, undefined, options], complete),
  };
}

/** Why the panel has lost its home, by what was answered about it. A lost connection is no lost access. */
function lossOf(homeID: string, reply: ApiResponse): 'unavailable' | 'error' | null {
  if (!reply.ok) return !reply.cancelled && isAccessRefused(reply) ? 'unavailable' : null;
  const isHome = isValidDeepFamily(reply.data) && sameID(reply.data.pk, homeID);
  return isHome ? null : 'error';
}
