/**
 * Call it when a dialog, a page or whatever else covered the screen has gone: it leads back to where
 * one was. `within` keeps to one part of the screen. A phone does this itself.
 */
export function returnFocus(_within?: unknown): void {}
