import type * as native from './systemSettings';

export const openAppSettings: typeof native.openAppSettings = null;
export const openSystemSettings: typeof native.openSystemSettings = null;
export const openWifiSettings: typeof native.openWifiSettings = null;
