import type { announce as OnPhone } from './announce';

/** Milliseconds. A reader notices only what changes in a place that it knows already. */
const NOTICED = 50;
/** Whoever reads on through the page shall not come across old news. */
const OLD = 10_000;

const region = document.createElement('div');
region.role = 'status';
region.style.cssText =
  'position:absolute;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
let clearing = 0;

export const announce: typeof OnPhone = (text) => {
  // An open dialog is all that there is for a reader.
  const place = [...document.querySelectorAll('[aria-modal=true]')].at(-1) ?? document.body;
  if (region.parentElement !== place) place.append(region);
  clearTimeout(clearing);
  setTimeout(() => {
    const news = document.createElement('p');
    news.textContent = text;
    region.append(news);
    clearing = window.setTimeout(() => region.replaceChildren(), OLD);
  }, NOTICED);
};
