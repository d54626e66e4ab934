import type * as native from './servedPage';

/** Milliseconds. Somebody waits for the way on. */
const PATIENCE = 3000;

export const isPageOutdated: typeof native.isPageOutdated = async () => {
  // The page was served with these. Another one may be on its way just now, and is not deferred.
  const scripts = [...document.querySelectorAll('script[defer]')];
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
