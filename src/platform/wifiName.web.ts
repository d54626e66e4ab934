import type * as native from './wifiName';

/** A browser never tells it, so there is nothing to ask for. */
export const allowWifiName: typeof native.allowWifiName = async () => true;
