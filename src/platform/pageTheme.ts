/** The theme that the person chose last, as far as it is known at once. Phones show their launch picture meanwhile. */
export const readPageTheme = (): string | undefined => undefined;

/** Keeps the choice for the first moment of the next start. */
export const keepPageTheme = (_mode: string): void => {};
