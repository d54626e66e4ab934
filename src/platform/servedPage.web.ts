import type * as native from './servedPage';

/** Milliseconds. Somebody waits for the way on. */
const PATIENCE = 3000;

export const isPageOutdated: typeof native.isPageOutdated = async () => {
  // Scripts that are loaded later leave the page at once: these are the ones it was served with.
  const scripts = [...document.querySelectorAll('script[src]')];
  try {
    const reply = await fetch('/', {
      cache: 'no-store',
      signal: AbortSignal.timeout(PATIENCE),
    });
    const page = await reply.text();
    return reply.ok && scripts.some((script) => !page.includes(script.getAttribute('src') ?? ''));
  } catch {
    return false;
  }
};
