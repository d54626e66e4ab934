import type { returnFocus as OnPhone } from './returnFocus';

interface Opener {
  element: Element | null;
  before: Opener | null;
}

let last: Opener | null = null;

/** The page itself has the focus while the menu that had it closes. */
const isControl = (element: Element | null) =>
  Boolean(element?.isConnected) && element !== document.body;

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
    while (back && !isControl(back.element)) back = back.before;
    if (back?.element instanceof HTMLElement) back.element.focus();
  };
};
