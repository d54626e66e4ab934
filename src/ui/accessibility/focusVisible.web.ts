import type { isFocusVisible as OnPhone } from './focusVisible';

export const isFocusVisible: typeof OnPhone = (target) =>
  target instanceof Element && target.matches(':focus-visible');
