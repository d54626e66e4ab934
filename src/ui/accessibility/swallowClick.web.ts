import type { swallowClick as OnPhone } from './swallowClick';

/** After a drag with the mouse the browser still clicks whatever is under it. */
export const swallowClick: typeof OnPhone = () => {
  const done = new AbortController();
  window.addEventListener(
    'click',
    (click) => {
      click.stopPropagation();
      click.preventDefault();
    },
    { capture: true, once: true, signal: done.signal },
  );
  // The click follows at once, or not at all after a touch.
  setTimeout(() => done.abort(), 50);
};
