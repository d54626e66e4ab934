/**
 * Tells whether the one who asked still holds the floor. Asynchronous work takes a token at its
 * start and asks after every wait; a stale step ends silently.
 */
export interface Generation {
  /** Makes every earlier token stale. */
  next(): number;
  current(): number;
  isCurrent(token: number): boolean;
}

export function createGeneration(): Generation {
  let current = 0;
  return {
    next: () => (current += 1),
    current: () => current,
    isCurrent: (token) => token === current,
  };
}
