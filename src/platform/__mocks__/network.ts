import type * as network from '../network';

/** Tests that call `vi.mock` on the network report its state themselves. */
let latest: network.NetworkState = {
  type: 'wifi',
  isConnected: true,
  isInternetReachable: null,
  ssid: null,
};
const listeners = new Set<(state: network.NetworkState) => void>();

export function report(change: Partial<network.NetworkState>): void {
  latest = { ...latest, ...change };
  listeners.forEach((listener) => listener(latest));
}

export const subscribe: typeof network.subscribe = (listener) => {
  listeners.add(listener);
  listener(latest);
  return () => listeners.delete(listener);
};

export const readNetworkState: typeof network.readNetworkState = async () => latest;

export const isConnected: typeof network.isConnected = (state = latest) =>
  state.isConnected !== false;

export const isOnline: typeof network.isOnline = (state = latest) =>
  isConnected(state) && state.isInternetReachable !== false;

export const hearService: typeof network.hearService = () => undefined;
