import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { buildSettings } from './buildSettings';

export interface NetworkState {
  /** "none" without any network; "unknown" until the first report. */
  type: string;
  /** Null while it is not known. */
  isConnected: boolean | null;
  /** Whether the service answers, on a network with or without internet. Null while it is not known. */
  isInternetReachable: boolean | null;
  /** Name of the Wi-Fi network. Android gives it only with the location permission. */
  ssid: string | null;
}

// The service itself is asked: many homes keep their devices on a network without internet.
NetInfo.configure({
  reachabilityUrl: `${buildSettings.server}/health`,
  reachabilityMethod: 'HEAD',
  reachabilityTest: async (response) => response.ok,
  useNativeReachability: false,
  shouldFetchWiFiSSID: true,
  // A loss or a return shows at the next probe only. Milliseconds.
  reachabilityLongTimeout: 20_000,
  reachabilityShortTimeout: 3_000,
  reachabilityRequestTimeout: 10_000,
});

let latest: NetworkState = {
  type: 'unknown',
  isConnected: null,
  isInternetReachable: null,
  ssid: null,
};

function read(state: NetInfoState): NetworkState {
  return {
    type: state.type,
    isConnected: state.isConnected,
    isInternetReachable: state.isInternetReachable ?? null,
    ssid: state.type === 'wifi' ? state.details.ssid : null,
  };
}

/** Tells every report, the latest one first. */
export function subscribe(listener: (state: NetworkState) => void): () => void {
  return NetInfo.addEventListener((state) => listener(read(state)));
}

subscribe((state) => {
  latest = state;
});

export const readNetworkState = async (): Promise<NetworkState> => read(await NetInfo.fetch());

/** Whether there is a network at all. What is not known counts as yes. */
export const isConnected = (state = latest): boolean => state.isConnected !== false;

/** Whether the service can be reached. What is not known counts as yes. */
export const isOnline = (state = latest): boolean =>
  isConnected(state) && state.isInternetReachable !== false;
