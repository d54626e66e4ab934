import { reloadAppAsync } from 'expo';

/** Starts the whole app anew. The reason appears in the system's log. */
export const reloadApp = (reason: string): Promise<void> => reloadAppAsync(reason);

/** Starts the whole app anew, with its first screen. */
export const reopenApp = (): Promise<void> => reloadAppAsync('reopen');
