import type { focusControl as OnPhone } from './focusControl';

export const focusControl: typeof OnPhone = (control) => control?.focus();
