/**
 * Tells asynchronous work whether it is still wanted. It takes a token at its start and asks after every
 * wait; a stale step ends silently.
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
