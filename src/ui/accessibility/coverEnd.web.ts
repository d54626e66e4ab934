import type { coverEnd as OnPhone } from './coverEnd';

/** The page's style sheet scrolls what has the focus that much further. */
export const coverEnd: typeof OnPhone = (page, height) => {
  if (page instanceof HTMLElement) page.style.setProperty('--covered-end', `${height}px`);
};
