import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { buildSettings } from './buildSettings';
import { createReachability } from './reachability';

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

// What the platform says of the internet is of no use here: see `createReachability`.
NetInfo.configure({ reachabilityShouldRun: () => false, shouldFetchWiFiSSID: true });

type Network = Omit<NetworkState, 'isInternetReachable'>;

let network: Network = { type: 'unknown', isConnected: null, ssid: null };
const listeners = new Set<(state: NetworkState) => void>();

const reachability = createReachability(askService, tell);

async function askService(signal: AbortSignal): Promise<boolean> {
  const address = `${buildSettings.server}/health`;
  const { ok } = await fetch(address, {
    method: 'HEAD',
    cache: 'no-store',
    credentials: 'omit',
    signal,
  });
  return ok;
}

const latest = (): NetworkState => ({ ...network, isInternetReachable: reachability.current() });

function tell(): void {
  const state = latest();
  [...listeners].forEach((listener) => listener(state));
}

function take(state: NetInfoState): void {
  network = {
    type: state.type,
    // Android says "not connected" of kinds of network that it cannot name.
    isConnected: state.type === 'unknown' ? null : state.isConnected,
    ssid: state.type === 'wifi' ? state.details.ssid : null,
  };
  reachability.follow(network.isConnected !== false);
  tell();
}

NetInfo.addEventListener(take);

/** Tells every report, the latest one first. */
export function subscribe(listener: (state: NetworkState) => void): () => void {
  listeners.add(listener);
  listener(latest());
  return () => {
    listeners.delete(listener);
  };
}

/** Looks anew: a Wi-Fi network has no name before the location permission was granted. */
export async function readNetworkState(): Promise<NetworkState> {
  take(await NetInfo.refresh());
  return latest();
}

/** To be called when the service says anything: a question of whether it answers can get lost alone. */
export const hearService = reachability.hear;

/** Whether there is a network at all. What is not known counts as yes. */
export const isConnected = (state = latest()): boolean => state.isConnected !== false;

/** Whether the service can be reached. What is not known counts as yes. */
export const isOnline = (state = latest()): boolean =>
  isConnected(state) && state.isInternetReachable !== false;
