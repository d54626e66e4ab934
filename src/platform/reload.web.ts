import type * as native from './reload';

/** As on a phone, the app begins with its first screen again. */
export const reloadApp: typeof native.reloadApp = async () => {
  location.assign('/');
};
