import type { announce as OnPhone } from './announce';

/**
 * Milliseconds in which a dialog has gone whose button was pressed: a live region in it would go with it.
 */
const CLOSED = 300;
/** Milliseconds between making the live region and filling it: a reader has to know it before. */
const NOTICED = 50;
/** Milliseconds until the text goes again: who reads through the page shall not meet old news. */
const OLD = 10_000;

const region = document.createElement('div');
region.role = 'status';
region.style.cssText =
  'position:absolute;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
let clearing = 0;

export const announce: typeof OnPhone = (text) => {
  setTimeout(() => {
    // While a dialog is open, a screen reader hears nothing outside it.
    const place = [...document.querySelectorAll('[aria-modal=true]')].at(-1) ?? document.body;
    if (region.parentElement !== place) place.append(region);
  }, CLOSED);
  setTimeout(() => {
    const news = document.createElement('p');
    news.textContent = text;
    region.append(news);
    clearTimeout(clearing);
    clearing = window.setTimeout(() => region.replaceChildren(), OLD);
  }, CLOSED + NOTICED);
};
