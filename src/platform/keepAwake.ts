import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const TAG = 'velinq-panel';

/** Fails where the system does not let the app decide; a browser refuses it to a hidden page. */
export const keepAwake = (): Promise<void> => activateKeepAwakeAsync(TAG);

export const letSleep = (): Promise<void> => deactivateKeepAwake(TAG);
