import { liveHome } from '../family/liveHome';
import { isValidDeepFamily } from '../model/validate';
import type { Family } from '../model/types';
import { panelRuntime } from '../panel/panelRuntime';
import { policyDenied } from '../panel/policy';
import { isAccessRefused, type Method, type Send } from './http';
import { normalizePath } from './path';
import type { ApiRequestOptions, ApiResponse } from './response';

export interface GuardedApi {
  send: Send;
  /**
   * Loads a home. The panel learns only of what `complete` makes of the reply: the raw one lacks
   * the rights in the rooms, and would open the blocked ones.
   */
  loadHome: (
    path: string,
    options: ApiRequestOptions,
    complete: (reply: ApiResponse) => Promise<ApiResponse<Family>>,
  ) => Promise<ApiResponse<Family>>;
}

const HOME_LOAD = /^family\/deep\/[^/]+$/;

const asReceived = (reply: ApiResponse) => reply;

/**
 * On a wall panel only what the local policy allows is sent, only the one who asked gets the
 * answer, and the panel follows how loading its own home ends. Phones pass through.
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
    const askedAt = liveHome.moment();
    if (!panelOwnerCurrent()) return policyDenied('stale-request');

    const response = await complete(await send(method, path, body, sent));
    const { enabled, config } = panelRuntime.getSnapshot();
    if (!enabled) return response;
    if (!panelRuntime.owns(owner)) return policyDenied('stale-owner');
    if (!panelOwnerCurrent() || !isNewest()) {
      return { ...policyDenied('stale-request'), stale: true, cancelled: true };
    }
    const isRaw = response.ok && complete === asReceived;
    // A lost connection is no lost access.
    const tells = response.ok || isAccessRefused(response);
    if (config?.homeID && name === `family/deep/${config.homeID}` && !isRaw && tells) {
      reportHome(config.homeID, response, askedAt);
    }
    return response;
  }

  return {
    send: (...call) => guard(call, asReceived),
    loadHome: (path, options, complete) => guard(['get', path, undefined, options], complete),
  };
}

function reportHome(homeID: string, response: ApiResponse, askedAt: number): void {
  if (response.cancelled) return;
  if (response.ok && isValidDeepFamily(response.data) && String(response.data.pk) === homeID) {
    liveHome.takeHome(response.data, askedAt);
    // Whoever checks the panel still reads more: a press waits until that is done.
    liveHome.show({ isShown: true, isConfirmed: !panelRuntime.getSnapshot().validating });
    return;
  }
  panelRuntime.close(response.ok ? 'error' : 'unavailable');
}
