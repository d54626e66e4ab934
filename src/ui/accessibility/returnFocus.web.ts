import type { returnFocus as OnPhone } from './returnFocus';

/** What had the focus, the latest first, as long as it is in the page. */
let trail: HTMLElement[] = [];
/** The last key, unless a finger or the mouse came after it. */
let key: string | null = null;

window.addEventListener('keydown', (event) => (key = event.key), { capture: true });
window.addEventListener('pointerdown', () => (key = null), { capture: true });
window.addEventListener('focusin', ({ target }) => {
  if (!(target instanceof HTMLElement)) return;
  // The browser itself does not scroll to a control that is half in sight at the end of a row.
  if (key === 'Tab') target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  trail = [target, ...trail.filter((control) => control !== target && control.isConnected)];
});

/** A text field gets the focus back only while keys are used: on a phone it would open the keyboard. */
const mayReturnTo = (control: HTMLElement) => key !== null || !control.matches('input, textarea');

/** What opened a dialog may have gone with a menu: then to the button that opened the menu, and so on. */
export const returnFocus: typeof OnPhone = (within) => {
  const place = within instanceof HTMLElement ? within : document.body;
  for (const control of trail) {
    if (document.activeElement !== document.body) return;
    // A control that is covered or gone does not take the focus: then the one before it is tried.
    if (place.contains(control) && mayReturnTo(control)) control.focus({ preventScroll: true });
  }
};

/** A page that opened hides what had the focus. Without a new place, keys and reader would be nowhere. */
export function beginFocus(heading: unknown): void {
  const hasPlace =
    document.activeElement !== document.body && document.activeElement?.checkVisibility();
  if (trail.length > 0 && !hasPlace && heading instanceof HTMLElement) {
    heading.focus({ preventScroll: true });
  }
}
