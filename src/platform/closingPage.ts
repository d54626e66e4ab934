/** Asks before the page is closed, until the returned function is called. A phone has no pages. */
export function askBeforeClosing(): () => void {
  return () => undefined;
}
