import type * as native from './reload';

export const reloadApp: typeof native.reloadApp = async () => location.reload();

/** A reload alone would follow the address to the same screen again. */
export const reopenApp: typeof native.reopenApp = async () => location.assign('/');
