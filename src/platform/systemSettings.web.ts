import type * as native from './systemSettings';

export const openAppSettings: typeof native.openAppSettings = null;
