import type { Unsubscribe } from './store';

/**
 * Something that several need at once: it begins with the first of them and ends with the last. Android
 * may make the screen anew, and begins the new one before it ends the old one.
 */
export function createShared(begin: () => Unsubscribe): () => Unsubscribe {
  let holders = 0;
  let end: Unsubscribe = () => undefined;
  return () => {
    if (holders === 0) end = begin();
    holders += 1;
    return () => {
      holders -= 1;
      if (holders === 0) end();
    };
  };
}
