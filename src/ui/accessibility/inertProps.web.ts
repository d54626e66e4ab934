import type * as native from './inertProps';

export const inertProps: typeof native.inertProps = (inert) => ({ inert });
