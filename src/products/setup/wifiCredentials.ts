import { errorText } from '../../core/api/errorText';
import type { ApiRequestOptions, ApiResponse } from '../../core/api/response';
import { isPlainRecord } from '../../core/model/records';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { i18n } from '../../i18n/i18n';
import type { FirmwareType } from './provisioning/provisioningFlows';

/** A network that the device can see. */
export interface WifiNetwork {
  ssid: string;
  /** Strength of its signal in dBm: the nearer to 0, the stronger. */
  rssi: number;
  /** It needs a password. */
  secure: boolean;
}

interface WifiCredentialsState {
  networks: readonly WifiNetwork[];
  scanning: boolean;
  scanError: string | null;
  submitError: string | null;
  /** The phone has left the network of the device, which hears nothing. */
  isOutOfReach: boolean;
}

interface Settings {
  firmwareType: FirmwareType;
  getNetworks: (refresh: boolean, options: ApiRequestOptions) => Promise<ApiResponse>;
  postCredentials: (
    ssid: string,
    password: string,
    regId: string,
    options: ApiRequestOptions,
  ) => Promise<ApiResponse>;
  getStatus: (options: ApiRequestOptions) => Promise<ApiResponse>;
  makeId: () => string;
  /** The device has the Wi-Fi, and this id by which the service will know it. */
  onAccepted: (ssid: string, regId: string) => void;
}

export interface WifiCredentials extends ReadableStore<WifiCredentialsState> {
  /** Called while the step is shown. Returns the function that ends everything under way. */
  start: () => () => void;
  rescan: () => void;
  /** The device sees that nobody joins this network without a password. */
  isClosed: (typed: string) => boolean;
  submit: (ssid: string, password: string) => Promise<void>;
}

const PAUSE_MS = 1000;
const MOST_REQUESTS = 16;

/** Learns from a new device which networks it sees, and hands it the one of the home. */
export function createWifiCredentials(settings: Settings): WifiCredentials {
  const { firmwareType, getNetworks, postCredentials, getStatus, makeId, onAccepted } = settings;
  const store = createStore<WifiCredentialsState>({
    networks: [],
    scanning: firmwareType === 'mqtt',
    scanError: null,
    submitError: null,
    isOutOfReach: false,
  });
  let step = new AbortController();
  let latestScan = new AbortController();
  const change = (fields: Partial<WifiCredentialsState>) =>
    store.publish({ ...store.getSnapshot(), ...fields });

  async function scan(isFresh: boolean) {
    latestScan.abort();
    const { signal } = (latestScan = new AbortController());
    change({ scanning: true, scanError: null });
    for (let asked = 1; !signal.aborted; asked += 1) {
      const reply = await getNetworks(isFresh && asked === 1, { signal });
      if (signal.aborted) return;
      const result = resultOf(reply);
      if (result || asked === MOST_REQUESTS) {
        return change({ scanning: false, ...(result ?? { scanError: reasonOf(reply) }) });
      }
      await new Promise((resume) => setTimeout(resume, PAUSE_MS));
    }
  }

  /** A typed name often ends in a blank that nobody sees. It goes where only the name without it exists. */
  function nameOf(typed: string): string {
    const names = store.getSnapshot().networks.map(({ ssid }) => ssid);
    return !names.includes(typed) && names.includes(typed.trim()) ? typed.trim() : typed;
  }

  /** Whether the device sees such networks, and all of them alike. */
  function areAll(name: string, isSecure: boolean): boolean {
    const named = store.getSnapshot().networks.filter(({ ssid }) => ssid === name);
    return named.length > 0 && named.every(({ secure }) => secure === isSecure);
  }

  const missDevice = () =>
    change({ submitError: i18n.t('products.provisioningConnectionTimeout'), isOutOfReach: true });

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    start() {
      step = new AbortController();
      if (firmwareType === 'mqtt') void scan(false);
      return () => {
        step.abort();
        latestScan.abort();
      };
    },

    rescan: () => void scan(true),
    isClosed: (typed) => areAll(nameOf(typed), true),

    async submit(typed, password) {
      const { signal } = step;
      const regId = makeId();
      const ssid = nameOf(typed);
      change({ submitError: null, isOutOfReach: false });
      // Older devices leave their own network at once, often before they have answered: only a
      // question before that tells whether they hear anything.
      const isOld = firmwareType === 'legacy';
      const isHeard = !isOld || Boolean((await getStatus({ signal })).status);
      if (signal.aborted) return;
      if (!isHeard) return missDevice();
      // A device that gets a password for an open network does not join it.
      const key = areAll(ssid, false) ? '' : password;
      const reply = await postCredentials(ssid, key, regId, { signal });
      if (signal.aborted || reply.cancelled) return;
      if (reply.ok || isOld) return onAccepted(ssid, regId);
      // The device may have taken the Wi-Fi although its answer got lost: its state tells.
      const status = reply.status ? null : await getStatus({ signal });
      if (signal.aborted) return;
      if (status && isAtWork(status)) return onAccepted(ssid, regId);
      if (status && !status.status) return missDevice();
      change({ submitError: errorText(reply) ?? i18n.t('products.provisioningCredentialsFailed') });
    },
  };
}

/** Whether a device tries the Wi-Fi that it was given, or has joined it. */
const isAtWork = ({ ok, data }: ApiResponse): boolean =>
  ok && isPlainRecord(data) && (data['status'] === 'testing' || data['status'] === 'success');

/** What ends a scan; null while the device is still looking, or does not answer. */
function resultOf({ ok, data }: ApiResponse): Partial<WifiCredentialsState> | null {
  if (!ok || !isPlainRecord(data) || data['status'] !== 'ready') return null;
  const { networks } = data;
  return Array.isArray(networks)
    ? { networks: readNetworks(networks) }
    : { scanError: i18n.t('requestState.invalidMessage') };
}

/** The networks in the order of the device, without those that have no name. */
function readNetworks(list: readonly unknown[]): WifiNetwork[] {
  return list.flatMap((entry) => {
    if (!isPlainRecord(entry)) return [];
    const { ssid, rssi, secure = true } = entry;
    if (typeof ssid !== 'string' || !ssid) return [];
    return { ssid, rssi: typeof rssi === 'number' ? rssi : NaN, secure: Boolean(secure) };
  });
}

function reasonOf(reply: ApiResponse): string {
  const isSilent = !reply.ok && !reply.status;
  return (
    errorText(reply) ??
    i18n.t(isSilent ? 'products.provisioningConnectionTimeout' : 'requestState.errorMessage')
  );
}
