import type { returnFocus as OnPhone } from './returnFocus';

interface Opener {
  element: Element | null;
  before: Opener | null;
}

let last: Opener | null = null;

/**
 * The browser's dialog leads back to the button that opened it, but that may have gone with a menu:
 * then to the one that opened the menu.
 */
export const returnFocus: typeof OnPhone = () => {
  const opener: Opener = { element: document.activeElement, before: last };
  last = opener;
  return () => {
    if (last === opener) last = opener.before;
    if (document.activeElement !== document.body) return;
    let back: Opener | null = opener;
    while (back && !back.element?.isConnected) back = back.before;
    if (back?.element instanceof HTMLElement) back.element.focus();
  };
};
