import type { NetworkState } from '../../../platform/network';

/** Which network a step needs. A device's own network leads nowhere else. */
export const PROVISIONING_NETWORK_MODE = Object.freeze({
  ANY: 'any',
  LOCAL: 'local',
  INTERNET: 'internet',
} as const);
export type ProvisioningNetworkMode =
  (typeof PROVISIONING_NETWORK_MODE)[keyof typeof PROVISIONING_NETWORK_MODE];

/** What is not known yet counts as available. */
export function isProvisioningNetworkAvailable(
  network: NetworkState | null,
  mode: ProvisioningNetworkMode,
): boolean {
  if (mode === PROVISIONING_NETWORK_MODE.ANY || !network) return true;
  if (network.isConnected === false) return false;
  return mode === PROVISIONING_NETWORK_MODE.LOCAL
    ? network.type !== 'none'
    : network.isInternetReachable !== false;
}

export const isProvisioningAppActive = (appState: string): boolean =>
  appState !== 'background' && appState !== 'inactive';
