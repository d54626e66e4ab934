/** Whether a field on the screen holds text. A phone need not ask: nothing of its app comes late. */
export const holdsText = (): boolean => false;
