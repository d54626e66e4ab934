import type * as native from './backButton';

/** A browser's button goes back by itself. */
export const onBackPress: typeof native.onBackPress = () => () => undefined;
